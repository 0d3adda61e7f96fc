import type { PlayEngine } from '../playback.types';
import { isWebAddress } from './signal-headers';

/** What the system's media notification shows. */
export interface NowPlaying {
  title?: string | null;
  subtitle?: string | null;
  artist?: string | null;
  description?: string | null;
  imageUri?: string | null;
}

/** Only a phone plays on while another application is in front, and only what can be heard. */
export function playsAway(facts: {
  wanted: boolean | undefined;
  phone: boolean;
  engine: PlayEngine;
  audio: boolean | undefined;
}): boolean {
  return facts.wanted === true && facts.phone && facts.engine === 'native' && facts.audio === true;
}

/** The notification appears while the application is in front, and stays as long as it plays away. */
export function keepsNotice(facts: { shown: boolean; away: boolean; startable: boolean }): boolean {
  return facts.away && (facts.shown || facts.startable);
}

/** Whether play and pause can change outside the application. */
export function echoesPlay(facts: { away: boolean; pipShown: boolean }): boolean {
  return facts.away || facts.pipShown;
}

export function pipOffered(facts: {
  supported: boolean;
  engine: PlayEngine;
  airplay: boolean;
  cast: boolean;
}): boolean {
  return facts.supported && facts.engine === 'native' && !facts.airplay && !facts.cast;
}

export function nativeMetadata(facts: NowPlaying | null | undefined): Record<string, string> | undefined {
  const text = (value: string | null | undefined) => value?.trim() || undefined;
  const title = text(facts?.title);
  const subtitle = text(facts?.subtitle) ?? text(facts?.artist) ?? text(facts?.description);
  if (!title && !subtitle) return undefined;
  const imageUri = text(facts?.imageUri);
  return {
    ...(title && { title }),
    ...(subtitle && { subtitle, artist: subtitle, description: subtitle }),
    ...(isWebAddress(imageUri) && { imageUri }),
  };
}
