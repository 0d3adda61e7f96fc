import qrcode from 'qrcode-generator';

/** Modules of empty ground that readers need around the code. */
const MARGIN = 2;
/** The smallest version that holds the text. */
const FITTING = 0;

export interface Modules {
  path: string;
  /** In modules, as the path is. */
  width: number;
}

// The package writes one byte a character otherwise, which spoils every text beyond Latin-1.
qrcode.stringToBytes = (text) => [...new TextEncoder().encode(text)];

/** Throws for a text that is too long for any code. */
export function modulesOf(text: string): Modules {
  const code = qrcode(FITTING, 'M');
  code.addData(text);
  code.make();
  const count = code.getModuleCount();
  let path = '';
  for (let row = 0; row < count; row++) {
    for (let column = 0; column < count; column++) {
      if (code.isDark(row, column)) path += `M${column + MARGIN} ${row + MARGIN}h1v1h-1z`;
    }
  }
  return { path, width: count + 2 * MARGIN };
}
