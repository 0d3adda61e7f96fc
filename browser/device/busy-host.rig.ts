import './transfer-worker';

/** As many as are asked for at once. */
const SHORT_RESTS = 3;
const LONG_SEC = 300;
let refusals = 0;

/** The host of the worker that has loaded this gives no captions, and wants to be left alone for longer and longer. */
globalThis.fetch = async (url) => {
  if (!String(url).endsWith('.vtt')) return new Response('a');
  const rest = refusals++ < SHORT_RESTS ? 1 : LONG_SEC;
  return new Response(null, { status: 429, headers: { 'retry-after': String(rest) } });
};
