import { useEffect } from 'react';
import { AppState } from 'react-native';
import { device } from '@/device';
import { crumbs, mediaHeld, onMediaHold } from '@/foundation';
import { useDeps } from '@/state';
import { fetchOutposts, postSoundings } from './outposts';
import { soundRound } from './probes';
import { CLOCK, SoundingClock, type WakeReason } from './sounding-clock';

const SOUNDING_MARK_KEY = '@tarn/sounding-at';
const SOUNDINGS_GROUP = 'soundings';

/** When the last round reached the service. */
const soundingMark = {
  async read(): Promise<number | null> {
    const time = Number(await device().store.get(SOUNDING_MARK_KEY));
    return Number.isFinite(time) && time > 0 ? time : null;
  },
  write: (time: number) => device().store.set(SOUNDING_MARK_KEY, `${time}`),
};

/** Measures the service's servers at once, and now and then as long as it is there. */
export default function Soundings(): null {
  const { client } = useDeps();
  useEffect(() => {
    const { meter } = device();
    if (!meter) return undefined;
    const clock = new SoundingClock({
      now: Date.now,
      fetchRoster: () => fetchOutposts(client),
      sound: (roster, stopped) => soundRound(roster, { meter, group: SOUNDINGS_GROUP, stopped }),
      post: (results) => postSoundings(client, results),
      held: mediaHeld,
      onHold: onMediaHold,
      abort: () => meter.abort(SOUNDINGS_GROUP),
      later: (callback, ms) => {
        const timer = setTimeout(callback, ms);
        return () => clearTimeout(timer);
      },
      mark: soundingMark,
      note: (text) => crumbs('outposts', text),
    });
    let away = AppState.currentState === 'background';
    // A round that fails outright is made up for by the next wake.
    const wake = (reason: WakeReason) => void clock.wake(reason).catch(() => {});
    if (!away) wake('start');
    const watch = AppState.addEventListener('change', (state) => {
      if (state === 'background') {
        away = true;
        clock.sleep();
      } else if (state === 'active' && away) {
        away = false;
        wake('foreground');
      }
    });
    const hourly = setInterval(() => !away && wake('hourly'), CLOCK.hourMs);
    return () => {
      clearInterval(hourly);
      watch.remove();
      clock.sleep();
    };
  }, [client]);
  return null;
}
