import { makeBell } from '../bell';

function makeSwitch() {
  const bell = makeBell();
  let on = false;
  return {
    read: () => on,
    watch: bell.listen,
    turn(next: boolean) {
      if (next === on) return;
      on = next;
      bell.ring();
    },
  };
}

const insights = makeSwitch();
const layer = makeSwitch();

/** The developer view. */
export const setDebugInsights = insights.turn;
export const debugInsightsOn = insights.read;
export const admitDebugInsights = insights.watch;

/** The developer log overlay. */
export const openDevLogLayer = () => layer.turn(true);
export const closeDevLogLayer = () => layer.turn(false);
export const isDevLogLayerOpen = layer.read;
export const admitDevLogLayer = layer.watch;
