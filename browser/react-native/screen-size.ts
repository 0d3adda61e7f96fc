import { useSyncExternalStore } from 'react';
import type { ScaledSize } from 'react-native';
import { Emitter, type Subscription } from './emitter';

/** The height for which every television layout is drawn, whatever the size of the window. */
const STAGE_HEIGHT = 1080;
/** A narrower window gets a smaller picture with more room below, so that nothing is cut off. */
const NARROWEST = 1440;

type PageSize = Pick<Window, 'innerWidth' | 'innerHeight' | 'devicePixelRatio'>;

const changes = new Emitter<[{ window: ScaledSize; screen: ScaledSize }]>();

const zoomOfStage = ({ innerWidth, innerHeight }: PageSize) =>
  Math.min(innerHeight / STAGE_HEIGHT, innerWidth / NARROWEST) || 1;

function sizeFor(page: PageSize, zoomOf = zoomOfStage): ScaledSize & { zoom: number } {
  const { innerWidth, innerHeight, devicePixelRatio } = page;
  const zoom = zoomOf(page);
  return {
    width: Math.round(innerWidth / zoom),
    height: Math.round(innerHeight / zoom),
    scale: devicePixelRatio * zoom,
    fontScale: 1,
    zoom,
  };
}

let size = sizeFor({ innerWidth: 1920, innerHeight: STAGE_HEIGHT, devicePixelRatio: 1 });

/** `zoomOf` says how large a unit of the layout is; a television fits its stage into the window. */
export function followWindowSize(zoomOf?: (page: PageSize) => number): void {
  size = sizeFor(window, zoomOf);
  window.addEventListener('resize', () => {
    size = sizeFor(window, zoomOf);
    changes.emit({ window: size, screen: size });
  });
}

const subscribe = (call: () => void) => {
  const listener = changes.add(call);
  return () => listener.remove();
};

/** The size of the stage, and by how much it is zoomed to fill the window. */
export const useStageSize = () => useSyncExternalStore(subscribe, () => size);

export const pixelsPerUnit = () => size.zoom;

export const useWindowDimensions = (): ScaledSize => useStageSize();

export const Dimensions = {
  get: (_which: 'window' | 'screen'): ScaledSize => size,
  addEventListener: (
    _type: 'change',
    call: (sizes: { window: ScaledSize; screen: ScaledSize }) => void,
  ): Subscription => changes.add(call),
};

export const PixelRatio = {
  get: () => size.scale,
  getFontScale: () => 1,
  getPixelSizeForLayoutSize: (length: number) => Math.round(length * size.scale),
  roundToNearestPixel: (length: number) => Math.round(length * size.scale) / size.scale,
};
