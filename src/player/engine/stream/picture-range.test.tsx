import { mount, pause } from '@browser/react-native/testing';
import { expect, test, vi } from 'vitest';
import { installDevice, type PlaybackSupport } from '@/device';
import { fakeDevice, fakeReply } from '@/device/fake-device';
import { forgetAutoRates, noteAutoRate, openingRange } from './auto-rates';
import { rangeRestarts, useMasterHold, wantedRange } from './picture-range';
import { type RangeTrialInput, useRangeTrial } from './range-trial';
import { androidScreenHdr, markScreenNoHdr, screenHdr, settleScreenHdr, useScreenHdr } from './screen-hdr';

const LINK = 'https://play.test/master.m3u8';
const decoder = { hardwareAccelerated: true, main10Hevc: true, mimeTypes: ['video/HEVC'] };

function Reader({ read }: { read: () => void }) {
  read();
  return null;
}

test('a showing opens in HDR, unless the line was too slow for the one before', () => {
  const opensAfter = (...rates: [key: string, bps: number, top: number | null][]) => {
    forgetAutoRates();
    for (const rate of rates) noteAutoRate(...rate);
    return openingRange();
  };
  expect(opensAfter()).toBe('hdr');
  expect(opensAfter(['a', 5_900_000, 12_000_000])).toBe('sdr');
  expect(opensAfter(['a', 6_000_000, null], ['a', 1_000_000, null])).toBe('hdr');
  expect(opensAfter(['a', 4_000_000, 4_000_000], ['a', 1_000_000, 4_000_000])).toBe('hdr');
  expect(opensAfter(['a', 9_000_000, null], ['b', 2_000_000, null], ['b', 0, null])).toBe('sdr');
});

test('a mount is made again only for a range that it lacks', () => {
  const both = { two: true, lock: null, chosen: null, auto: 'hdr' } as const;
  expect(wantedRange(both)).toBe('hdr');
  expect(wantedRange({ ...both, chosen: 'sdr' })).toBe('sdr');
  expect(wantedRange({ ...both, chosen: 'hdr', lock: 'device' })).toBe('sdr');
  expect(wantedRange({ ...both, two: false })).toBeNull();
  const calm = { pressed: false, locked: false, framed: false };
  expect(rangeRestarts('hdr', 'sdr', calm)).toBe(true);
  expect(rangeRestarts('hdr', null, calm)).toBe(false);
  expect(rangeRestarts(null, 'hdr', calm)).toBe(false);
  expect(rangeRestarts(null, 'hdr', { ...calm, pressed: true })).toBe(true);
  expect(rangeRestarts(null, 'sdr', { ...calm, locked: true })).toBe(true);
  expect(rangeRestarts(null, 'sdr', { ...calm, locked: true, framed: true })).toBe(false);
});

test('the screen is asked once, and one failure rules HDR out for the run', async () => {
  expect(androidScreenHdr({ hdr10Display: true, videoDecoders: [decoder] })).toBe(true);
  expect(androidScreenHdr({ hdr10Display: true, videoDecoders: [{ ...decoder, main10Hevc: false }] })).toBe(false);
  expect(androidScreenHdr({ hdr10Display: false })).toBe(false);
  expect(androidScreenHdr({ videoDecoders: [decoder] })).toBeNull();

  const playbackSupport = vi.fn(
    async (): Promise<PlaybackSupport> => ({ hdr10Display: true, videoDecoders: [decoder] }),
  );
  const engines = { Native: () => null, Vlc: null, playbackSupport };
  installDevice(fakeDevice({ video: engines }));
  let screen: ReturnType<typeof useScreenHdr> | null = null;
  const read = () => {
    screen = useScreenHdr();
  };
  await mount([<Reader key={1} read={read} />, <Reader key={2} read={read} />]);
  await vi.waitFor(() => expect(screen).toEqual({ hdr: true, settled: true }));
  expect(playbackSupport).toHaveBeenCalledTimes(1);
  markScreenNoHdr();
  settleScreenHdr(true);
  expect(screenHdr()).toBe(false);
});

test('a link waits for its master once, and no longer than three seconds', async () => {
  let holds = false;
  const draw = (link: string, active: boolean) =>
    mount(
      <Reader
        read={() => {
          holds = useMasterHold(link, active);
        }}
      />,
    );
  await draw(LINK, true);
  expect(holds).toBe(true);
  await draw(LINK, false);
  expect(holds).toBe(false);
  await draw(LINK, true);
  await pause(3000);
  expect(holds).toBe(false);
  await draw(LINK, false);
  await draw(LINK, true);
  expect(holds).toBe(false);
  await draw(`${LINK}?2`, true);
  expect(holds).toBe(true);
});

const broken = { engine: 'native', framed: false, code: '24003' } as const;
const refused = { engine: 'native', framed: false, text: 'Response code: 403' } as const;

test('HDR is given up when its picture fails while the master still loads', async () => {
  const onReject = vi.fn();
  let trial: ReturnType<typeof useRangeTrial> = { waiting: false, refuses: () => false };
  const begin = { mount: '1', armed: true, shown: false, running: true, url: LINK, onReject };
  const draw = (change: Partial<RangeTrialInput>) =>
    mount(
      <Reader
        read={() => {
          trial = useRangeTrial({ ...begin, ...change });
        }}
      />,
    );
  const answer = (status: number) => installDevice(fakeDevice({ send: async () => fakeReply(status, '#EXTM3U') }));

  answer(200);
  await draw({});
  await pause(12_000);
  await draw({ running: false });
  await pause(12_000);
  await draw({});
  await pause(12_000);
  expect(onReject).not.toHaveBeenCalled();
  await pause(3000);
  expect(onReject).toHaveBeenCalledTimes(1);
  expect([trial.refuses(refused), trial.refuses(broken)]).toEqual([true, true]);
  expect(onReject).toHaveBeenCalledTimes(1);

  await draw({ mount: '2' });
  expect([trial.refuses(refused), trial.refuses(broken)]).toEqual([false, true]);
  expect(onReject).toHaveBeenCalledTimes(2);

  answer(404);
  await draw({ mount: '3' });
  expect(trial.waiting).toBe(true);
  await pause(15_000);
  await vi.waitFor(() => expect(trial.waiting).toBe(false));
  expect(trial.refuses(broken)).toBe(false);
  expect(onReject).toHaveBeenCalledTimes(2);
});
