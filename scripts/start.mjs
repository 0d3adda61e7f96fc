import { createServer } from 'node:net';
import { fileURLToPath } from 'node:url';
import { installPackages } from './packages.mjs';
import { EMBEDDED_SITE, serviceSiteOrEnd } from './site.mjs';

const PORT = 8080;
const KEYS = [
  ['arrows', 'move'],
  ['Enter', 'select; hold it for more'],
  ['Escape, Backspace', 'back'],
  ['m', 'menu'],
  ['Space', 'play or pause'],
  ['[ and ]', 'rewind and fast-forward'],
];

const port = Number(process.env.PORT || PORT);
if (!Number.isInteger(port) || port < 1 || port > 65535) fail(`PORT must be a number from 1 to 65535.`);

process.on('SIGINT', () => process.exit(0));
process.on('SIGTERM', () => process.exit(0));

const site = serviceSiteOrEnd();
if (await isTaken(port)) fail(`Port ${port} is taken. End what runs there, or choose another: PORT=8081 npm start`);
installPackages();
const { buildPage, serveApplication } = await import('./application.mjs');

const live = process.argv.includes('--dev');
// Each port serves a page of its own: the next start, for another service perhaps, leaves it as it is.
const outDir = fileURLToPath(new URL(`../.cache/served-at-${port}`, import.meta.url));
if (!live) await buildPage(outDir);
const { address } = await serveApplication({ port, live, outDir });
const keys = KEYS.map(([key, meaning]) => `    ${key.padEnd(20)}${meaning}`).join('\n');
const service =
  site === EMBEDDED_SITE
    ? 'Sign in with demo / demo'
    : `It speaks to ${site}. README.md tells what that service has to allow.`;
console.log(
  `\n  The television runs at ${address}\n  The phone runs at      ${address}phone/\n  ${service}\n\n${keys}\n\n  Ctrl-C ends it.\n`,
);

function isTaken(at) {
  return new Promise((done) => {
    const probe = createServer()
      .once('error', () => done(true))
      .listen(at, '127.0.0.1', () => probe.close(() => done(false)));
  });
}

function fail(line) {
  console.error(line);
  process.exit(1);
}
