import { useCallback, useMemo, useState } from 'react';
import { createRoot } from 'react-dom/client';
import { guideRowsIn } from '@/features/stations/guide/cells';
import { ProgrammeGuide } from '@/features/stations/guide/screens/programme-guide';
import { guideWindow } from '@/features/stations/guide/window';
import type { Airing, Station } from '@/features/stations/records.types';
import { personaFromEnv } from '@/foundation';
import { PaletteProvider } from '@/kit';
import { frontWindow } from '../react-native/focus/holder';
import { Stage } from '../react-native/stage';
import { loadTypeface } from '../react-native/typeface';

const STATIONS = 300;
const PAGE = 30;
const PAGE_MS = 400;
const MINUTE = 60_000;
/** Minutes. Real programmes have such lengths, with a mean of under an hour. */
const LENGTHS = [15, 30, 30, 45, 60, 60, 90, 120];

const nothing = () => {};

function stationsFrom(start: number, end: number): Station[] {
  return Array.from({ length: STATIONS }, (_, number) => {
    const airings: Airing[] = [];
    for (let at = start - (number % 5) * 15 * MINUTE, place = number; at < end; place = place * 7 + 3) {
      const endsAt = at + (LENGTHS[place % LENGTHS.length] as number) * MINUTE;
      airings.push({
        title: `Programme ${place % 1000}`,
        about: null,
        still: null,
        startsAt: at,
        endsAt,
        rerunId: null,
      });
      at = endsAt;
    }
    return { id: `${number}`, name: `Channel ${number}`, logo: null, pinned: false, onNow: null, airings };
  });
}

/** The guide alone, with all its channels or with more of them whenever the end comes near. */
function GuidePage({ paged }: { paged: boolean }) {
  const [window] = useState(() => guideWindow(Date.now()));
  const [stations] = useState(() => stationsFrom(window.start, window.end));
  const [rowsOf] = useState(() => guideRowsIn(window));
  const [count, setCount] = useState(paged ? PAGE : STATIONS);
  const [fetching, setFetching] = useState(false);
  const rows = useMemo(() => rowsOf(stations.slice(0, count)), [rowsOf, stations, count]);
  const fetchMore = useCallback(() => {
    setFetching(true);
    setTimeout(() => {
      setFetching(false);
      setCount((now) => now + PAGE);
    }, PAGE_MS);
  }, []);
  return (
    <ProgrammeGuide
      window={window}
      rows={rows}
      paging={{ hasNextPage: count < STATIONS, isFetchingNextPage: fetching, fetchMore }}
      preferredKey={null}
      onFocus={nothing}
      onPlay={nothing}
    />
  );
}

// As on the application's page.
globalThis.focusHolder = () => frontWindow()?.holder?.element ?? null;

export async function drawGuidePage(root: HTMLElement, paged: boolean): Promise<void> {
  await loadTypeface();
  createRoot(root).render(
    <Stage>
      <PaletteProvider colors={personaFromEnv({}).colors} isTV>
        <GuidePage paged={paged} />
      </PaletteProvider>
    </Stage>,
  );
}
