import type { useTexts } from '@/foundation';
import { VIEW_COPY } from './copy';
import type { SightEngine } from './sights.types';

type Translate = ReturnType<typeof useTexts>;

/** The video engines; the first stands for one that isn't known here. */
const ENGINE_OPTIONS = [
  { key: 'auto', labelKey: VIEW_COPY.auto },
  { key: 'native', labelKey: VIEW_COPY.native },
  { key: 'vlc', labelKey: VIEW_COPY.vlc },
] as const satisfies readonly { key: SightEngine; labelKey: string }[];

/** What was received may name an engine of another release. */
export function engineLabel(engine: SightEngine, t: Translate): string {
  return t((ENGINE_OPTIONS.find(({ key }) => key === engine) ?? ENGINE_OPTIONS[0]).labelKey);
}

export const engineChoices = (t: Translate) => ENGINE_OPTIONS.map(({ key, labelKey }) => ({ key, label: t(labelKey) }));

/** The device's own zone first. */
const SIGHT_TIMEZONES = [
  '',
  'UTC',
  'America/Los_Angeles',
  'America/Denver',
  'America/Chicago',
  'America/New_York',
  'America/Sao_Paulo',
  'Europe/London',
  'Europe/Lisbon',
  'Europe/Madrid',
  'Europe/Paris',
  'Europe/Berlin',
  'Europe/Athens',
  'Europe/Moscow',
  'Asia/Jerusalem',
  'Asia/Dubai',
  'Asia/Karachi',
  'Asia/Kolkata',
  'Asia/Bangkok',
  'Asia/Shanghai',
  'Asia/Tokyo',
  'Australia/Sydney',
  'Pacific/Auckland',
] as const;

export const zoneLabel = (zone: string, t: Translate): string => zone || t(VIEW_COPY.ownZone);

export const zoneChoices = (t: Translate) => SIGHT_TIMEZONES.map((zone) => ({ key: zone, label: zoneLabel(zone, t) }));
