import type { VlcSource } from '@/device';
import { langCode } from '@/foundation';
import { gradeKey, gradesFromVariants } from '../stream/grades';
import type { HlsVariant } from '../stream/master';
import type { PictureRange } from '../stream/picture-range';
import { DESKTOP_AGENT, streamOrigin } from './signal-headers';

const VLC_CACHE_MIN_MS = 1000;
const VLC_CACHE_MAX_MS = 6000;
const VLC_CACHE_DEFAULT_MS = 3000;
/** The caption margin as a share of the window's shorter side. */
const VLC_SUB_MARGIN_SHARE = 0.02;

/** The bit rates of one mount, in bits per second. */
export interface LadderFacts {
  topBps: number | null;
  /** The peak of the grade that the viewer has chosen. */
  pinBps: number | null;
}

export const NO_LADDER: LadderFacts = { topBps: null, pinBps: null };

export interface VlcTune {
  /** The preferred audio language. */
  language: string | null;
  subMargin: number;
  verbose: boolean;
}

export function ladderTop(variants: readonly HlsVariant[], range: PictureRange | null): number | null {
  const inRange = range ? variants.filter(({ hdr }) => Boolean(hdr) === (range === 'hdr')) : [];
  const rates = (inRange.length > 0 ? inRange : variants).map(({ bandwidth }) => bandwidth ?? 0);
  return Math.max(0, ...rates) || null;
}

export function mountLadder(
  variants: readonly HlsVariant[],
  range: PictureRange | null,
  pinned: string | null,
  locked: boolean,
): LadderFacts {
  const pin = pinned
    ? gradesFromVariants(variants).find((grade) => gradeKey(grade) === pinned && !(grade.hdr && locked))
    : undefined;
  return { topBps: ladderTop(variants, range), pinBps: pin?.peak ?? null };
}

export function vlcCacheMs(ms: number | null | undefined): number {
  if (ms === null || ms === undefined || !Number.isFinite(ms)) return VLC_CACHE_DEFAULT_MS;
  return Math.round(Math.max(VLC_CACHE_MIN_MS, Math.min(ms, VLC_CACHE_MAX_MS)));
}

export function vlcSubMargin(width: number, height: number): number {
  return Math.max(0, Math.round(Math.min(width, height) * VLC_SUB_MARGIN_SHARE));
}

const HARDWARE = { initType: 2, hwDecoderEnabled: 1, hwDecoderForced: 0 } as const;

export function tunedVlcSource(
  uri: string,
  {
    agent,
    referer,
    cacheMs,
    tune,
  }: { agent: string; referer: string | null | undefined; cacheMs: number; tune: VlcTune },
): VlcSource {
  const language = langCode(tune.language);
  return {
    uri,
    ...HARDWARE,
    initOptions: [
      `--network-caching=${cacheMs}`,
      '--http-reconnect',
      ...(referer ? [`--http-referrer=${referer}`] : []),
      ...(language ? [`--audio-language=${language}`] : []),
      `--sub-margin=${tune.subMargin}`,
      '--freetype-background-opacity=0',
      ...(tune.verbose ? ['--verbose=2'] : []),
    ],
    mediaOptions: [`:http-user-agent=${agent}`],
  };
}

export function plainVlcSource(uri: string, agent = DESKTOP_AGENT): VlcSource {
  const origin = streamOrigin(uri);
  return {
    uri,
    ...HARDWARE,
    initOptions: origin ? [`--http-referrer=${origin}`, `--http-user-agent=${agent}`] : [],
  };
}
