import { type ReactNode, useMemo } from 'react';
import { Platform } from 'react-native';
import { type LoungeTabInputs, type PageGuards, type SectionTabPage, TabbedSection } from '@/lounge';
import { REELS_TAB_IDS } from '@/state';
import { TV_TEXT } from '../copy';
import type { OpenTitle } from './poster-card';
import { ReelsShelfLounge } from './shelf-page';
import { tabsKept } from './tv-layout';

interface ReelsLoungePageProps extends PageGuards {
  onOpen: OpenTitle;
  /** Without it there is no catch-up tab. */
  reruns?: (inputs: LoungeTabInputs) => ReactNode;
  fixtures?: (inputs: LoungeTabInputs) => ReactNode;
  /** The device should run few players. */
  limited: boolean;
}

/** Films and series under their tabs. */
export default function ReelsLoungePage({
  onOpen,
  reruns,
  fixtures,
  limited,
  backGuard,
  onNested,
}: ReelsLoungePageProps) {
  const tabs = useMemo((): SectionTabPage[] => {
    const titles = (kind: 'reel' | 'saga') => (inputs: LoungeTabInputs) => (
      <ReelsShelfLounge kind={kind} onOpen={onOpen} {...inputs} />
    );
    return [
      { id: REELS_TAB_IDS.reel, label: TV_TEXT.reels, draw: titles('reel') },
      { id: REELS_TAB_IDS.saga, label: TV_TEXT.sagas, draw: titles('saga') },
      ...(fixtures ? [{ id: REELS_TAB_IDS.sport, label: TV_TEXT.sports, draw: fixtures }] : []),
      ...(reruns ? [{ id: REELS_TAB_IDS.reruns, label: TV_TEXT.reruns, draw: reruns }] : []),
    ];
  }, [onOpen, reruns, fixtures]);
  return (
    <TabbedSection
      field="reelsTabOrder"
      tabs={tabs}
      keeps={tabsKept(Platform.OS, limited)}
      backGuard={backGuard}
      onNested={onNested}
    />
  );
}
