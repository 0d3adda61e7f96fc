import { numberIn, trimmedIn } from '@/foundation';
import { masterAttributes } from '@/player/engine/stream/master';
import { resolveUri } from '@/player/engine/stream/resolve-uri';

/** One quality of a stream. */
export interface Rendition {
  url: string;
  /** Bits per second; 0 where the playlist doesn't say. */
  bandwidth: number;
  width: number | null;
  height: number | null;
  audioGroup: string | null;
  codecs: string | null;
  /** "SDR", "PQ" and the like. */
  range: string | null;
}

export interface AudioRendition {
  groupId: string;
  /** Null for sound that lies in the picture's pieces. */
  uri: string | null;
  language: string | null;
  name: string | null;
  isDefault: boolean;
}

export interface SubtitleRendition {
  uri: string;
  language: string | null;
  name: string | null;
}

interface MediaList {
  /** It has an end mark: nothing will be added. */
  isLibrary: boolean;
  encrypted: boolean;
  /** One for each line that names one, in order. */
  initSegmentUrls: string[];
  segmentUrls: string[];
}

const HAS_HOST = /^[a-z][a-z0-9+.-]*:\/\/[^/?#]+/i;
const MAP_TAG = /^#EXT-X-MAP:/i;
const URI_VALUE = /URI="([^"]*)"/i;

export const lookupHlsUrl = (base: string, reference: string): string =>
  HAS_HOST.test(base) ? resolveUri(reference, base) : reference;

const playlistLines = (text: string): string[] => text.split(/\r?\n/);
const isEntry = (line: string): boolean => line !== '' && !line.startsWith('#');

export function readRootRenditions(text: string, base: string): Rendition[] {
  const lines = playlistLines(text).map((line) => line.trim());
  return lines.flatMap((line, index) => {
    const entry = line.startsWith('#EXT-X-STREAM-INF:') && lines.slice(index + 1).find(isEntry);
    if (!entry) return [];
    const attributes = masterAttributes(line);
    const [width, height] = attributes.get('RESOLUTION')?.toLowerCase().split('x') ?? [];
    return {
      url: lookupHlsUrl(base, entry),
      bandwidth: numberIn(attributes.get('BANDWIDTH')) ?? 0,
      width: numberIn(width),
      height: numberIn(height),
      audioGroup: trimmedIn(attributes.get('AUDIO')),
      codecs: trimmedIn(attributes.get('CODECS')),
      range: trimmedIn(attributes.get('VIDEO-RANGE'))?.toUpperCase() ?? null,
    };
  });
}

function mediaTags(text: string, type: string): ReturnType<typeof masterAttributes>[] {
  return playlistLines(text)
    .map((line) => line.trim())
    .filter((line) => line.startsWith('#EXT-X-MEDIA:'))
    .map(masterAttributes)
    .filter((attributes) => attributes.get('TYPE') === type);
}

export function readAudioRenditions(text: string, base: string): AudioRendition[] {
  return mediaTags(text, 'AUDIO').flatMap((attributes) => {
    const groupId = trimmedIn(attributes.get('GROUP-ID'));
    const uri = trimmedIn(attributes.get('URI'));
    if (!groupId) return [];
    return {
      groupId,
      uri: uri && lookupHlsUrl(base, uri),
      language: trimmedIn(attributes.get('LANGUAGE'))?.toLowerCase() ?? null,
      name: trimmedIn(attributes.get('NAME')),
      isDefault: attributes.get('DEFAULT') === 'YES',
    };
  });
}

export function readSubtitleRenditions(text: string, base: string): SubtitleRendition[] {
  return mediaTags(text, 'SUBTITLES').flatMap((attributes) => {
    const uri = trimmedIn(attributes.get('URI'));
    if (!uri) return [];
    return {
      uri: lookupHlsUrl(base, uri),
      language: trimmedIn(attributes.get('LANGUAGE'))?.toLowerCase() ?? null,
      name: trimmedIn(attributes.get('NAME')),
    };
  });
}

export function parseMediaList(text: string, base: string): MediaList {
  const lines = playlistLines(text).map((line) => line.trim());
  const maps = lines.filter((line) => MAP_TAG.test(line)).flatMap((line) => URI_VALUE.exec(line)?.[1] ?? []);
  return {
    isLibrary: lines.some((line) => line.startsWith('#EXT-X-ENDLIST')),
    encrypted: lines.some((line) => /^#EXT-X-KEY:/i.test(line) && !/METHOD=NONE/i.test(line)),
    initSegmentUrls: maps.map((uri) => lookupHlsUrl(base, uri)),
    segmentUrls: lines.filter(isEntry).map((entry) => lookupHlsUrl(base, entry)),
  };
}

/** The playlist with local names in place of its addresses, both in their order; everything else stays as it is. */
export function transformMediaRoster(
  text: string,
  initNames: readonly string[],
  segmentNames: readonly string[],
): string {
  const inits = initNames.values();
  const segments = segmentNames.values();
  return playlistLines(text)
    .map((line) => {
      const trimmed = line.trim();
      if (isEntry(trimmed)) return segments.next().value ?? line;
      if (!MAP_TAG.test(trimmed) || !URI_VALUE.test(trimmed)) return line;
      const name = inits.next().value;
      return name === undefined ? line : trimmed.replace(URI_VALUE, () => `URI="${name}"`);
    })
    .join('\n');
}

/** Seconds. */
export function mediaRosterDuration(text: string): number {
  return playlistLines(text).reduce((sum, line) => {
    const sec = Number(/^#EXTINF:\s*([\d.]+)/.exec(line.trim())?.[1] ?? 0);
    return Number.isFinite(sec) ? sum + sec : sum;
  }, 0);
}
