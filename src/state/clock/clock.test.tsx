import { stepAside } from '@browser/react-native/app-state';
import { act } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { adoptTranslations, bootI18n, hostNow, noteHostDate, resetHostClock } from '@/foundation';
import { launchLatch, useLaunchMark, useLaunchStation } from '../launch/launch-station';
import { roamPrefs } from '../prefs/roam-store';
import { useClockText, useHostClock } from './clock-text';
import { useDayText } from './day-text';

const LATE = Date.parse('2026-01-05T22:30Z');
const place = document.createElement('p');
let root: Root;
let drawn = 0;

beforeEach(async () => {
  (globalThis as { IS_REACT_ACT_ENVIRONMENT?: boolean }).IS_REACT_ACT_ENVIRONMENT = true;
  bootI18n('en');
  adoptTranslations({ en: { qaf9jn9b: 'AM', q3k7btuz: 'PM' } });
  await roamPrefs.open('ann');
  root = createRoot(place);
  drawn = 0;
});
afterEach(async () => {
  await act(async () => root.unmount());
  vi.useRealTimers();
  resetHostClock();
});

function Airing() {
  drawn += 1;
  const { clock } = useClockText();
  return `${clock(LATE)} ${useDayText()(LATE)}`;
}

test('times follow the preferences of the clock and no others', async () => {
  await act(async () => roamPrefs.patchViewer({ autoTimeZone: false, timeZone: 'GMT+3:00' }));
  await act(async () => root.render(<Airing />));
  expect(place.textContent).toBe('01:30 Tue, Jan 6');
  await act(async () => roamPrefs.patchViewer({ timeFormat: '12h' }));
  expect(place.textContent).toBe('1:30 AM Tue, Jan 6');
  await act(async () => void bootI18n('es'));
  expect(place.textContent).toContain('mar, 6 ene');
  const before = drawn;
  await act(async () => roamPrefs.patchViewer({ rollOn: false }));
  expect(drawn).toBe(before);
});

function Minutes() {
  return new Date(useHostClock(60_000)).toISOString();
}

test("a live clock turns on the service's whole minutes", async () => {
  const now = Date.parse('2026-01-05T12:00:50Z');
  vi.useFakeTimers({ now });
  noteHostDate(new Date(now + 3_620_000).toUTCString(), now);
  expect(hostNow() - now).toBe(3_620_000);
  await act(async () => root.render(<Minutes />));
  const after = async (ms: number) => {
    await act(async () => vi.advanceTimersByTime(ms));
    return place.textContent;
  };
  expect(await after(49_999)).toBe('2026-01-05T13:01:10.000Z');
  expect(await after(1)).toBe('2026-01-05T13:02:00.000Z');
  expect(await after(60_000)).toBe('2026-01-05T13:03:00.000Z');

  // On standby time goes by and no timer runs.
  const back = stepAside(1);
  vi.setSystemTime(Date.now() + 28_830_000);
  expect(await after(1)).toBe('2026-01-05T21:03:30.001Z');
  await back;
  expect(await after(29_999)).toBe('2026-01-05T21:04:00.000Z');
});

function Station({ id }: { id: string }) {
  drawn += 1;
  return `${id}${useLaunchMark(id) ?? ''} `;
}

function Choice() {
  const { id, toggle } = useLaunchStation();
  return (
    <button type="button" onClick={() => toggle('7')}>
      {id ?? 'none'}
    </button>
  );
}

test('choosing a launch station moves its badge, draws no other card and launches nothing now', async () => {
  bootI18n('en');
  launchLatch.reset();
  await act(async () =>
    root.render(
      <>
        <Station id="7" />
        <Station id="8" />
        <Choice />
      </>,
    ),
  );
  const press = () => act(async () => place.querySelector('button')?.click());
  const before = drawn;
  await press();
  expect(place.textContent).toBe('7Auto 8 7');
  expect([drawn, launchLatch.dropped()]).toEqual([before + 1, true]);
  await press();
  expect(place.textContent).toBe('7 8 none');
});
