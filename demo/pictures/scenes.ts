import type { Seeded } from '../catalogue/seeded.ts';
import type { Palette } from './palettes.ts';

/** Draws into a box of any shape; `unit` is a hundredth of its shorter side. */
export interface Canvas {
  width: number;
  height: number;
  unit: number;
  /** Where something that the picture is of stands, from a share of the width. */
  at: (share: number) => number;
  colours: Palette;
  random: Seeded;
}

export type Scene = (canvas: Canvas) => string;

const n = (value: number) => String(Math.round(value * 10) / 10);
const circle = (x: number, y: number, r: number, fill: string, more = '') =>
  `<circle cx="${n(x)}" cy="${n(y)}" r="${n(r)}" fill="${fill}"${more}/>`;
const box = (x: number, y: number, w: number, h: number, fill: string, more = '') =>
  `<rect x="${n(x)}" y="${n(y)}" width="${n(w)}" height="${n(h)}" fill="${fill}"${more}/>`;
const shape = (points: number[][], fill: string, more = '') =>
  `<path d="M${points.map(([x = 0, y = 0]) => `${n(x)} ${n(y)}`).join('L')}Z" fill="${fill}"${more}/>`;

function sky({ width, height }: Canvas): string {
  return `<rect width="${n(width)}" height="${n(height)}" fill="url(#sky)"/>`;
}

function stars({ width, height, unit, colours, random }: Canvas, count: number): string {
  return Array.from({ length: count }, () =>
    circle(
      random.between(0, width),
      random.between(0, height * 0.7),
      unit * random.between(0.15, 0.5),
      colours.light,
      ' opacity=".8"',
    ),
  ).join('');
}

/** A soft ridge from edge to edge, filled down to the bottom. */
function ridge({ width, height, unit, random }: Canvas, y: number, swing: number, fill: string): string {
  const waves = [1.1, 2.3, 4.1].map((times, place) => [times, swing / (place + 1), random.between(0, 6.3)]);
  const points = Array.from({ length: 33 }, (_, step) => {
    const x = (width * step) / 32;
    const lift = waves.reduce(
      (sum, [times = 0, size = 0, shift = 0]) => sum + size * Math.sin((x / unit / 32) * times + shift),
      0,
    );
    return [x, y - lift * unit];
  });
  return shape([[0, height], ...points, [width, height]], fill);
}

function peaks({ width, height, unit, random }: Canvas, y: number, rise: number, fill: string): string {
  const points: number[][] = [[0, height]];
  const step = unit * random.between(16, 26);
  for (let x = -step; x <= width + step; x += step) {
    points.push([x, y - (points.length % 2 ? 0.15 : random.between(0.5, 1)) * rise * unit]);
  }
  return shape([...points, [width, height]], fill);
}

function skyline(
  { width, height, unit, colours, random }: Canvas,
  ground: number,
  rise: number,
  fill: string,
  lit: number,
): string {
  let drawn = '';
  for (let x = -unit * random.between(0, 6); x < width; ) {
    const w = unit * random.between(7, 15);
    const top = ground - unit * rise * random.between(0.35, 1);
    drawn += box(x, top, w + 0.5, height - top, fill);
    for (let row = top + unit * 3; lit && row < ground; row += unit * 4) {
      for (let column = x + unit * 1.6; column < x + w - unit * 2; column += unit * 3) {
        if (random.next() < lit) drawn += box(column, row, unit * 1.2, unit * 1.8, colours.light, ' opacity=".85"');
      }
    }
    x += w;
  }
  return drawn;
}

function figure({ unit, colours }: Canvas, x: number, feet: number, size: number): string {
  const u = unit * size;
  const body = [
    [x - u * 2.2, feet],
    [x - u * 2.9, feet - u * 9],
    [x - u * 1.2, feet - u * 10.6],
    [x + u * 1.2, feet - u * 10.6],
    [x + u * 2.9, feet - u * 9],
    [x + u * 2.2, feet],
    [x + u * 0.3, feet],
    [x, feet - u * 4.6],
    [x - u * 0.3, feet],
  ];
  return shape(body, colours.near) + circle(x, feet - u * 12.3, u * 1.5, colours.near);
}

function tree({ unit, random }: Canvas, x: number, foot: number, size: number, fill: string): string {
  const u = unit * size;
  let drawn = box(x - u * 0.5, foot - u * 4, u, u * 4, fill);
  for (let tier = 0; tier < 4; tier++) {
    const half = u * (4.6 - tier) * random.between(0.9, 1.1);
    const y = foot - u * (3 + tier * 3.6);
    drawn += shape(
      [
        [x - half, y],
        [x, y - u * 6],
        [x + half, y],
      ],
      fill,
    );
  }
  return drawn;
}

const hills: Scene = (canvas) => {
  const { height, unit, at, colours, random } = canvas;
  const sun = circle(at(random.between(0.25, 0.75)), height * 0.4, unit * random.between(9, 18), colours.light);
  return (
    sky(canvas) +
    sun +
    ridge(canvas, height * 0.55, 7, colours.far) +
    ridge(canvas, height * 0.68, 7, colours.middle) +
    ridge(canvas, height * 0.82, 5, colours.near)
  );
};

const summits: Scene = (canvas) => {
  const { height, unit, at, colours, random } = canvas;
  return (
    sky(canvas) +
    circle(at(random.between(0.2, 0.8)), height * 0.3, unit * 11, colours.light, ' opacity=".9"') +
    peaks(canvas, height * 0.66, 34, colours.far) +
    peaks(canvas, height * 0.78, 26, colours.middle) +
    ridge(canvas, height * 0.86, 4, colours.near) +
    figure(canvas, at(random.between(0.35, 0.65)), height * 0.86, 0.9)
  );
};

const sea: Scene = (canvas) => {
  const { width, height, unit, at, colours, random } = canvas;
  const [x, line] = [at(random.between(0.3, 0.7)), height * (height > width ? 0.46 : 0.6)];
  const glints = Array.from({ length: 9 }, (_, place) => {
    const half = unit * (15 - place * 1.1) * random.between(0.6, 1);
    return box(x - half, line + unit * (2 + place * 3.4), half * 2, unit * 0.9, colours.light, ' opacity=".55"');
  });
  const boat = x + unit * random.between(-26, 26);
  return (
    sky(canvas) +
    circle(x, line - unit * 4, unit * 15, colours.light) +
    box(0, line, width, height - line, colours.middle) +
    glints.join('') +
    shape(
      [
        [boat - unit * 6, line + unit * 3],
        [boat + unit * 6, line + unit * 3],
        [boat + unit * 4, line + unit * 6],
        [boat - unit * 4, line + unit * 6],
      ],
      colours.near,
    ) +
    shape(
      [
        [boat, line + unit * 2.4],
        [boat, line - unit * 9],
        [boat + unit * 5.4, line + unit * 2.4],
      ],
      colours.near,
    )
  );
};

const city: Scene = (canvas) => {
  const { height, unit, at, colours, random } = canvas;
  return (
    sky(canvas) +
    circle(at(random.between(0.2, 0.8)), height * 0.28, unit * 12, colours.light, ' opacity=".9"') +
    skyline(canvas, height * 0.72, 46, colours.far, 0) +
    skyline(canvas, height * 0.84, 38, colours.middle, 0.28) +
    skyline(canvas, height * 0.98, 24, colours.near, 0.1)
  );
};

const corridor: Scene = (canvas) => {
  const { width, height, unit, at, colours } = canvas;
  const [x, y] = [at(0.5), height * (height > width ? 0.36 : 0.46)];
  let drawn = box(0, 0, width, height, colours.near);
  const shades = [colours.near, colours.middle, colours.far, colours.middle, colours.far];
  for (let depth = 0; depth < 5; depth++) {
    const share = 0.78 ** depth * (1 - depth * 0.09);
    drawn += box(
      x - (width * share) / 2,
      y - height * 0.46 * share,
      width * share,
      height * 0.92 * share,
      shades[depth] as string,
    );
  }
  const [half, top, foot] = [unit * 11, y - unit * 20, y + unit * 19];
  return (
    drawn +
    box(x - half, top, half * 2, foot - top, colours.light) +
    shape(
      [
        [x - half, foot],
        [x + half, foot],
        [x + unit * 30, height],
        [x - unit * 30, height],
      ],
      colours.light,
      ' opacity=".3"',
    ) +
    figure(canvas, x, foot + unit * 5, 1.5)
  );
};

const planet: Scene = (canvas) => {
  const { height, unit, at, colours, random } = canvas;
  const [x, y, r] = [at(random.between(0.35, 0.65)), height * 0.38, unit * random.between(20, 29)];
  const tilt = random.whole(-28, 28);
  const ring = (part: string) =>
    `<path d="M${n(x - r * 1.75)} ${n(y)}A${n(r * 1.75)} ${n(r * 0.42)} 0 0 ${part} ${n(x + r * 1.75)} ${n(y)}" fill="none" stroke="${colours.light}" stroke-width="${n(unit * 1.3)}" transform="rotate(${tilt} ${n(x)} ${n(y)})"/>`;
  return (
    sky(canvas) +
    stars(canvas, 46) +
    ring('1') +
    circle(x, y, r, colours.low) +
    `<path d="M${n(x)} ${n(y - r)}A${n(r)} ${n(r)} 0 0 1 ${n(x)} ${n(y + r)}A${n(r * 1.5)} ${n(r * 1.5)} 0 0 0 ${n(x)} ${n(y - r)}Z" fill="${colours.near}" opacity=".45" transform="rotate(25 ${n(x)} ${n(y)})"/>` +
    ring('0') +
    circle(x + r * 1.5, y - r * 0.9, unit * 3.4, colours.light) +
    ridge(canvas, height * 0.84, 5, colours.near) +
    figure(canvas, at(random.between(0.2, 0.8)), height * 0.85, 0.8)
  );
};

const forest: Scene = (canvas) => {
  const { width, height, unit, at, colours, random } = canvas;
  const row = (foot: number, size: number, gap: number, fill: string) => {
    let drawn = box(0, foot - unit, width, height - foot + unit, fill);
    for (let x = random.between(0, gap) * unit; x < width + gap * unit; x += unit * gap * random.between(0.7, 1.3)) {
      drawn += tree(canvas, x, foot, size * random.between(0.8, 1.25), fill);
    }
    return drawn;
  };
  return (
    sky(canvas) +
    circle(at(random.between(0.35, 0.65)), height * 0.36, unit * 16, colours.light) +
    row(height * 0.68, 1.5, 8, colours.far) +
    row(height * 0.8, 2.2, 13, colours.middle) +
    row(height * 0.97, 3.1, 24, colours.near)
  );
};

const house: Scene = (canvas) => {
  const { height, unit, at, colours, random } = canvas;
  const [x, foot] = [at(random.between(0.42, 0.62)), height * 0.7];
  const wall = (left: number, top: number, w: number) =>
    box(x + unit * left, foot - unit * top, unit * w, unit * (top + 6), colours.near) +
    shape(
      [
        [x + unit * (left - 1.5), foot - unit * top],
        [x + unit * (left + w / 2), foot - unit * (top + w * 0.8)],
        [x + unit * (left + w + 1.5), foot - unit * top],
      ],
      colours.near,
    );
  return (
    sky(canvas) +
    circle(x + unit * random.between(-12, 12), height * 0.36, unit * 22, colours.light, ' opacity=".92"') +
    wall(-9, 15, 12) +
    wall(2, 21, 8) +
    box(x - unit * 5, foot - unit * 10, unit * 3.4, unit * 4.6, colours.light) +
    ridge(canvas, foot + unit * 2, 4, colours.near) +
    tree(canvas, x - unit * 24, foot + unit * 4, 1.5, colours.near) +
    tree(canvas, x + unit * 25, foot + unit * 4, 1.9, colours.near)
  );
};

const dunes: Scene = (canvas) => {
  const { width, height, unit, at, colours, random } = canvas;
  const dune = (y: number, top: number, lit: string, dark: string) => {
    const x = width * top;
    return (
      `<path d="M0 ${n(y + unit * 9)}Q${n(x * 0.6)} ${n(y + unit * 6)} ${n(x)} ${n(y - unit * 5)}Q${n(x + width * 0.25)} ${n(y + unit * 9)} ${n(width)} ${n(y + unit * 3)}V${n(height)}H0Z" fill="${lit}"/>` +
      `<path d="M${n(x)} ${n(y - unit * 5)}Q${n(x - unit * 8)} ${n(y + unit * 16)} ${n(x + unit * 14)} ${n(height)}H${n(width)}V${n(y + unit * 3)}Q${n(x + width * 0.25)} ${n(y + unit * 9)} ${n(x)} ${n(y - unit * 5)}Z" fill="${dark}"/>`
    );
  };
  return (
    sky(canvas) +
    circle(at(random.between(0.2, 0.8)), height * 0.3, unit * 13, colours.light) +
    dune(height * 0.56, random.between(0.5, 0.8), colours.far, colours.middle) +
    dune(height * 0.74, random.between(0.2, 0.45), colours.middle, colours.near)
  );
};

const balloons: Scene = (canvas) => {
  const { width, height, unit, at, colours, random } = canvas;
  const [cloth = '', second = ''] = random.some([colours.middle, colours.far, colours.near, colours.high], 2);
  const balloon = (x: number, y: number, r: number, one: string, two: string) =>
    `<path d="M${n(x - r * 0.45)} ${n(y + r * 1.2)}L${n(x - r * 0.2)} ${n(y + r * 1.75)}M${n(x + r * 0.45)} ${n(y + r * 1.2)}L${n(x + r * 0.2)} ${n(y + r * 1.75)}" stroke="${colours.near}" stroke-width="${n(unit * 0.4)}"/>` +
    `<path d="M${n(x - r)} ${n(y)}A${n(r)} ${n(r)} 0 0 1 ${n(x + r)} ${n(y)}Q${n(x + r * 0.9)} ${n(y + r * 0.8)} ${n(x + r * 0.3)} ${n(y + r * 1.3)}H${n(x - r * 0.3)}Q${n(x - r * 0.9)} ${n(y + r * 0.8)} ${n(x - r)} ${n(y)}Z" fill="${one}"/>` +
    `<path d="M${n(x)} ${n(y - r)}Q${n(x + r * 0.7)} ${n(y - r * 0.6)} ${n(x + r * 0.5)} ${n(y)}Q${n(x + r * 0.4)} ${n(y + r * 0.8)} ${n(x + r * 0.12)} ${n(y + r * 1.3)}H${n(x - r * 0.12)}Q${n(x - r * 0.4)} ${n(y + r * 0.8)} ${n(x - r * 0.5)} ${n(y)}Q${n(x - r * 0.7)} ${n(y - r * 0.6)} ${n(x)} ${n(y - r)}Z" fill="${two}"/>` +
    box(x - r * 0.24, y + r * 1.7, r * 0.48, r * 0.34, colours.near, ` rx="${n(unit)}"`);
  const clouds = Array.from({ length: 4 }, () => {
    const [x, y, r] = [random.between(0, width), height * random.between(0.1, 0.6), unit * random.between(4, 8)];
    return (
      circle(x, y, r, colours.light, ' opacity=".5"') +
      circle(x + r, y + r * 0.3, r * 0.8, colours.light, ' opacity=".5"')
    );
  });
  return (
    sky(canvas) +
    clouds.join('') +
    balloon(at(random.between(0.35, 0.65)), height * 0.32, unit * random.between(15, 23), cloth, colours.light) +
    balloon(at(random.pick([0.14, 0.86])), height * random.between(0.2, 0.55), unit * 8, second, colours.light) +
    ridge(canvas, height * 0.84, 5, colours.near)
  );
};

const blocks: Scene = (canvas) => {
  const { width, height, unit, colours, random } = canvas;
  const fills = [colours.high, colours.far, colours.middle, colours.near, colours.light, colours.low];
  const size = unit * 25;
  let drawn = box(0, 0, width, height, colours.low);
  for (let y = 0; y < height; y += size) {
    for (let x = 0; x < width; x += size) {
      const [ground, front] = random.some(fills, 2) as [string, string];
      drawn += box(x, y, size + 0.5, size + 0.5, ground);
      const kind = random.whole(0, 4);
      if (kind === 0) drawn += circle(x + size / 2, y + size / 2, size * 0.36, front);
      if (kind === 1)
        drawn += `<path d="M${n(x)} ${n(y)}A${n(size)} ${n(size)} 0 0 1 ${n(x + size)} ${n(y + size)}H${n(x)}Z" fill="${front}"/>`;
      if (kind === 2)
        drawn += shape(
          [
            [x, y + size],
            [x + size, y],
            [x + size, y + size],
          ],
          front,
        );
      if (kind === 3)
        drawn += `<path d="M${n(x)} ${n(y + size / 2)}A${n(size / 2)} ${n(size / 2)} 0 0 1 ${n(x + size)} ${n(y + size / 2)}Z" fill="${front}"/>`;
    }
  }
  return drawn;
};

const contours: Scene = (canvas) => {
  const { width, height, unit, at, colours, random } = canvas;
  const [x, y] = [at(random.between(0.3, 0.7)), height * random.between(0.3, 0.5)];
  const rings = Array.from({ length: 13 }, (_, place) => {
    const r = unit * (78 - place * 5.8);
    const fill = [colours.near, colours.middle, colours.far, colours.low][
      Math.min(3, Math.floor(place / 3.4))
    ] as string;
    return `<ellipse cx="${n(x + random.between(-2, 2) * unit)}" cy="${n(y + place * unit * 0.5)}" rx="${n(r * 1.1)}" ry="${n(r * 0.86)}" transform="rotate(${random.whole(-14, 14)} ${n(x)} ${n(y)})" fill="${fill}" stroke="${colours.light}" stroke-opacity=".35" stroke-width="${n(unit * 0.35)}"/>`;
  });
  return box(0, 0, width, height, colours.near) + rings.join('') + circle(x, y + unit * 6, unit * 3, colours.light);
};

const twoMoons: Scene = (canvas) => {
  const { height, unit, at, colours, random } = canvas;
  const [x, y, r] = [at(0.5), height * 0.38, unit * 21];
  const shift = r * random.between(0.45, 0.7);
  return (
    sky(canvas) +
    circle(x - shift, y, r, colours.light, ' opacity=".92"') +
    circle(x + shift, y + unit * 3, r, colours.middle, ' opacity=".72"') +
    ridge(canvas, height * 0.78, 5, colours.far) +
    ridge(canvas, height * 0.86, 4, colours.near) +
    figure(canvas, x - unit * 5, height * 0.87, 1) +
    figure(canvas, x + unit * 5, height * 0.87, 0.92)
  );
};

const keyhole: Scene = (canvas) => {
  const { width, height, unit, at, colours, random } = canvas;
  const [x, y] = [at(0.5), height * (height > width ? 0.25 : 0.34)];
  const rays = Array.from({ length: 18 }, (_, place) => {
    const angle = (place / 18) * Math.PI * 2 + random.between(0, 0.1);
    const far = width + height;
    const edge = (turn: number) => [x + Math.cos(angle + turn) * far, y + Math.sin(angle + turn) * far];
    return shape([[x, y], edge(-0.07), edge(0.07)], colours.middle, ' opacity=".6"');
  });
  return (
    box(0, 0, width, height, colours.near) +
    rays.join('') +
    circle(x, y, unit * 17, colours.light) +
    shape(
      [
        [x - unit * 7, y + unit * 8],
        [x + unit * 7, y + unit * 8],
        [x + unit * 16, y + unit * 48],
        [x - unit * 16, y + unit * 48],
      ],
      colours.light,
    ) +
    figure(canvas, x, y + unit * 47, 2)
  );
};

/** A large, friendly head that looks over the lower edge. */
const creature: Scene = (canvas) => {
  const { width, height, unit, at, colours, random } = canvas;
  const [x, y, r] = [at(0.5), height * (height > width ? 0.4 : 0.52), unit * 27];
  const [fur, face] = random.some([colours.middle, colours.far, colours.near], 2) as [string, string];
  const ears = random.pick([
    [-1, 1].map((side) =>
      shape(
        [
          [x + side * r * 0.92, y - r * 0.3],
          [x + side * r * 0.85, y - r * 1.35],
          [x + side * r * 0.2, y - r * 0.88],
        ],
        fur,
      ),
    ),
    [-1, 1].map(
      (side) =>
        circle(x + side * r * 0.74, y - r * 0.8, r * 0.36, fur) +
        circle(x + side * r * 0.74, y - r * 0.8, r * 0.2, face),
    ),
    [-1, 1].map(
      (side) =>
        `<ellipse cx="${n(x + side * r * 0.4)}" cy="${n(y - r * 1.25)}" rx="${n(r * 0.2)}" ry="${n(r * 0.62)}" fill="${fur}"/>`,
    ),
  ]);
  const eyes = [-1, 1].map(
    (side) =>
      circle(x + side * r * 0.36, y - r * 0.12, r * 0.15, '#fff') +
      circle(x + side * r * 0.33, y - r * 0.1, r * 0.08, '#141414'),
  );
  return (
    sky(canvas) +
    circle(x, y - r * 0.5, r * 1.75, colours.light, ' opacity=".35"') +
    ears.join('') +
    `<ellipse cx="${n(x)}" cy="${n(y + r)}" rx="${n(r * 1.25)}" ry="${n(r * 1.9)}" fill="${fur}"/>` +
    circle(x, y, r, fur) +
    `<ellipse cx="${n(x)}" cy="${n(y + r * 0.38)}" rx="${n(r * 0.5)}" ry="${n(r * 0.36)}" fill="${colours.light}"/>` +
    eyes.join('') +
    `<ellipse cx="${n(x)}" cy="${n(y + r * 0.2)}" rx="${n(r * 0.13)}" ry="${n(r * 0.09)}" fill="#141414"/>`
  );
};

const umbrella: Scene = (canvas) => {
  const { width, height, unit, at, colours, random } = canvas;
  const [x, y, r] = [at(random.between(0.42, 0.58)), height * 0.4, unit * 33];
  const [cloth, rib] = random.some([colours.middle, colours.far, colours.high], 2) as [string, string];
  const rain = Array.from({ length: 60 }, () => {
    const [left, top] = [random.between(0, width), random.between(0, height)];
    return `M${n(left)} ${n(top)}l${n(-unit * 1.4)} ${n(unit * 5)}`;
  });
  const arc = (half: number) =>
    `M${n(x - half)} ${n(y)}Q${n(x - half)} ${n(y - r * 0.86)} ${n(x)} ${n(y - r * 0.86)}Q${n(x + half)} ${n(y - r * 0.86)} ${n(x + half)} ${n(y)}Z`;
  return (
    sky(canvas) +
    `<path d="${rain.join('')}" stroke="${colours.light}" stroke-opacity=".6" stroke-width="${n(unit * 0.6)}"/>` +
    `<path d="M${n(x)} ${n(y - r * 0.98)}V${n(y + r * 0.92)}q0 ${n(unit * 5)} ${n(unit * 5)} ${n(unit * 5)}t${n(unit * 5)} ${n(-unit * 5)}" fill="none" stroke="${colours.near}" stroke-width="${n(unit * 1.6)}"/>` +
    `<path d="${arc(r)}" fill="${cloth}"/><path d="${arc(r * 0.62)}" fill="${rib}"/><path d="${arc(r * 0.24)}" fill="${cloth}"/>` +
    ridge(canvas, height * 0.86, 3, colours.near)
  );
};

const whale: Scene = (canvas) => {
  const { height, unit, at, colours, random } = canvas;
  const [x, line, u] = [at(random.between(0.4, 0.56)), height * 0.58, unit * random.between(0.9, 1.15)];
  const spout = [-1, 1].map(
    (side) => `M${n(x - u * 12)} ${n(line - u * 17)}q0 ${n(-u * 14)} ${n(side * u * 8)} ${n(-u * 9)}`,
  );
  return (
    sky(canvas) +
    circle(at(random.between(0.15, 0.85)), height * 0.22, unit * 9, colours.light) +
    `<path d="${spout.join('')}" fill="none" stroke="${colours.light}" stroke-width="${n(u * 2)}" stroke-linecap="round"/>` +
    `<path d="M${n(x - u * 32)} ${n(line + u * 6)}Q${n(x - u * 30)} ${n(line - u * 18)} ${n(x - u * 8)} ${n(line - u * 18)}Q${n(x + u * 16)} ${n(line - u * 18)} ${n(x + u * 27)} ${n(line - u * 6)}Q${n(x + u * 31)} ${n(line - u * 15)} ${n(x + u * 24)} ${n(line - u * 23)}Q${n(x + u * 33)} ${n(line - u * 24)} ${n(x + u * 35)} ${n(line - u * 17)}Q${n(x + u * 40)} ${n(line - u * 23)} ${n(x + u * 47)} ${n(line - u * 20)}Q${n(x + u * 40)} ${n(line - u * 4)} ${n(x + u * 30)} ${n(line + u * 10)}Z" fill="${colours.middle}"/>` +
    circle(x - u * 21, line - u * 6, u * 1.7, '#fff') +
    ridge(canvas, line + unit * 5, 2, colours.far) +
    ridge(canvas, line + unit * 17, 2.4, colours.near)
  );
};

export const SCENES: Record<string, Scene[]> = {
  Drama: [sea, hills, house, twoMoons],
  Comedy: [blocks, umbrella, city, creature, twoMoons],
  Thriller: [corridor, city, keyhole, forest],
  'Science Fiction': [planet, planet, dunes, contours],
  Mystery: [keyhole, forest, house, corridor],
  Adventure: [summits, dunes, sea, hills],
  Family: [balloons, creature, whale, forest, house],
  Documentary: [contours, summits, sea],
  Romance: [twoMoons, sea, hills],
  Horror: [house, forest, corridor],
  Crime: [city, corridor, keyhole],
  Animation: [creature, whale, planet, balloons, umbrella],
};

/** Where a film plays whose poster shows this; all others play in the hills. */
export const SETTINGS = new Map<Scene, 'sea' | 'city'>([
  [sea, 'sea'],
  [whale, 'sea'],
  [contours, 'sea'],
  [city, 'city'],
  [twoMoons, 'city'],
  [corridor, 'city'],
  [keyhole, 'city'],
  [umbrella, 'city'],
  [blocks, 'city'],
]);
