import type { ReactNode } from 'react';
import { type LoungeFeatured, LoungeHero, useLoungeFeatured } from '@/lounge';
import { useClockText, useHostClock } from '@/state';
import { airingProgress, liveAiring } from '../airings';
import type { Airing, Station } from '../records.types';
import { useShownName } from '../shown-name';
import { useListings } from '../state';
import { useStationWords } from '../words';
import { BROWSE_HERO_H, HERO_COLUMN_TOP, NOW_BAR_H, NOW_IMAGE_H, NOW_IMAGE_W } from './browse-layout';

const HERO_TICK_MS = 60_000;

/** What a station shows. A list tells only what was on when it was fetched: after that, its guide is asked. */
function useAiring(station: Station | null, now: number): Airing | null {
  const known = station && (liveAiring(station.airings, now) ?? station.onNow);
  const isOver = known?.endsAt != null && known.endsAt <= now;
  const { data } = useListings(station && isOver ? [station.id] : []);
  return (data?.[0] && liveAiring(data[0].airings, now)) || known;
}

/** What is on at the station that has focus. It follows by itself, so that the page around it isn't drawn again. */
export function BrowseHero({ store, controls }: { store: LoungeFeatured<Station>; controls: ReactNode }) {
  const words = useStationWords();
  const shownName = useShownName();
  const { clock } = useClockText();
  const station = useLoungeFeatured(store);
  const now = useHostClock(HERO_TICK_MS);
  const airing = useAiring(station, now);
  const fraction = airingProgress(airing, now);
  const name = station ? shownName(station) : '';
  return (
    <LoungeHero
      height={BROWSE_HERO_H}
      columnTop={HERO_COLUMN_TOP}
      imageWidth={NOW_IMAGE_W}
      imageHeight={NOW_IMAGE_H}
      barHeight={NOW_BAR_H}
      stillUrl={airing?.still}
      logoUrl={station?.logo}
      progress={
        fraction === null
          ? null
          : { fraction, startLabel: clock(airing?.startsAt ?? null), endLabel: clock(airing?.endsAt ?? null) }
      }
      kicker={airing ? name : null}
      title={airing ? airing.title.trim() || words.noListings : name}
      description={airing?.about}
      topRight={controls}
    />
  );
}
