import { getUiLocaleOptions, langCode, type useTexts } from '@/foundation';
import { type RoamClash, roamPathKey, timeZoneLabel } from '@/state';
import { startPageLabel } from '../settings/copy';
import { CLASH_COPY, CLASH_FIELDS, type ClashKind, OTHER_FIELD } from './copy';

type Translate = ReturnType<typeof useTexts>;

export type ClashSide = 'mine' | 'theirs';
export const CLASH_SIDES: readonly ClashSide[] = ['mine', 'theirs'];

export type ClashPicks = Readonly<Record<string, ClashSide>>;

export interface ClashRow {
  key: string;
  labelKey: string;
  /** The value on this device and the one of the synced copy, in words. */
  mine: string;
  theirs: string;
}

export const clashField = ({ field }: RoamClash): { labelKey: string; kind: ClashKind } =>
  (Object.hasOwn(CLASH_FIELDS, field) && CLASH_FIELDS[field]) || OTHER_FIELD;

function plainText(value: unknown): string {
  if (value == null) return '';
  if (typeof value !== 'object') return String(value);
  try {
    return JSON.stringify(value);
  } catch {
    return '';
  }
}

export function clashValueText(
  kind: ClashKind,
  value: unknown,
  t: Translate,
  nameOf: (code: string) => string,
): string {
  const text = typeof value === 'string' && value ? value : null;
  const numbered = (one: unknown) => t(CLASH_COPY.numbered, { value: plainText(one) });
  const language = (none: string) => (text ? nameOf(langCode(text) ?? text) : t(none));
  switch (kind) {
    case 'flag':
      return t(value ? CLASH_COPY.on : CLASH_COPY.off);
    case 'uiLanguage':
      if (!text) return t(CLASH_COPY.deviceLanguage);
      return getUiLocaleOptions().find(({ code }) => code === text)?.label ?? nameOf(text);
    case 'voice':
      return language(CLASH_COPY.noVoice);
    case 'language':
      return language(CLASH_COPY.off);
    case 'timeFormat':
      return t(value === '12h' ? CLASH_COPY.h12 : CLASH_COPY.h24);
    case 'zone':
      return typeof value === 'string' ? timeZoneLabel(value, t) : plainText(value);
    case 'page':
      return typeof value === 'string' ? startPageLabel(value, t) : plainText(value);
    case 'seconds':
      return t(CLASH_COPY.seconds, { value: plainText(value) });
    case 'station':
      return value == null ? t(CLASH_COPY.off) : numbered(value);
    case 'category':
      return value == null ? t(CLASH_COPY.allCategories) : numbered(value);
    case 'order':
      if (!Array.isArray(value)) return t(CLASH_COPY.ownOrder);
      return value.map((page) => startPageLabel(plainText(page), t)).join(', ');
    case 'ids':
      return Array.isArray(value) && value.length > 0 ? value.map(numbered).join(', ') : t(CLASH_COPY.none);
    default:
      return plainText(value);
  }
}

export function clashRows(clashes: readonly RoamClash[], t: Translate, nameOf: (code: string) => string): ClashRow[] {
  return clashes.map((clash) => {
    const { labelKey, kind } = clashField(clash);
    const words = (value: unknown) => clashValueText(kind, value, t, nameOf);
    return { key: roamPathKey(clash.path), labelKey, mine: words(clash.mine), theirs: words(clash.theirs) };
  });
}

export const clashPick = (picks: ClashPicks, key: string): ClashSide =>
  Object.hasOwn(picks, key) ? (picks[key] as ClashSide) : 'theirs';

export function clashChoices(clashes: readonly RoamClash[], picks: ClashPicks): Record<string, ClashSide> {
  return Object.fromEntries(
    clashes.map(({ path }) => [roamPathKey(path), clashPick(picks, roamPathKey(path))] as const),
  );
}

/** Names the set of open clashes. */
export const clashSetKey = (clashes: readonly RoamClash[]): string =>
  clashes.map(({ path }) => roamPathKey(path)).join('|');

/** Lets one answer through at a time: one press of back may arrive twice. */
export function clashGate() {
  let busy = false;
  let tell: ((busy: boolean) => void) | null = null;
  const turn = (next: boolean) => {
    busy = next;
    tell?.(next);
  };
  return {
    busy: () => busy,
    run: async (task: () => Promise<unknown> | unknown): Promise<void> => {
      if (busy) return;
      turn(true);
      try {
        await task();
      } catch {
        // The clash is still there, and so is the dialog.
      } finally {
        turn(false);
      }
    },
    attach: (listener: (busy: boolean) => void) => {
      tell = listener;
      listener(busy);
    },
    detach: () => {
      tell = null;
    },
  };
}
