import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { adoptLexicon } from '@/foundation';
import { AUTO, AutoSnagger, SlotBook } from './auto';
import { buildSnagBody, fitSnagBody, type SnagBody, type SnagBodyInput, utf8Size } from './body';
import { SNAG_START, type SnagAction, snagFlow } from './flow';
import { collectLogs } from './logs';
import type { SnagDraft, SnagResult, SnagScope, SnagTrack } from './snag.types';

const track = (id: string, kind: SnagTrack['kind']): SnagTrack => ({
  id,
  kind,
  language: null,
  label: id,
  source: 'manifest',
});
const FILM: SnagScope = { live: false, episodic: false, tracks: [track('0', 'audio'), track('1', 'audio')] };
const [NO_SOUND, BUFFERING, AT_START] = ['zl7zr1priq', 'zlrmg1v0id', 'zlvvpn5pvr'];

const walk = (scope: SnagScope, ...actions: SnagAction[]) =>
  actions.reduce((state, action) => snagFlow(state, action, scope), SNAG_START);

test('steps that need no choice are passed over, there and back', () => {
  const sound: SnagAction[] = [
    { type: 'group', group: 'audio' },
    { type: 'reason', label: NO_SOUND },
  ];
  expect(walk(FILM, ...sound)).toMatchObject({ at: 'target', trail: ['group', 'reason'] });
  expect(walk(FILM, ...sound, { type: 'target', trackId: '1' })).toMatchObject({ at: 'confirm', target: '1' });
  const mono = { ...FILM, tracks: FILM.tracks.slice(0, 1) };
  const sure = walk(mono, ...sound);
  expect(sure).toMatchObject({ at: 'confirm', target: '0' });
  expect(snagFlow(sure, { type: 'back' }, mono)).toMatchObject({ at: 'reason', reason: null, target: null });
  expect(walk({ ...FILM, tracks: [] }, ...sound)).toEqual(SNAG_START);
  // One reason alone needs no question either.
  expect(walk(FILM, { type: 'group', group: 'buffering' })).toMatchObject({ at: 'qualifier', reason: BUFFERING });
});

test('a report that failed is tested and sent again with what was chosen', () => {
  const chosen: SnagAction[] = [
    { type: 'group', group: 'buffering' },
    { type: 'qualifier', label: AT_START },
    { type: 'send' },
  ];
  expect(walk(FILM, ...chosen, { type: 'sent', reportId: '1' }).at).toBe('testing');
  const failed = walk(FILM, ...chosen, { type: 'tested' }, { type: 'failed' });
  expect(snagFlow(failed, { type: 'back' }, FILM)).toMatchObject({ at: 'confirm', qualifier: AT_START });
  const again = snagFlow(failed, { type: 'send' }, FILM);
  expect([again.at, snagFlow(again, { type: 'back' }, FILM)]).toEqual(['testing', again]);
});

const EDGE = { id: 'edge', ok: true, ttfb: 20 } as const;
const input: SnagBodyInput = {
  reason: BUFFERING,
  subject: { kind: 'movie', id: '', name: ' ' },
  tests: null,
  auto: true,
  error: 'ann@mail.test%20bob@mail.test+eve@mail.test lost https://ann:pw@play.test/film?token=abc',
  failure: null,
  playback: null,
  username: 'ann',
  platform: 'android-tv',
  playbackClass: 'high',
  appVersion: null,
  logs: [],
};

test('the error in a report names nobody, and the newest log lines go along as far as there is room', () => {
  adoptLexicon({ reportLabels: { [BUFFERING]: 'buffering', zlf4n9y7er: 'film' }, keys: { zkyvksdh4v: 'version' } });
  const body = buildSnagBody(input) as SnagBody;
  expect(body).toMatchObject({ reason: 'buffering', content: { kind: 'film', id: 'none', name: null } });
  expect(body.device).toEqual({ os: 'android', form_factor: 'tv', version: 'unknown' });
  expect(body.error).not.toMatch(/ann|bob|eve|pw|abc/);
  const at = Date.UTC(2026, 0, 1);
  const trail = Array.from({ length: 120 }, (_, n) => ({ t: at + n, tag: 'play', msg: `${n} ${'ü '.repeat(1500)}` }));
  const logs = collectLogs({ since: at, max: 100 }, [...trail, { t: at + 200, tag: 'net', msg: 'other' }]);
  const fitted = fitSnagBody({ ...body, logs });
  expect(utf8Size(JSON.stringify(fitted))).toBeLessThanOrEqual(32_768 - 1024);
  expect(fitted.logs.length).toBeGreaterThan(5);
  expect(fitted.logs).toEqual(logs.slice(-fitted.logs.length));
  // The service has no word for this qualifier.
  expect(buildSnagBody({ ...input, qualifier: AT_START })).toBeNull();
});

beforeEach(() => void vi.useFakeTimers({ now: 1_000_000 }));
afterEach(() => void vi.useRealTimers());

function automatic(...answers: (SnagResult | null)[]) {
  const posted: SnagDraft[] = [];
  const ids: (string | null)[] = [];
  const stalls: string[] = [];
  let seekAt: number | null = null;
  const snagger = new AutoSnagger({
    now: Date.now,
    later: (action, ms) => {
      const timer = setTimeout(action, ms);
      return () => clearTimeout(timer);
    },
    base: () => ({
      subject: input.subject,
      playback: {
        positionSec: 1,
        durationSec: 2,
        screening: null,
        activeAudioId: null,
        activeTextId: null,
        tracks: [],
      },
      error: null,
      failure: null,
    }),
    post: async (draft) => {
      posted.push(draft);
      return answers.shift() ?? null;
    },
    ready: () => true,
    test: async () => [EDGE],
    lastSeekAt: () => seekAt,
    onFaultId: (id) => ids.push(id),
    onStall: (state) => stalls.push(state),
    slots: new SlotBook(),
    faultIds: new Map(),
  });
  return { snagger, posted, ids, stalls, seeks: () => (seekAt = Date.now()) };
}

test('a lasting fault is reported once in ten minutes, unless the report never reached the service', async () => {
  const { snagger, posted, ids } = automatic(
    { ok: false, status: null },
    { ok: true, id: '42' },
    { ok: false, status: 500 },
  );
  const fault = async (ms: number) => {
    snagger.fault(true);
    await vi.advanceTimersByTimeAsync(ms);
    snagger.fault(false);
  };
  snagger.showing('film', 'vod');
  await fault(AUTO.faultDelayMs - 1);
  expect(posted).toHaveLength(0);
  await fault(AUTO.faultDelayMs);
  await fault(AUTO.faultDelayMs);
  expect([posted.length, ids.at(-2)]).toEqual([2, '42']);
  ids.length = 0;
  await fault(AUTO.faultDelayMs);
  expect([posted.length, ids]).toEqual([2, ['42', null]]);
  await vi.advanceTimersByTimeAsync(AUTO.slotMs);
  await fault(AUTO.faultDelayMs);
  await fault(AUTO.faultDelayMs);
  expect(posted).toHaveLength(3);
});

test('loading soon after a seek is no stall; the measurements of a stall go along with the fault that follows', async () => {
  const { snagger, posted, stalls, seeks } = automatic({ ok: true, id: '1' }, { ok: true, id: '2' });
  snagger.showing('film', 'vod');
  seeks();
  snagger.stall(true);
  await vi.advanceTimersByTimeAsync(AUTO.afterSeekMs - 1);
  expect(posted).toHaveLength(0);
  await vi.advanceTimersByTimeAsync(1);
  expect(stalls).toEqual(['idle', 'testing', 'sending', 'sent']);
  snagger.fault(true);
  await vi.advanceTimersByTimeAsync(AUTO.faultDelayMs);
  expect(posted.map(({ tests }) => tests)).toEqual([[EDGE], [EDGE]]);
  snagger.showing('other', 'vod');
  expect(stalls.at(-1)).toBe('idle');
});
