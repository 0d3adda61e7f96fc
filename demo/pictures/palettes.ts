/** Sky above, sky below, far, middle, near, and a light that stands out. */
export interface Palette {
  high: string;
  low: string;
  far: string;
  middle: string;
  near: string;
  light: string;
}

function palette(text: string): Palette {
  const [high = '', low = '', far = '', middle = '', near = '', light = ''] = text.split(' ').map((hex) => `#${hex}`);
  return { high, low, far, middle, near, light };
}

const DUSK = palette('2b1b4d e8735a 7d3a66 4a2354 1c0f2e ffd9a0');
const EMBER = palette('3a0f1f d9442f 8c2433 54141f 1d070d ffc36b');
const GLACIER = palette('0d2b45 6fb3c9 3b7a99 1f4f6e 0a1c2e f2fbff');
const MEADOW = palette('1f6f78 f3d48a 5f9e7a 2f6b57 12352f fff4cf');
const INK = palette('0b0f1f 33456e 26345a 161f3b 05070f f5c451');
const ROSE = palette('5b2a57 f6a7a1 c46a8a 8a3f6d 351733 fff0df');
const SAND = palette('c2673d f7d08a d98d4f a3552f 4a1f14 fff3d6');
const MOSS = palette('0f2a24 8fae6b 3f6b4a 234436 0a1915 f0efb4');
const CANDY = palette('ff7b54 ffd56b 2ec4b6 e84a7f 3d2c8d fffbe8');
const SKY = palette('2d7dd2 bfe9ff 66b2d6 f0803c 1b3a5c ffffff');
const LEMON = palette('f2b134 fff1b8 ed553b 20639b 173f5f fffdf2');
const MINT = palette('118a7e c9f2d0 ff9f80 d1495b 0b3c49 fffbe6');
const BERRY = palette('6a2c91 ffb3d1 f25c9a 3f88c5 2a1245 fff3f8');
const ULTRA = palette('12002b 7a2bd6 4b1a94 2a0f5c 0c0420 5ff2e0');
const STEEL = palette('1a2026 8b9aa6 57656f 343f47 0f1317 e9503d');

export const PALETTES: Record<string, Palette[]> = {
  Drama: [DUSK, GLACIER, ROSE, MEADOW],
  Comedy: [CANDY, SKY, LEMON, MINT, BERRY],
  Thriller: [STEEL, INK, EMBER],
  'Science Fiction': [ULTRA, INK, GLACIER],
  Mystery: [INK, MOSS, DUSK],
  Adventure: [SAND, MEADOW, GLACIER, MINT],
  Family: [SKY, CANDY, MEADOW, LEMON, MINT],
  Documentary: [GLACIER, MOSS, SAND, STEEL],
  Romance: [ROSE, DUSK, SAND, BERRY],
  Horror: [EMBER, MOSS, INK],
  Crime: [STEEL, INK, EMBER],
  Animation: [CANDY, SKY, ULTRA, BERRY, MINT],
};
