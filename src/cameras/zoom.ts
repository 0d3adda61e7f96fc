export interface ZoomState {
  scale: number;
  /** From the centre of the stage to that of the magnified picture. */
  x: number;
  y: number;
}

export interface StageSize {
  width: number;
  height: number;
}

export interface StagePoint {
  x: number;
  y: number;
}

type PanDirection = 'left' | 'right' | 'up' | 'down';

const ZOOM_MIN = 1;
const ZOOM_MAX = 4;
export const ZOOM_IDENTITY: ZoomState = { scale: 1, x: 0, y: 0 };
export const DOUBLE_TAP_MS = 300;
export const DOUBLE_TAP_SLOP = 30;

/** The steps of the remote's zoom button. */
const TV_ZOOM_STEPS = [1, 1.5, 2, 3] as const;
/** How far an arrow moves the picture, as a share of the stage. */
const TV_PAN_STEP = 0.2;
const TOLERANCE = 0.001;

function clampScale(scale: number): number {
  return Number.isFinite(scale) ? Math.min(ZOOM_MAX, Math.max(ZOOM_MIN, scale)) : ZOOM_MIN;
}

/** The picture always fills the stage. */
export function clampZoom({ scale: wanted, x, y }: ZoomState, { width, height }: StageSize): ZoomState {
  const scale = clampScale(wanted);
  const within = (offset: number, extent: number) => {
    const bound = Math.max(0, ((scale - 1) * extent) / 2);
    return Number.isNaN(offset) ? 0 : Math.min(bound, Math.max(-bound, offset)) + 0;
  };
  return { scale, x: within(x, width), y: within(y, height) };
}

/** What lies under the focal point stays there. */
export function zoomAt(state: ZoomState, wanted: number, focal: StagePoint, size: StageSize): ZoomState {
  const scale = clampScale(wanted);
  const ratio = scale / state.scale;
  const move = (offset: number, centre: number) => centre - (centre - offset) * ratio;
  const x = move(state.x, focal.x - size.width / 2);
  return clampZoom({ scale, x, y: move(state.y, focal.y - size.height / 2) }, size);
}

export function panBy(state: ZoomState, dx: number, dy: number, size: StageSize): ZoomState {
  return clampZoom({ ...state, x: state.x + dx, y: state.y + dy }, size);
}

export function pinchScale(startScale: number, startDistance: number, distance: number): number {
  return clampScale(startDistance > 0 && distance > 0 ? (startScale * distance) / startDistance : startScale);
}

export const touchDistance = (one: StagePoint, other: StagePoint): number =>
  Math.hypot(one.x - other.x, one.y - other.y);

export const touchMidpoint = (one: StagePoint, other: StagePoint): StagePoint => ({
  x: (one.x + other.x) / 2,
  y: (one.y + other.y) / 2,
});

export function isDoubleTap(last: { at: number; point: StagePoint } | null, now: number, point: StagePoint): boolean {
  return last !== null && now - last.at <= DOUBLE_TAP_MS && touchDistance(last.point, point) <= DOUBLE_TAP_SLOP;
}

export const isZoomed = ({ scale }: ZoomState): boolean => scale > ZOOM_MIN + TOLERANCE;

/** The next step of the zoom button; after the last one the whole picture. */
export function cycleTvZoom(state: ZoomState, size: StageSize): ZoomState {
  const next = TV_ZOOM_STEPS.find((step) => step > state.scale + TOLERANCE);
  return next === undefined ? ZOOM_IDENTITY : zoomAt(state, next, { x: size.width / 2, y: size.height / 2 }, size);
}

/** An arrow shows more of the picture on its side. */
export function tvPan(state: ZoomState, direction: PanDirection, size: StageSize): ZoomState {
  const [x, y] = { left: [1, 0], right: [-1, 0], up: [0, 1], down: [0, -1] }[direction] as [number, number];
  return panBy(state, x * size.width * TV_PAN_STEP, y * size.height * TV_PAN_STEP, size);
}
