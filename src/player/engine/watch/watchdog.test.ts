import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { SignalFault } from '../signal/engine-events';
import { endIsStall, relinkStep, reloadsOnReturn, vlcFaultKind } from './reload-rules';
import { linkFailure, signalVerdict } from './signal-verdict';
import { VlcHandback } from './vlc-watch';
import { watchMount } from './watchdog';

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

const FILM = 'https://stream.test/film.m3u8?key=1';
const FILE = 'https://stream.test/film.mp4';

function watched(url: string, engine: 'native' | 'vlc') {
  const owner = { running: true, onFrameDue: vi.fn(), onVlcDue: vi.fn() };
  const watch = watchMount(url, engine, () => owner);
  const due = engine === 'vlc' ? owner.onVlcDue : owner.onFrameDue;
  return {
    watch,
    due,
    run: (seconds: number) => vi.advanceTimersByTime(seconds * 1000),
    setRunning: (running: boolean) => {
      owner.running = running;
      watch.tick();
    },
  };
}

test.each([
  [FILM, 45],
  [FILE, 30],
])('a first picture of %s has %d seconds of running time', (url, seconds) => {
  const { due, run, setRunning } = watched(url, 'native');
  run(20);
  setRunning(false);
  run(600);
  setRunning(true);
  run(seconds - 1);
  expect(due).not.toHaveBeenCalled();
  run(1);
  expect(due).toHaveBeenCalledOnce();
  expect(vi.getTimerCount()).toBe(0);
});

test('progress counts as a picture and ends the watch with its timer', () => {
  const { watch, due, run } = watched(FILM, 'native');
  run(44);
  watch.onWatch({ type: 'moving' });
  expect(vi.getTimerCount()).toBe(0);
  run(600);
  expect(due).not.toHaveBeenCalled();
});

test('the second engine may be silent for 10 seconds and without a frame for 30', () => {
  const silent = watched(FILM, 'vlc');
  silent.run(9);
  silent.setRunning(false);
  silent.setRunning(true);
  silent.run(9);
  expect(silent.due).not.toHaveBeenCalled();
  silent.run(1);
  expect(silent.due).toHaveBeenCalledOnce();

  const buffering = watched(FILM, 'vlc');
  buffering.watch.onWatch({ type: 'vlc' });
  buffering.run(29);
  expect(buffering.due).not.toHaveBeenCalled();
  buffering.run(1);
  expect(buffering.due).toHaveBeenCalledOnce();

  const playing = watched(FILM, 'vlc');
  playing.watch.onFramed();
  playing.run(600);
  expect(playing.due).not.toHaveBeenCalled();
});

test('a clock that is put back takes no time away', () => {
  const { due, run } = watched(FILE, 'native');
  run(20);
  vi.setSystemTime(Date.now() - 3_600_000);
  run(11);
  expect(due).toHaveBeenCalledOnce();
});

const native = (fault: Partial<SignalFault>): SignalFault => ({ engine: 'native', framed: false, ...fault });

test.each<[string, SignalFault, string]>([
  ['behind the live window', native({ code: '21002' }), 'relink'],
  ['a link that is gone', native({ trace: 'Response code: 410' }), 'relink'],
  ['a link that worked and is refused now', native({ trace: 'Response code: 403', framed: true }), 'relink'],
  ['a link that was always refused', native({ trace: 'Response code: 403' }), 'fault'],
  ['a decoder', native({ code: '24003' }), 'vlc'],
  ['a decoder by name', native({ text: 'Failed | ERROR_CODE_DECODER_INIT_FAILED' }), 'vlc'],
  ['an audio output by name', native({ text: 'ERROR_CODE_AUDIO_TRACK_INIT_FAILED' }), 'vlc'],
  ['a code that is not the engine’s own', native({ code: '3001' }), 'fault'],
  ['the second engine', { engine: 'vlc', framed: true, code: '24003' }, 'fault'],
])('the verdict on %s', (_, fault, verdict) => {
  expect(signalVerdict(fault)).toBe(verdict);
});

test('tells failures of the link from those of the engine', () => {
  const texts = [
    'A server with the specified hostname could not be found.',
    'Could not connect to the server.',
    'Network is unreachable',
    '403 Forbidden',
  ];
  expect(texts.filter((text) => !linkFailure(native({ text })))).toEqual([]);
  expect(linkFailure(native({ code: '-1009' }))).toBe(true);
  expect(linkFailure(native({ code: '24003', text: 'ERROR_CODE_DECODING_FAILED' }))).toBe(false);
});

test('one fresh link a minute, also after the clock was put back', () => {
  expect([relinkStep(null, 5), relinkStep(5, 60_004), relinkStep(5, 60_005)]).toEqual(['relink', 'fault', 'relink']);
  expect(relinkStep(3_600_000, 5)).toBe('relink');
});

test.each([
  [false, 1189, 1200, true],
  [false, 1190, 1200, false],
  [false, 5, 0, false],
  [false, 5, Number.NaN, false],
  [true, 1200, 1200, true],
])('live %s, an end at %d of %d seconds: cut off is %s', (live, pos, dur, stall) => {
  expect(endIsStall(live, pos, dur)).toBe(stall);
});

const at = (minutes: number) => minutes * 60_000;

test.each([
  ['paused before leaving', { left: 0, kept: false, pausedAt: -10, backAt: 25, playingNow: false }, true],
  ['left while playing', { left: 0, kept: false, pausedAt: null, backAt: 29, playingNow: true }, false],
  ['played on in the background', { left: 0, kept: true, pausedAt: null, backAt: 600, playingNow: true }, false],
  ['paused in the background', { left: 0, kept: true, pausedAt: 5, backAt: 40, playingNow: false }, true],
  ['paused in the background lately', { left: 0, kept: true, pausedAt: 15, backAt: 40, playingNow: false }, false],
])('whether the stream loads again on a return, %s', (_, { left, kept, pausedAt, backAt, playingNow }, reloads) => {
  const absence = {
    left: { at: at(left), kept },
    pausedAt: pausedAt === null ? null : at(pausedAt),
    backAt: at(backAt),
    playingNow,
  };
  expect(reloadsOnReturn(absence)).toBe(reloads);
});

test.each([
  [404, false, 'refused'],
  [416, false, 'start'],
  [200, true, 'start'],
  [null, true, 'offline'],
  [null, false, 'start'],
])('the second engine failed, the server says %s, unplugged %s: %s', (status, unplugged, kind) => {
  expect(vlcFaultKind(status, unplugged, 'start')).toBe(kind);
});

test('a playback comes back from the second engine only if that one fails at once, or never shows a picture', () => {
  const movedOver = () => {
    const handback = new VlcHandback();
    handback.handOff(600, 'film:1');
    handback.mounted('film:1', 'native', 0);
    handback.mounted('film:2', 'vlc', 1000);
    return handback;
  };
  const quick = movedOver();
  expect(quick.backFrom('film:2', 3999, 'failed')).toEqual({ spot: 600 });
  expect(quick.backFrom('film:2', 3999, 'failed')).toBeNull();
  expect(quick.spent()).toBe(true);

  const late = movedOver();
  expect(late.backFrom('film:2', 4000, 'failed')).toBeNull();
  expect(late.backFrom('film:2', 31_000, 'stalled')).toEqual({ spot: 600 });

  const framed = movedOver();
  framed.framed('film:2');
  expect(framed.backFrom('film:2', 1500, 'failed')).toBeNull();

  const movedOn = movedOver();
  movedOn.mounted('film:3', 'vlc', 2000);
  expect(movedOn.backFrom('film:3', 2500, 'failed')).toBeNull();
});
