import { langCode } from '@/foundation';
import type { TrackRow } from '../signal/engine-events';
import type { HlsRendition } from '../stream/master';
import type { VoiceOption } from './picks.types';
import { trackLanguage } from './track-languages';

const LAYOUTS: Record<number, string> = { 1: '1.0', 2: '2.0', 3: '2.1', 6: '5.1', 8: '7.1' };

type AudioRendition = Omit<HlsRendition, 'uri'>;

export interface IndexPick {
  type: 'index';
  value: number;
}

const channelLabel = (count: number | null | undefined): string | null => LAYOUTS[count ?? 0] ?? null;

/** The engine's audio tracks with what the stream's own list knows of them. */
export function voiceOptions(tracks: readonly TrackRow[], renditions: readonly AudioRendition[]): VoiceOption[] {
  const seen = new Map<string | null, number>();
  return tracks.map(({ index, title, language: tag }) => {
    const language = trackLanguage({ language: tag, title });
    const occurrence = seen.get(language) ?? 0;
    seen.set(language, occurrence + 1);
    const ofLanguage = renditions.filter((rendition) => langCode(rendition.language) === language);
    const rendition =
      (title && ofLanguage.find(({ name }) => name === title)) || (language ? ofLanguage[occurrence] : undefined);
    return { index, language, title, channels: channelLabel(rendition?.channels) };
  });
}

/** Descriptions and commentaries come after the plain sound. */
function voiceRank(title: string | null): 0 | 1 {
  return title && /descri|commentary|\bad\b/i.test(title) ? 1 : 0;
}

export function preferredVoice(options: readonly VoiceOption[], language: string | null | undefined): number | null {
  const code = langCode(language);
  if (!code) return null;
  const [best] = options
    .filter((option) => option.language === code)
    .sort((one, other) => voiceRank(one.title) - voiceRank(other.title));
  return best?.index ?? null;
}

export function shownVoice(
  options: readonly VoiceOption[],
  tracks: readonly TrackRow[],
  picked: number | null,
  preferred: number | null,
): number | null {
  return picked ?? preferred ?? tracks.find(({ selected }) => selected)?.index ?? options[0]?.index ?? null;
}

export function voicePick(picked: number | null, preferred: number | null): IndexPick | undefined {
  const value = picked ?? preferred;
  return value === null ? undefined : { type: 'index', value };
}

export function voiceLabel(
  { language, title, channels }: VoiceOption,
  position: number,
  nameOf: (code: string) => string,
  numbered: (n: number) => string,
): string {
  const name = language ? nameOf(language) : title || numbered(position + 1);
  return channels ? `${name} \u00B7 ${channels}` : name;
}
