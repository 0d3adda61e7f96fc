import type { Seeded } from '../catalogue/seeded.ts';

interface Face {
  family: string;
  weight: number;
  style?: 'italic';
  capitals: boolean;
  /** How wide its letters are beside a plain sans-serif. */
  width: number;
  spacing: number;
}

const FACES: Face[] = [
  {
    family: "'Avenir Next Condensed','Roboto Condensed','Arial Narrow','Liberation Sans Narrow',sans-serif",
    weight: 800,
    capitals: true,
    width: 0.84,
    spacing: 0,
  },
  {
    family: "Georgia,'Liberation Serif','Times New Roman',serif",
    weight: 400,
    capitals: true,
    width: 0.98,
    spacing: 0.06,
  },
  {
    family: "'Helvetica Neue',Arial,'Liberation Sans',sans-serif",
    weight: 800,
    capitals: false,
    width: 1.05,
    spacing: -0.02,
  },
  {
    family: "'Avenir Next','Segoe UI','DejaVu Sans',sans-serif",
    weight: 300,
    capitals: true,
    width: 1.04,
    spacing: 0.12,
  },
  {
    family: "Georgia,'Liberation Serif',serif",
    weight: 700,
    style: 'italic',
    capitals: false,
    width: 0.93,
    spacing: 0,
  },
];

export const plainFace = FACES[2] as Face;

export function escapeText(text: string): string {
  return text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('"', '&quot;');
}

/** Widths of letters in a plain sans-serif, as shares of the size; good to a few hundredths on a whole line. */
function widthOf(line: string, face: Face): number {
  let width = 0;
  for (const letter of line) {
    if (/[ijlI.,'’!|]/.test(letter)) width += 0.27;
    else if (/[ftr\- ]/.test(letter)) width += 0.31;
    else if (/[mwMW]/.test(letter)) width += 0.86;
    else if (/[A-ZÀ-ÞА-Я]/.test(letter)) width += 0.7;
    else width += 0.56;
  }
  return width * face.width + line.length * face.spacing;
}

/** Breaks a title into lines of similar length. */
function balance(text: string, lines: number): string[] {
  const words = text.split(' ');
  const target = text.length / lines;
  const result: string[] = [];
  for (const word of words) {
    const last = result.at(-1);
    const joined = `${last} ${word}`;
    if (last === undefined || (result.length < lines && joined.length - target > target - last.length))
      result.push(word);
    else result[result.length - 1] = joined;
  }
  return result;
}

interface Place {
  /** The edge at which the lines begin, or their middle. */
  x: number;
  /** The lowest line stands on it. */
  bottom: number;
  width: number;
  /** What all lines together may take. */
  height: number;
  /** The largest size. */
  size: number;
  anchor: 'start' | 'middle';
  fill: string;
  lines?: number;
}

/** A title that never runs out of its place, whichever of the fonts a machine has. */
export function lettering(title: string, place: Place, random: Seeded, face: Face = random.pick(FACES)): string {
  const text = face.capitals ? title.toUpperCase() : title;
  const fits = (lines: string[]) =>
    Math.min(place.height / lines.length, place.width / Math.max(...lines.map((line) => widthOf(line, face))));
  // Of one to four lines, the fewest that let the letters be nearly as large as they may.
  const options = [1, 2, 3, 4].slice(0, place.lines).map((count) => balance(text, count));
  const best = Math.min(place.size, Math.max(...options.map(fits)));
  const lines = options.find((option) => fits(option) >= best * 0.86) ?? [text];
  const size = Math.min(place.size, fits(lines));
  const lengths = lines.map((line) => widthOf(line, face) * size);
  // A title that comes near its edge is told its exact length: a wider font is then squeezed instead of cut, and in all
  // lines alike.
  const isLong = Math.max(...lengths) > place.width * 0.75;
  const rows = lines.map((line, row) => {
    const y = place.bottom - (lines.length - 1 - row) * size * 1.04;
    const fixed = isLong ? ` textLength="${lengths[row]?.toFixed(1)}" lengthAdjust="spacingAndGlyphs"` : '';
    return `<text x="${place.x.toFixed(1)}" y="${y.toFixed(1)}"${fixed}>${escapeText(line)}</text>`;
  });
  const style = face.style ? ` font-style="${face.style}"` : '';
  return `<g font-family="${face.family}" font-weight="${face.weight}"${style} font-size="${size.toFixed(1)}" letter-spacing="${(face.spacing * size).toFixed(2)}" text-anchor="${place.anchor}" fill="${place.fill}">${rows.join('')}</g>`;
}
