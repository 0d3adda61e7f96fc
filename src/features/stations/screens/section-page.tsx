import { type ReactNode, useMemo } from 'react';
import { type LoungeTabInputs, type PageGuards, type SectionTabPage, TabbedSection } from '@/lounge';
import { STATIONS_TAB_IDS } from '@/state';
import { TV_TEXT } from '../copy';
import { ListingsLoungePage } from '../guide/screens/listings-page';
import { StationsBrowsePage } from './browse-page';
import type { PlayStation } from './list-play';

interface StationsLoungePageProps extends PageGuards {
  onPlay: PlayStation;
  /** Without it there is no sport tab. */
  sports?: (inputs: LoungeTabInputs) => ReactNode;
  /** Stands at the end of the channels' controls. */
  heroEnd?: () => ReactNode;
}

/** Live channels, live sport and the guide under their tabs. */
export default function StationsLoungePage({ onPlay, sports, heroEnd, ...guards }: StationsLoungePageProps) {
  const tabs = useMemo(
    (): SectionTabPage[] => [
      {
        id: STATIONS_TAB_IDS.stations,
        label: TV_TEXT.tabStations,
        draw: (inputs) => <StationsBrowsePage onPlay={onPlay} heroEnd={heroEnd} {...inputs} />,
      },
      ...(sports ? [{ id: STATIONS_TAB_IDS.sport, label: TV_TEXT.tabSports, draw: sports }] : []),
      {
        id: STATIONS_TAB_IDS.listings,
        label: TV_TEXT.tabListings,
        draw: (inputs) => <ListingsLoungePage onPlay={onPlay} {...inputs} />,
      },
    ],
    [onPlay, sports, heroEnd],
  );
  return <TabbedSection field="stationsTabOrder" tabs={tabs} {...guards} />;
}
