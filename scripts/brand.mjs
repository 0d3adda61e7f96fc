import { readFileSync } from 'node:fs';

const FILE = new URL('../brand.json', import.meta.url);
/** `#RGB` is as good. */
const COLOR = /^#([0-9a-f]{3}|[0-9a-f]{6})$/i;

/** Its message is one line for whoever wrote the brand. */
export class BrandFault extends Error {}

function parsed(text) {
  try {
    return JSON.parse(text);
  } catch ({ message }) {
    const place = Number(message.match(/at position (\d+)/)?.[1] ?? text.length);
    const line = text.slice(0, place).split('\n').length;
    const what = message.replace(/ (in JSON )?at position.*/, '');
    throw new BrandFault(`brand.json can't be read, see line ${line}: ${what}.`);
  }
}

/** What brand.json holds, each value as a text: people leave out quotation marks. */
export function brandFrom(text) {
  // Some editors begin a file with a mark that nobody sees.
  const written = parsed(text.replace(/^\uFEFF/, ''));
  if (typeof written !== 'object' || written === null || Array.isArray(written)) {
    throw new BrandFault('brand.json must hold names with values, like { "APP_NAME": "tidelight" }.');
  }
  const brand = {};
  for (const [name, value] of Object.entries(written)) {
    if (value === null) continue;
    if (typeof value === 'object') throw new BrandFault(`${name} in brand.json must be a text.`);
    brand[name] = String(value);
    const color = brand[name].trim();
    if (name.startsWith('COLOR_') && color && !COLOR.test(color)) {
      throw new BrandFault(`${name} in brand.json must be a colour like #1D2935, and is "${color}".`);
    }
  }
  return brand;
}

export function readBrand() {
  let text;
  try {
    text = readFileSync(FILE, 'utf8');
  } catch {
    throw new BrandFault('brand.json is missing. README.md tells what it holds.');
  }
  return brandFrom(text);
}
