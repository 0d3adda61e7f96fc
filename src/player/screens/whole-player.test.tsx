/* The player as it runs in the application, down to the engine's view, which the test holds in its hands. */
import { drawn, focused, mount, press } from '@browser/react-native/testing';
import { useImperativeHandle } from 'react';
import { BackHandler, Pressable, Text } from 'react-native';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { installDevice, type NativeVideoProps } from '@/device';
import { fakeDevice, fakeReply } from '@/device/fake-device';
import type { SnagContext, SnagPanelProps } from '@/features/diagnostics/reports/snag.types';
import { adoptLexicon, adoptTranslations, bootI18n } from '@/foundation';
import { personaFromEnv } from '@/foundation/persona';
import { PaletteProvider } from '@/kit/palette/palette';
import { type Deps, DepsProvider, QueryClientProvider } from '@/state';
import { createQueryAgent } from '@/state/query/agent';
import texts from '../../../demo/texts/player.json';
import type { Showing } from '../engine/showing.types';
import { IDLE_MS } from './idle-chrome';
import ProjectorPage from './projector-page';

bootI18n('en');
adoptTranslations({ en: texts });

const LINK = 'https://play.test/saga/master.m3u8';
const LENGTH = 3600;
const MASTER = `#EXTM3U
#EXT-X-STREAM-INF:BANDWIDTH=5000000,RESOLUTION=1920x1080
high.m3u8
#EXT-X-STREAM-INF:BANDWIDTH=2000000,RESOLUTION=1280x720
low.m3u8`;
const MARKS = { intro: { start: 10, end: 70 }, credits: { start: 3500 } };
const QUALITIES = [
  { index: 0, width: 1920, height: 1080, bitrate: 5_000_000 },
  { index: 1, width: 1280, height: 720, bitrate: 2_000_000 },
];

const CHAPTER: Showing = { kind: 'chapter', sagaId: 9, arc: 1, chapter: 1, title: 'Saga' };
const NEXT: Showing = { ...CHAPTER, chapter: 2 };

let engine: NativeVideoProps;
const done: string[] = [];
const happened = () => done.splice(0).join(', ');

function Native(props: NativeVideoProps) {
  useImperativeHandle(props.ref, () => ({ seek: (sec) => done.push(`seek ${sec}`) }));
  engine = props;
  return null;
}

const guard = { current: null as (() => boolean) | null };
BackHandler.addEventListener('hardwareBackPress', () => guard.current?.() ?? false);

const queryClient = createQueryAgent();
const client = { pullItem: async () => LINK, asViewer: () => client };
const services = {
  client,
  queryClient,
  session: { admit: () => () => {}, snapshot: () => ({ viewer: 1 }) },
  brand: personaFromEnv({}),
} as unknown as Deps;

beforeEach(() => {
  const files: Record<string, unknown> = { 'master.m3u8': MASTER, 'meta.json': MARKS };
  installDevice(
    fakeDevice({
      video: { Native, Vlc: null },
      send: async ({ url }) => {
        const body = files[url.replace('https://play.test/saga/', '')];
        return fakeReply(body ? 200 : 404, body);
      },
    }),
  );
  adoptLexicon({ endpoints: { zeq4dqajbw: 'chapter' } });
  queryClient.clear();
  done.length = 0;
});
afterEach(() => {
  vi.useRealTimers();
});

let reported: SnagContext;
function SnagPanel({ context, onClose }: SnagPanelProps) {
  reported = context();
  return (
    <Pressable hasTVPreferredFocus onPress={onClose}>
      <Text>the report</Text>
    </Pressable>
  );
}

const draw = (showing: Showing) =>
  mount(
    <PaletteProvider colors={services.brand.colors} isTV>
      <QueryClientProvider client={queryClient}>
        <DepsProvider services={services}>
          <ProjectorPage
            showing={showing}
            report={(sec, finished) => done.push(`report ${sec}${finished ? ' finished' : ''}`)}
            backGuard={guard}
            onClose={() => done.push('close')}
            neighbours={{ prev: null, next: NEXT, label: () => '' }}
            onShowing={(other) => done.push(other === NEXT ? 'next chapter' : 'another')}
            SnagPanel={SnagPanel}
          />
        </DepsProvider>
      </QueryClientProvider>
    </PaletteProvider>,
  );

const progress = (currentTime: number) =>
  engine.onProgress?.({ currentTime, seekableDuration: LENGTH, playableDuration: currentTime + 30 });

/** The engine has loaded its source and shows a picture. */
async function shows(sec: number): Promise<void> {
  engine.onLoad?.({ currentTime: sec, duration: LENGTH, videoTracks: QUALITIES });
  engine.onReadyForDisplay?.();
  progress(sec);
  await vi.waitUntil(() => focused());
}

async function play(startAt = 600): Promise<HTMLElement> {
  const page = await draw({ ...CHAPTER, startAt });
  await vi.waitUntil(() => engine?.source.uri === LINK);
  await shows(startAt);
  await vi.waitUntil(() => focused() === 'Seek bar');
  return page;
}

test('a chapter plays with sound from its spot, and its end leads on to the next one', async () => {
  await play();
  expect(engine).toMatchObject({
    source: {
      uri: LINK,
      startPosition: 600_000,
      headers: { Referer: 'https://play.test/', 'X-Client-Attempt': '1 first' },
      bufferConfig: { maxBufferMs: 50_000, initialBitrate: 8_000_000 },
    },
    muted: false,
    paused: false,
    resizeMode: 'contain',
    maxBitRate: 0,
    progressUpdateInterval: 1000,
  });
  progress(LENGTH);
  engine.onEnd?.();
  expect(happened()).toBe('report 3600 finished, next chapter');
});

test('another quality is another source below its rate, at the same place, and focus returns to its key', async () => {
  await play();
  const { source } = engine;
  await press('ArrowUp');
  while (focused() !== 'Quality Auto · 1080p') await press('ArrowRight');
  await press('Enter', 'ArrowDown', 'ArrowDown');
  expect(focused()).toBe('720p');
  await press('Enter');
  await vi.waitUntil(() => engine.source !== source);
  expect(engine).toMatchObject({ maxBitRate: 2_000_000, source: { uri: LINK, startPosition: 600_000 } });
  await shows(600);
  await vi.waitUntil(() => focused() === 'Quality');
});

test('marks offer the way past the intro, and from the credits to the next chapter', async () => {
  await play(5);
  await press('Escape');
  progress(10);
  await vi.waitUntil(() => focused() === 'Skip intro');
  await press('Enter');
  expect(happened()).toBe('seek 70');
  progress(70);
  progress(3510);
  await vi.waitUntil(() => focused() === 'Next');
  await press('Enter');
  expect(happened()).toContain('next chapter');
});

test('a picture that stands still although there is more of it is given a jolt', async () => {
  vi.useFakeTimers({ toFake: ['Date', 'setInterval', 'clearInterval'] });
  await play();
  progress(601);
  await drawn();
  happened();
  vi.advanceTimersByTime(10_000);
  expect(happened()).toContain('seek 602');
});

test('a problem report tells how the playback went', async () => {
  await play();
  engine.onBandwidthUpdate?.({ bitrate: 4_000_000 });
  await press('ArrowUp');
  while (focused() !== 'Report a problem') await press('ArrowRight');
  await press('Enter');
  expect(focused()).toBe('the report');
  expect(reported.playback).toMatchObject({
    positionSec: 600,
    durationSec: LENGTH,
    screening: { title: 'Saga', startupMs: expect.any(Number), engine: 'native', container: 'hls', peakKbps: 4000 },
  });
});

test('the controls go by themselves while it plays, and come with a key', async () => {
  vi.useFakeTimers({ shouldAdvanceTime: true, toFake: ['setTimeout', 'clearTimeout'] });
  const page = await play();
  expect(page.textContent).toContain('Saga');
  // Captions stand clear of them.
  const lifted = engine.subtitleStyle?.paddingBottom;
  await vi.advanceTimersByTimeAsync(IDLE_MS);
  await vi.waitUntil(() => page.textContent === '');
  expect(lifted).toBeGreaterThan(3 * (engine.subtitleStyle?.paddingBottom ?? 0));
  await press('ArrowUp');
  expect([page.textContent, focused()]).toEqual([expect.stringContaining('Saga'), 'Seek bar']);
  await press(' ');
  expect(engine.paused).toBe(true);
  await vi.advanceTimersByTimeAsync(2 * IDLE_MS);
  expect(page.textContent).toContain('Saga');
});
