import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import * as z from 'zod/mini';
import * as traces from '../traces/debug-traces';
import { adoptLexicon } from './map';
import { setWireTrace, traceBadReply, traceBadRow, traceExchange, traceHeld, traceLost, traceNoRows } from './trace';

const URL = 'https://api.test/api/films?sig=1';
const EXCHANGE = { method: 'POST', url: URL, status: 200 };
const log = vi.spyOn(console, 'log').mockImplementation(() => {});
const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
const bounded = vi.spyOn(traces, 'traceBounded');
const loud = (on: boolean) => Object.assign(globalThis, { __tarnTrace: on });

beforeEach(() => {
  vi.clearAllMocks();
  setWireTrace(true);
  loud(true);
});
afterEach(() => loud(false));

function nest(depth: number, inmost: unknown): unknown {
  return depth === 0 ? inmost : { in: nest(depth - 1, inmost) };
}

test.each([
  [
    { username: 'ann', E_mail: 'a@b', name: 'Ann', keys: { news: 'k' }, list: [{ api_Key: 1, name: 'x' }] },
    '{"username":"***","E_mail":"***","name":"Ann","keys":"***","list":[{"api_Key":"***","name":"x"}]}',
  ],
  ['{"accessToken":"abc","id":1}', '{"accessToken":"***","id":1}'],
  [{ data: '{"password":"abc"}' }, '{"data":"{\\"password\\":\\"***\\"}"}'],
  ['plain words', 'plain words'],
  [
    {
      link: 'https://cdn.test/film/7.m3u8?sig=abc',
      cam: 'rtsp://ann:abc@10.0.0.9/1',
      page: 'See https://site.test/a.',
    },
    '{"link":"https://cdn.test/film/7.m3u8?…","cam":"rtsp://10.0.0.9/1","page":"See https://site.test/a."}',
  ],
  ['[unfinished', '[unfinished'],
  [nest(9, { secret: 'abc' }), JSON.stringify(nest(9, '***'))],
  [undefined, 'undefined'],
])('shows the body %j without its secrets', (got, shown) => {
  traceExchange({ ...EXCHANGE, got });
  expect(log).toHaveBeenCalledWith(`[wire] POST ${URL} = 200\n  got ${shown}`);
});

test("what a sign-in gives is hidden under the service's own names too", () => {
  adoptLexicon({ keys: { zk25ivy6sq: 'entry', zklp2vj1c8: 'scores', zkzrun59pb: 'logo' } });
  const got = { data: { entry: 'abc', scores: 'def', logo: 'x.png', zk25ivy6sq: 'abc' } };
  traceExchange({ ...EXCHANGE, url: 'https://api.test/api/a?entry=abc', got });
  adoptLexicon({ keys: {} });
  expect(log.mock.calls.flat()).toEqual([
    '[wire] POST https://api.test/api/a?entry=*** = 200\n  got {"data":{"entry":"***","scores":"***","logo":"x.png","zk25ivy6sq":"***"}}',
  ]);
});

test('a hushed call shows neither bodies nor the query', () => {
  traceExchange({ ...EXCHANGE, sent: { a: 1 }, got: 'b', hush: true });
  traceLost('POST', URL, new Error('password=abc'), { a: 1 }, true);
  traceHeld('GET', URL, true);
  traceBadReply(URL, { a: 1 }, new Error('x'), true);
  const masked = 'https://api.test/api/films?…';
  expect(log.mock.calls.flat()).toEqual([
    `[wire] POST ${masked} = 200\n  sent [hushed]\n  got [hushed]`,
    `[wire] POST ${masked} lost: password=***`,
    `[wire] GET ${masked} held: no ticker token in this visit`,
  ]);
  expect(warn.mock.calls).toEqual([[`[wire] ${masked} reply off schema: [hushed]`]]);
});

test('the global switch is enough for every line; the developer view alone gives the warnings', () => {
  adoptLexicon({ keys: { zktitle: 'title_id' } });
  const { error } = z.object({ zktitle: z.string() }).safeParse({ zktitle: 1 });
  const issues = [expect.objectContaining({ path: ['title_id'], expected: 'string' })];
  const all = () => {
    traceExchange({ ...EXCHANGE, url: `${URL}&signature=abc` });
    traceLost('GET', URL, 'gone');
    traceHeld('GET', URL);
    traceBadReply('films', { token: 1 }, error);
    traceBadRow({ id: 1 }, error);
    traceNoRows('films', {});
  };
  const warnings = [
    ['[wire] films reply off schema: {"token":"***"}', issues],
    ['[wire] row off schema, left out: {"id":1}', issues],
    ['[wire] films reply has no row list: {}'],
  ];
  setWireTrace(false);
  all();
  expect(log.mock.calls.flat()).toEqual([
    `[wire] POST ${URL}&signature=*** = 200\n  got undefined`,
    `[wire] GET ${URL} lost: gone`,
    `[wire] GET ${URL} held: no ticker token in this visit`,
  ]);
  expect(warn.mock.calls).toEqual(warnings);
  loud(false);
  all();
  expect([log.mock.calls.length, warn.mock.calls.length]).toEqual([3, 3]);
  setWireTrace(true);
  all();
  expect(log).toHaveBeenCalledTimes(3);
  expect(warn.mock.calls).toEqual([...warnings, ...warnings]);
});

test.each([
  ['https://api.test/api/history/7/position/12', 'resume spot report, 10 s'],
  ['https://api.test/api/Recent-Changes?since=1', 'change sweep, 30 s'],
  ['https://api.test/api/activity', 'presence ping, 15 min'],
  ['https://api.test/api/activity/7', null],
])('a periodic exchange leaves only a few traces while it succeeds: %s', (url, label) => {
  traceExchange({ ...EXCHANGE, url });
  if (label) expect(bounded).toHaveBeenCalledWith(`wire:beat:${label}`, label, expect.any(Function));
  expect(log).toHaveBeenCalledTimes(label ? 0 : 1);
  traceExchange({ ...EXCHANGE, url, status: 500 });
  expect(log).toHaveBeenCalledTimes(label ? 1 : 2);
});
