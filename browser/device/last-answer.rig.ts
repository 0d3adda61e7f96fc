import './transfer-worker';

let asked = 0;

/** The line of the worker that has loaded this goes while the first answer is on its way, and never comes back. */
globalThis.fetch = async () => {
  asked += 1;
  if (asked > 1) throw new TypeError('Failed to fetch');
  await new Promise((done) => setTimeout(done, 500));
  return new Response('a');
};
