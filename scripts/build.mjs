import { existsSync, readdirSync } from 'node:fs';
import { relative, resolve } from 'node:path';
import { fileURLToPath } from 'node:url';
import { installPackages } from './packages.mjs';
import { EMBEDDED_SITE, serviceSiteOrEnd } from './site.mjs';

const site = serviceSiteOrEnd();
const folder = resolve(process.argv[2] ?? fileURLToPath(new URL('../dist', import.meta.url)));
const name = `${relative('', folder) || '.'}/`;
const inside = existsSync(folder) ? readdirSync(folder) : [];
if (inside.length > 0 && !(inside.includes('index.html') && inside.includes('assets'))) {
  console.error(`${name} holds other files, which a build would throw away. Name an empty folder.`);
  process.exit(1);
}

installPackages();
const { buildPage } = await import('./application.mjs');
await buildPage(folder);
console.log(
  site === EMBEDDED_SITE
    ? `${name} is written, but its service is the embedded one, which only npm start brings along.`
    : `${name} is written: files for the root of an origin of its own. They speak to ${site}.`,
);
