import { existsSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

/** This folder, also when the service runs from a bundle that lies elsewhere in the project. */
function findFolder(): string {
  for (let at = dirname(fileURLToPath(import.meta.url)); ; at = dirname(at)) {
    for (const folder of [at, join(at, 'demo')]) if (existsSync(join(folder, 'wire-names.json'))) return folder;
    if (at === dirname(at)) throw new Error("The demo service can't find its folder");
  }
}

export const FOLDER = findFolder();
