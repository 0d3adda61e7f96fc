import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { FOLDER } from './folder.ts';

type Texts = Record<string, string>;

function gather(folder: string): Texts {
  const texts: Texts = {};
  for (const entry of readdirSync(folder, { withFileTypes: true })) {
    if (entry.isFile() && entry.name.endsWith('.json')) {
      Object.assign(texts, JSON.parse(readFileSync(join(folder, entry.name), 'utf8')));
    }
  }
  return texts;
}

/** English lies in `texts/`, every other language in a folder named by its code. Read anew, so that edits show. */
export function translations(): Record<string, Texts> {
  const root = join(FOLDER, 'texts');
  const languages: Record<string, Texts> = { en: gather(root) };
  for (const entry of readdirSync(root, { withFileTypes: true })) {
    if (entry.isDirectory()) languages[entry.name] = gather(join(root, entry.name));
  }
  return languages;
}
