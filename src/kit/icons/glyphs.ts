/**
 * A drawing on a grid of 24 × 24 units, as path data by the way it is painted: `line` is stroked, `solid` is filled,
 * `full` is both. One path for each way keeps an icon cheap, and translucent colours even where marks touch.
 */
interface Glyph {
  line?: string;
  solid?: string;
  full?: string;
}

function box(x: number, y: number, width: number, height = width, corner = 0): string {
  if (corner === 0) return `M${x} ${y}h${width}v${height}h${-width}z`;
  const turn = (dx: number, dy: number) => `a${corner} ${corner} 0 0 1 ${dx} ${dy}`;
  const [across, down] = [width - 2 * corner, height - 2 * corner];
  return [
    `M${x + corner} ${y}h${across}${turn(corner, corner)}v${down}${turn(-corner, corner)}`,
    `h${-across}${turn(-corner, -corner)}v${-down}${turn(corner, -corner)}z`,
  ].join('');
}

function circle(x: number, y: number, radius: number): string {
  const half = (way: number) => `a${radius} ${radius} 0 0 1 ${way * 2 * radius} 0`;
  return `M${x - radius} ${y}${half(1)}${half(-1)}z`;
}

const STAR = 'M12 3L14.6 9.2L21 9.6L16.1 13.8L17.6 20.4L12 16.9L6.4 20.4L7.9 13.8L3 9.6L9.4 9.2Z';
const PERSON_HEAD = box(8.5, 4, 7);
const PERSON_SHOULDERS = 'M4.5 20.5L6.5 14.5H17.5L19.5 20.5';
const PERSON = { line: PERSON_HEAD + PERSON_SHOULDERS };
const THUMB_UP = `${box(3.5, 11, 3, 9)}M9.5 11.5L12.5 4L14.75 5V9.75H20.5L18.75 20H9.5Z`;
const EYE = `M2.5 12L7 6.5H17L21.5 12L17 17.5H7Z${circle(12, 12, 2.75)}`;
const BRACKETS = 'M4 9V4H9M15 4H20V9M20 15V20H15M9 20H4V15';
const FRAME_BEHIND = `${box(3.5, 8, 13, 12)}M7 4H20.5V16.5`;
const SPEAKER = 'M3.5 9.5H7.5L12 5.5V18.5L7.5 14.5H3.5Z';
const LOCK_BODY = box(5, 10.5, 14, 10);
const KEYHOLE = box(11, 14, 2, 3);

/** Square ends and sharp corners; dots are small squares. */
const SQUARE = {
  home: { line: 'M4 10.5L12 4L20 10.5V20H14.5V14H9.5V20H4Z' },
  search: { line: `${circle(10.5, 10.5, 6)}M15.2 15.2L19.5 19.5` },
  star: { full: STAR },
  'star-outline': { line: STAR },
  download: { line: 'M12 4V15M7 10.5L12 15.5L17 10.5M4.5 20H19.5' },
  upload: { line: 'M12 15.5V5M7 9L12 4L17 9M4.5 20H19.5' },
  person: PERSON,
  user: PERSON,
  profile: { full: PERSON_HEAD, line: PERSON_SHOULDERS },
  viewer: { full: `${box(8, 3.5, 8)}M4.5 20.5L6.5 14H17.5L19.5 20.5Z` },
  'chevron-down': { line: 'M5.5 9L12 15.5L18.5 9' },
  'chevron-right': { line: 'M9 5.5L15.5 12L9 18.5' },
  'chevron-left': { line: 'M15 5.5L8.5 12L15 18.5' },
  close: { line: 'M5.5 5.5L18.5 18.5M18.5 5.5L5.5 18.5' },
  bell: { line: 'M12 3.5V5M6.5 17V10L9.5 5.5H14.5L17.5 10V17M4.5 17H19.5', solid: box(10.5, 19.25, 3, 2) },
  sliders: { line: 'M6 4V20M12 4V20M18 4V20', solid: box(4, 12, 4) + box(10, 6, 4) + box(16, 14, 4) },
  sort: { line: 'M8 19V5.5M4.5 8.5L8 5L11.5 8.5M16 5V18.5M12.5 15.5L16 19L19.5 15.5' },
  trash: { line: 'M4.5 7H19.5M9 7V4H15V7M6.5 7L7.5 20.5H16.5L17.5 7M10.25 11V16.5M13.75 11V16.5' },
  qr: {
    line: box(4, 4, 6) + box(14, 4, 6) + box(4, 14, 6),
    solid: [
      box(13.25, 13.25, 2.5),
      box(18.25, 13.25, 2.5),
      box(15.75, 15.75, 2.5),
      box(13.25, 18.25, 2.5),
      box(18.25, 18.25, 2.5),
    ].join(''),
  },
  play: { full: 'M7 4.5L19.5 12L7 19.5Z' },
  pause: { solid: box(6, 5, 4, 14) + box(14, 5, 4, 14) },
  'skip-next': { full: 'M5 6L14 12L5 18Z', solid: box(17.5, 5.5, 2.5, 13) },
  'skip-previous': { full: 'M19 6L10 12L19 18Z', solid: box(4, 5.5, 2.5, 13) },
  'fast-forward': { full: 'M4 7L10 12L4 17ZM13 7L19 12L13 17Z' },
  plus: { line: 'M12 4.5V19.5M4.5 12H19.5' },
  minus: { line: 'M4.5 12H19.5' },
  gear: { line: `M12 3L19.8 7.5V16.5L12 21L4.2 16.5V7.5Z${circle(12, 12, 3)}` },
  check: { line: 'M4.5 12.5L9.5 17.5L19.5 6.5' },
  wifi: {
    line: 'M8.8 15.3A4.5 4.5 0 0 1 15.2 15.3M5.8 12.3A8.75 8.75 0 0 1 18.2 12.3M2.8 9.3A13 13 0 0 1 21.2 9.3',
    solid: box(11, 17.5, 2),
  },
  list: { line: 'M9.5 6.5H20M9.5 12H20M9.5 17.5H20', solid: box(4, 5.5, 2) + box(4, 11, 2) + box(4, 16.5, 2) },
  calendar: { line: `${box(4, 5.5, 16, 15)}M4 10H20M8 3.5V6.5M16 3.5V6.5`, solid: box(13.5, 13.75, 3) },
  devices: { line: `${box(3, 5, 11, 9.5)}M8.5 14.5V19M5.5 19H11.5${box(17, 9, 4, 10)}` },
  gift: { line: `${box(3.5, 8, 17, 4)}M5 12V20.5H19V12M12 8V20.5M12 8L7.5 4V8M12 8L16.5 4V8` },
  display: { line: `${box(3.5, 4.5, 17, 11.5)}M12 16V20M8 20H16` },
  airplay: { line: 'M6 17H3.5V5H20.5V17H18', solid: 'M12 13L18 20.5H6Z' },
  pip: { line: box(3.5, 5, 17, 14), solid: box(11.5, 11.5, 6, 4.5) },
  sparkles: {
    solid: [
      'M10 6.5L12 12L17.5 14L12 16L10 21.5L8 16L2.5 14L8 12Z',
      'M18 2.5L19 5.5L21.5 6.5L19 7.5L18 10.5L17 7.5L14.5 6.5L17 5.5Z',
    ].join(''),
  },
  speed: { line: 'M4 17.4A8.5 8.5 0 1 1 20 17.4M12 14.5L15.25 10.5', solid: box(10.75, 13.25, 2.5) },
  refresh: { line: 'M19 13A7 7 0 1 1 16.95 8.05M17.5 3.75V8.5H12.75' },
  logout: { line: 'M10 4H4.5V20H10M9.5 12H19M15.5 8L19.5 12L15.5 16' },
  pencil: { line: 'M4 20L5 15.5L16 4.5L19.5 8L8.5 19ZM13.25 7.25L16.75 10.75' },
  film: {
    line: `${box(3.5, 4.5, 17, 15)}M7.5 4.5V19.5M16.5 4.5V19.5M3.5 9.5H7.5M3.5 14.5H7.5M16.5 9.5H20.5M16.5 14.5H20.5`,
  },
  clips: { line: FRAME_BEHIND, solid: 'M7.75 10.75L13.25 14L7.75 17.25Z' },
  albums: { line: FRAME_BEHIND },
  basketball: {
    line: `${circle(12, 12, 8.5)}M12 3.5V20.5M3.5 12H20.5M6 6A8.5 8.5 0 0 1 6 18M18 6A8.5 8.5 0 0 0 18 18`,
  },
  broadcast: {
    line: [
      'M8.82 8.82A4.5 4.5 0 0 0 8.82 15.18M15.18 8.82A4.5 4.5 0 0 1 15.18 15.18',
      'M5.99 5.99A8.5 8.5 0 0 0 5.99 18.01M18.01 5.99A8.5 8.5 0 0 1 18.01 18.01',
    ].join(''),
    solid: box(10.5, 10.5, 3),
  },
  clock: { line: `${circle(12, 12, 8.5)}M12 7V12H15.5` },
  record: { line: box(4, 4, 16), solid: circle(12, 12, 4.5) },
  'thumbs-up': { line: THUMB_UP },
  'thumbs-up-fill': { full: THUMB_UP },
  'thumbs-down': { line: `${box(3.5, 4, 3, 9)}M9.5 12.5L12.5 20L14.75 19V14.25H20.5L18.75 4H9.5Z` },
  eye: { line: EYE },
  'eye-off': { line: `${EYE}M4 20L20 4` },
  globe: { line: `${circle(12, 12, 8.5)}M3.5 12H20.5M12 3.5A3.9 8.5 0 0 0 12 20.5A3.9 8.5 0 0 0 12 3.5` },
  camera: { line: `M3.5 7.5H7.5L9 5H15L16.5 7.5H20.5V19H3.5Z${circle(12, 13, 3.25)}` },
  cctv: { line: 'M5.5 4L18.5 8.5L17 13L4 8.5ZM20.5 11L20 12.5M10.5 11L8.5 17H4M4 14V20' },
  grid: { line: box(4, 4, 6) + box(14, 4, 6) + box(4, 14, 6) + box(14, 14, 6) },
  tv: { line: `${box(3.5, 8, 17, 12)}M8 4L12 8L16 4` },
  'more-horizontal': { solid: box(4.5, 10.75, 2.5) + box(10.75, 10.75, 2.5) + box(17, 10.75, 2.5) },
  'more-vertical': { solid: box(10.75, 4.5, 2.5) + box(10.75, 10.75, 2.5) + box(10.75, 17, 2.5) },
  shield: { line: 'M12 3.5L19 6V13L12 20.5L5 13V6Z' },
  info: { line: `${box(4, 4, 16)}M12 11.5V16.5`, solid: box(11, 7, 2) },
  alert: { line: 'M12 4L21 20H3ZM12 10V13.5', solid: box(11, 15.75, 2) },
  link: { line: 'M10 7.5H4V16.5H10M14 7.5H20V16.5H14M8.5 12H15.5' },
  moon: { line: 'M20 14A8.25 8.25 0 1 1 10 4A6.75 6.75 0 0 0 20 14Z' },
  volume: { line: `${SPEAKER}M15.5 9A4.5 4.5 0 0 1 15.5 15M18 5.5A9 9 0 0 1 18 18.5` },
  'volume-off': { line: `${SPEAKER}M15.5 9.5L20.5 14.5M20.5 9.5L15.5 14.5` },
  expand: { line: BRACKETS },
  lock: { line: `${LOCK_BODY}M8 10.5V4.5H16V10.5`, solid: KEYHOLE },
  'lock-open': { line: `${LOCK_BODY}M8 10.5V4.5H16V6.5`, solid: KEYHOLE },
  mail: { line: `${box(3.5, 5.5, 17, 13)}M4 6.5L12 13L20 6.5` },
  key: { line: `${box(3.5, 8.5, 7)}M10.5 12H20.5V16.5M16 12V15.5` },
  cast: { line: 'M4 7.5V5H20V19H15.5M4 14.75A4.25 4.25 0 0 1 8.25 19M4 11A8 8 0 0 1 12 19', solid: box(3, 18, 2) },
  scan: { line: `${BRACKETS}M4 12H20` },
  'arrow-left': { line: 'M19.5 12H5M11 5.5L4.5 12L11 18.5' },
  'arrow-right': { line: 'M4.5 12H19M13 5.5L19.5 12L13 18.5' },
  filter: { line: 'M4 4.5H20L14 12V19.5L10 17V12Z' },
} satisfies Record<string, Glyph>;

export type IconName = keyof typeof SQUARE;

export const SQUARE_GLYPHS: Readonly<Record<IconName, Glyph>> = SQUARE;

const ROUND_STAR = [
  'M12 3.8L14.35 9.16L20.18 9.74L15.8 13.64L17.05 19.36',
  'L12 16.4L6.95 19.36L8.2 13.64L3.82 9.74L9.65 9.16Z',
].join('');
const ROUND_LOCK_BODY = box(5, 10.5, 14, 10, 2);
const ROUND_KEYHOLE = circle(12, 15.5, 1.5);

/** Softer drawings for what lies over video: dots are circles, frames have round corners. */
export const ROUND_GLYPHS: Readonly<Partial<Record<IconName, Glyph>>> = {
  play: { full: 'M7.5 5L19 12L7.5 19Z' },
  pause: { full: box(6, 4.5, 4, 15, 1) + box(14, 4.5, 4, 15, 1) },
  'skip-next': { full: 'M5.5 6.5L14 12L5.5 17.5Z', line: 'M18.5 6V18' },
  'skip-previous': { full: 'M18.5 6.5L10 12L18.5 17.5Z', line: 'M5.5 6V18' },
  'fast-forward': { line: 'M5.5 6L11.5 12L5.5 18M13 6L19 12L13 18' },
  refresh: { line: 'M19 13A7 7 0 1 1 16.95 8.05M17.5 4V8.5H13' },
  moon: { line: 'M20 14A8.25 8.25 0 1 1 10 4A6.75 6.75 0 0 0 20 14Z' },
  lock: { line: `${ROUND_LOCK_BODY}M8 10.5V8A4 4 0 0 1 16 8V10.5`, solid: ROUND_KEYHOLE },
  'lock-open': { line: `${ROUND_LOCK_BODY}M8 10.5V7A4 4 0 0 1 15.9 6`, solid: ROUND_KEYHOLE },
  display: { line: `${box(3.5, 4.5, 17, 11.5, 2)}M8.5 20L12 16L15.5 20` },
  airplay: {
    line: 'M6 17H5.5A2 2 0 0 1 3.5 15V7A2 2 0 0 1 5.5 5H18.5A2 2 0 0 1 20.5 7V15A2 2 0 0 1 18.5 17H18',
    full: 'M12 15L16 19.75H8Z',
  },
  pip: { line: box(3.5, 5, 17, 14, 2), solid: box(11.5, 11.5, 6, 4.5, 1) },
  cast: {
    line: [
      'M4 7.5V7A2 2 0 0 1 6 5H18A2 2 0 0 1 20 7V17A2 2 0 0 1 18 19H15.5',
      'M4 14.5A4.5 4.5 0 0 1 8.5 19M4 10.75A8.25 8.25 0 0 1 12.25 19',
    ].join(''),
    solid: circle(4.5, 18.5, 1.5),
  },
  // The lines stop at the knobs, or they would fill them.
  sliders: {
    line: [
      'M4 6.5H6.5M10.5 6.5H20M4 12H13.5M17.5 12H20M4 17.5H8M12 17.5H20',
      circle(8.5, 6.5, 2),
      circle(15.5, 12, 2),
      circle(10, 17.5, 2),
    ].join(''),
  },
  list: {
    line: 'M9.5 6.5H20M9.5 12H20M9.5 17.5H20',
    solid: circle(5, 6.5, 1.4) + circle(5, 12, 1.4) + circle(5, 17.5, 1.4),
  },
  speed: { line: 'M4 17.4A8.5 8.5 0 1 1 20 17.4M12 14.5L15.25 10.5', solid: circle(12, 14.5, 2) },
  broadcast: {
    line: [
      'M8.82 8.82A4.5 4.5 0 0 0 8.82 15.18M15.18 8.82A4.5 4.5 0 0 1 15.18 15.18',
      'M5.92 5.92A8.6 8.6 0 0 0 5.92 18.08M18.08 5.92A8.6 8.6 0 0 1 18.08 18.08',
    ].join(''),
    solid: circle(12, 12, 2),
  },
  clock: { line: `${circle(12, 12, 8.5)}M12 7.5V12L15 14` },
  check: { line: 'M5 12.5L10 17.5L19 6.5' },
  star: { full: ROUND_STAR },
  'star-outline': { line: ROUND_STAR },
  'chevron-down': { line: 'M6 9L12 15L18 9' },
  'chevron-right': { line: 'M9 6L15 12L9 18' },
  'chevron-left': { line: 'M15 6L9 12L15 18' },
};
