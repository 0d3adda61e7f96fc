import { type ReactNode, type RefObject, useCallback, useContext, useMemo, useState } from 'react';
import { Platform, StyleSheet, TVFocusGuideView, View } from 'react-native';
import { useTexts } from '@/foundation';
import { FocusPrimingContext, Page, usePalette } from '@/kit';
import {
  asDestinations,
  type BackGuard,
  type FocusNode,
  FrontScope,
  LoungeEntryContext,
  LoungeSectionTabs,
  LoungeSideRailContext,
  LoungeSpotContext,
  useFreshSection,
  useLoungeGuideTargets,
} from '@/lounge';
import { moveTab, REELS_TABS, useActiveViewer, useTabOrder } from '@/state';
import { type ReelsSection, SECTION_TAB_ID, sectionForTab, sectionsInOrder } from '../browse';
import { keptTabs, tabsKept } from '../tv-layout';
import { TV_TEXT } from '../tv-text';
import type { OpenTitle } from './poster-card';
import { ReelsShelfLounge } from './shelf-page';

const TAB_FIELD = 'reelsTabOrder';
const TAB_LABEL: Readonly<Record<ReelsSection, string>> = {
  reel: TV_TEXT.reels,
  saga: TV_TEXT.sagas,
  sport: TV_TEXT.sports,
  reruns: TV_TEXT.reruns,
};
const NO_EDGES: [] = [];

/** What a tab page of another feature gets from this section. */
export interface LoungeTabInputs {
  claimFocus: boolean;
  backGuard: RefObject<BackGuard['current']> | null;
  onNested: ((nested: boolean) => void) | null;
  tabNode: FocusNode | null;
  tabHost: FocusNode | null;
  pillRef: ((node: FocusNode | null) => void) | undefined;
}

export interface ReelsLoungePageProps {
  onOpen: OpenTitle;
  /** Without it there is no catch-up tab. */
  reruns?: (inputs: LoungeTabInputs) => ReactNode;
  fixtures?: (inputs: LoungeTabInputs) => ReactNode;
  backGuard: RefObject<BackGuard['current']>;
  onNested: (nested: boolean) => void;
  /** The device should run few players. */
  limited: boolean;
}

/** Films and series under their tabs. */
export default function ReelsLoungePage(props: ReelsLoungePageProps) {
  const { fixtures, reruns } = props;
  const visible = useMemo(
    () =>
      REELS_TABS.filter((id) => (id !== SECTION_TAB_ID.sport || fixtures) && (id !== SECTION_TAB_ID.reruns || reruns)),
    [fixtures, reruns],
  );
  const { ready, order, first, save } = useTabOrder(TAB_FIELD, visible);
  const { viewer } = useActiveViewer();
  return (
    <Page edges={NO_EDGES}>
      {ready ? (
        <ReelsLoungeBody
          // Nothing of another viewer's choices stays.
          key={viewer}
          {...props}
          order={order}
          save={save}
          start={(first && sectionForTab(first)) || 'reel'}
        />
      ) : null}
    </Page>
  );
}

function ReelsLoungeBody({
  onOpen,
  reruns,
  fixtures,
  backGuard,
  onNested,
  limited,
  order,
  save,
  start,
}: ReelsLoungePageProps & { order: readonly string[]; save: (order: string[]) => void; start: ReelsSection }) {
  const t = useTexts();
  const palette = usePalette();
  const [active, setActive] = useState(start);
  const [picked, setPicked] = useState(false);
  const [kept, setKept] = useState<ReelsSection[]>([start]);
  const [tabNode, setTabNode] = useState<FocusNode | null>(null);
  const [tabHost, setTabHost] = useState<FocusNode | null>(null);
  const [pill, setPill] = useState<FocusNode | null>(null);
  const sideRail = useContext(LoungeSideRailContext);
  const fresh = useFreshSection();
  const upTargets = useLoungeGuideTargets(tabNode, tabHost);
  const sections = useMemo(() => sectionsInOrder(order), [order]);
  const tabs = useMemo(
    () => sections.map((section) => ({ key: section, label: t(TAB_LABEL[section]) })),
    [sections, t],
  );

  const pick = useCallback(
    (key: string) => {
      const section = key as ReelsSection;
      setPicked(true);
      setActive(section);
      setKept((now) => keptTabs(now, section, tabsKept(Platform.OS, limited)));
    },
    [limited],
  );
  const move = useCallback(
    (key: string, step: -1 | 1) => save(moveTab(order, SECTION_TAB_ID[key as ReelsSection], step)),
    [save, order],
  );

  const page = (section: ReelsSection) => {
    const isActive = section === active;
    const inputs: LoungeTabInputs = {
      claimFocus: isActive && !picked && fresh,
      backGuard: isActive ? backGuard : null,
      onNested: isActive ? onNested : null,
      tabNode,
      tabHost,
      pillRef: isActive ? setPill : undefined,
    };
    if (section === 'sport') return fixtures?.(inputs);
    if (section === 'reruns') return reruns?.(inputs);
    const { claimFocus: _, ...own } = inputs;
    return <ReelsShelfLounge kind={section} active={isActive} onOpen={onOpen} {...own} />;
  };

  return (
    <View style={styles.fill}>
      {sections
        .filter((section) => kept.includes(section))
        .map((section) => (
          <TabPage key={section} shown={section === active}>
            {page(section)}
          </TabPage>
        ))}
      <View
        ref={setTabHost}
        collapsable={false}
        style={[styles.tabs, { top: palette.spacing(6), left: palette.spacing(10) }]}
      >
        <TVFocusGuideView trapFocusUp destinations={asDestinations(upTargets)}>
          <LoungeSectionTabs
            tabs={tabs}
            active={active}
            onPick={pick}
            onMove={move}
            focusRef={setTabNode}
            leftTarget={sideRail}
            rightTarget={pill}
            holdRight={!pill}
          />
        </TVFocusGuideView>
      </View>
    </View>
  );
}

/** A hidden tab keeps its state but claims nothing and reports nothing. */
function TabPage({ shown, children }: { shown: boolean; children: ReactNode }) {
  const registry = useContext(LoungeEntryContext);
  const primed = useContext(FocusPrimingContext);
  const spots = useContext(LoungeSpotContext);
  return (
    <View style={shown ? styles.fill : styles.hidden}>
      <FrontScope front={shown}>
        <LoungeEntryContext.Provider value={shown ? registry : null}>
          <LoungeSpotContext.Provider value={shown ? spots : null}>
            <FocusPrimingContext.Provider value={primed && shown}>{children}</FocusPrimingContext.Provider>
          </LoungeSpotContext.Provider>
        </LoungeEntryContext.Provider>
      </FrontScope>
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  hidden: { display: 'none' },
  tabs: { position: 'absolute', zIndex: 2 },
});
