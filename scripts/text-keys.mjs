import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';

const ROOT = fileURLToPath(new URL('../', import.meta.url));
const BUILT_IN = 'src/foundation/texts/core/en.ts';
const SUPPLIED = 'demo/texts';

const read = (path) => readFileSync(join(ROOT, path), 'utf8');
const keysIn = (text, pattern) => Array.from(text.matchAll(pattern), ([key]) => key.replaceAll("'", ''));

const known = new Set(keysIn(read(BUILT_IN), /\bq[0-9a-z]{7}(?=:)/g));
for (const name of readdirSync(join(ROOT, SUPPLIED))) {
  if (name.endsWith('.json')) for (const key of Object.keys(JSON.parse(read(join(SUPPLIED, name))))) known.add(key);
}

const unknown = readdirSync(join(ROOT, 'src'), { recursive: true })
  .filter((path) => /(?<!\.test|\.d)\.tsx?$/.test(path))
  .flatMap((path) =>
    keysIn(read(join('src', path)), /'q[0-9a-z]{7}'/g)
      .filter((key) => !known.has(key))
      .map((key) => `src/${path}: ${key}`),
  );

if (unknown.length > 0) {
  console.error(`Text keys without an English text in ${SUPPLIED} or the built-in table:\n${unknown.join('\n')}`);
  process.exit(1);
}
