import { countsAsPress, isRecent, pressedArrow, swipedArrow } from '@/foundation';
import { nodKeyCounts } from '../engine/nod';

/** A chrome row that took focus less than this long ago was reached by the very arrow that is being judged. */
export const ENGINE_MOVE_MS = 450;
/** After a control took a select, the same press must not wake the chrome as well. */
export const SELECT_TAKE_MS = 600;

type EventType = string | null | undefined;
type KeyAction = number | null | undefined;
export type SeekDirection = 1 | -1;

export interface KeySituation {
  /** A station with a channel dial. */
  dialed: boolean;
  seekable: boolean;
  /** Controls or the fault panel are on the screen. */
  chromeShown: boolean;
  /** Focus is on the seek bar of a recording. */
  knobFocused: boolean;
  /** An app-drawn dialog is open. */
  modal: boolean;
  picking: boolean;
  dialOpen: boolean;
  /** Focus rests on the lowest element of a station's controls. */
  atBottom: boolean;
}

export type KeyDecision =
  /** Left to the focus engine and to the idle chrome. */
  | { kind: 'pass' }
  /** Taken, without effect. */
  | { kind: 'none' }
  | { kind: 'play'; how: PlayWish; open: boolean }
  | { kind: 'scrub'; dir: SeekDirection; open: boolean }
  | { kind: 'scan'; dir: SeekDirection }
  | { kind: 'scanEnd' }
  | { kind: 'open' }
  | { kind: 'close' };

export type PlayWish = 'toggle' | 'play' | 'pause';

const PASS: KeyDecision = { kind: 'pass' };
const NONE: KeyDecision = { kind: 'none' };
const PLAY_KEYS: Record<string, PlayWish> = { playPause: 'toggle', play: 'play', pause: 'pause' };

const isLongSide = (type: EventType) => type === 'longLeft' || type === 'longRight';

export const isNotice = (type: EventType) => !nodKeyCounts(type);
export const arrowOf = (type: EventType, action: KeyAction) => pressedArrow(type, action) ?? swipedArrow(type);

export function playKey(type: EventType, action: KeyAction): PlayWish | null {
  return (type && countsAsPress(type, action) && PLAY_KEYS[type]) || null;
}

export function seekKey(type: EventType, action: KeyAction): SeekDirection | null {
  if (!countsAsPress(type, action)) return null;
  const arrow = arrowOf(type, action);
  if (type === 'fastForward' || arrow === 'right') return 1;
  return type === 'rewind' || arrow === 'left' ? -1 : null;
}

/** The release of a long press. */
export const holdEnds = (action: KeyAction): boolean => action !== 0;

/** What a remote event does to the player. */
export function remoteKey(type: EventType, action: KeyAction, on: KeySituation): KeyDecision {
  if (!type || isNotice(type) || on.modal) return PASS;
  const how = playKey(type, action);
  if (how) return { kind: 'play', how, open: !on.dialOpen && !on.picking };
  if (type in PLAY_KEYS) return NONE;
  if (type === 'menu' || type === 'back' || on.picking) return PASS;
  if (isLongSide(type)) {
    if (holdEnds(action)) return { kind: 'scanEnd' };
    if (!on.seekable || on.dialed) return NONE;
    if (on.chromeShown && !on.knobFocused) return PASS;
    return { kind: 'scan', dir: type === 'longLeft' ? -1 : 1 };
  }
  if (on.dialOpen) return PASS;
  if (!countsAsPress(type, action)) return on.chromeShown ? PASS : NONE;
  if (type === 'select') return PASS;
  const arrow = arrowOf(type, action);
  if (on.dialed) {
    if (on.chromeShown) return arrow === 'down' && on.atBottom ? { kind: 'close' } : PASS;
    return arrow === 'up' ? { kind: 'open' } : NONE;
  }
  const dir = seekKey(type, action);
  if (dir && on.seekable && (on.knobFocused || !on.chromeShown)) return { kind: 'scrub', dir, open: !on.chromeShown };
  return on.chromeShown ? PASS : { kind: 'open' };
}

/** Whether an event that nothing else took shows the chrome, or keeps it. */
export function keyWakesChrome(
  type: EventType,
  on: { quietSelect: boolean; takenAt: number; modal: boolean },
  now: number,
): boolean {
  if (isNotice(type) || type === 'menu' || type === 'back' || on.modal) return false;
  return type !== 'select' || (!on.quietSelect && !isRecent(on.takenAt, SELECT_TAKE_MS, now));
}

/** The rows of the chrome from top to bottom; a screen has either a live knob or a seek knob. */
export type ChromeRow = 'top' | 'row' | 'live' | 'knob';

export function engineMoved(at: number, now: number): boolean {
  return isRecent(at, ENGINE_MOVE_MS, now);
}

/** Whether an up press among the controls goes on to the pill above, which may be out of the focus engine's reach. */
export function climbsToTop(
  type: EventType,
  action: KeyAction,
  on: { hasTop: boolean; row: ChromeRow | null; engineMoved: boolean },
): boolean {
  return arrowOf(type, action) === 'up' && on.hasTop && !on.engineMoved && (on.row === 'row' || on.row === 'live');
}

/** On a station, focus that falls from the top box goes past the control row to the live knob. */
export function dropsToAnchor(from: ChromeRow | null, to: ChromeRow, station: boolean): boolean {
  return station && from === 'top' && to === 'row';
}

export function loungeBackStep(on: {
  modal: boolean;
  dialing: boolean;
  picking: boolean;
  ready: boolean;
  chromeShown: boolean;
}): 'dialog' | 'dial' | 'picker' | 'chrome' | 'exit' {
  if (on.modal) return 'dialog';
  if (on.dialing) return 'dial';
  if (on.picking) return 'picker';
  return on.ready && on.chromeShown ? 'chrome' : 'exit';
}
