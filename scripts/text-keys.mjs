import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';

const ROOT = fileURLToPath(new URL('../', import.meta.url));
const BUILT_IN = 'src/foundation/texts/core/';
const SUPPLIED = 'demo/texts';
/** Keys can't be read, so they stand only in tables that name them. */
const TABLE = /\/copy\.ts$/;
/** Files from which they have still to move there. */
const LOOSE = [];

const read = (path) => readFileSync(join(ROOT, path), 'utf8');
const keysIn = (text, pattern) => Array.from(text.matchAll(pattern), ([key]) => key.replaceAll("'", ''));

const known = new Set(keysIn(read(`${BUILT_IN}en.ts`), /\bq[0-9a-z]{7}(?=:)/g));
for (const name of readdirSync(join(ROOT, SUPPLIED))) {
  if (name.endsWith('.json')) for (const key of Object.keys(JSON.parse(read(join(SUPPLIED, name))))) known.add(key);
}

const used = readdirSync(join(ROOT, 'src'), { recursive: true })
  .filter((path) => /(?<!\.test|\.d)\.tsx?$/.test(path))
  .map((path) => `src/${path.replaceAll('\\', '/')}`)
  .filter((path) => !path.startsWith(BUILT_IN))
  .flatMap((path) => keysIn(read(path), /'q[0-9a-z]{7}'/g).map((key) => ({ path, key })));

let failed = false;
function tell(fault, uses) {
  if (uses.length === 0) return;
  failed = true;
  console.error(`${fault}:\n${uses.map(({ path, key }) => `  ${path}: ${key}`).join('\n')}`);
}

tell(
  `Text keys without an English text in ${SUPPLIED} or the built-in table`,
  used.filter(({ key }) => !known.has(key)),
);
tell(
  'Text keys outside a copy.ts table',
  used.filter(({ path }) => !TABLE.test(path) && !LOOSE.includes(path)),
);
if (failed) process.exit(1);
