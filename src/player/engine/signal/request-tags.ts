import { device, isTelevision } from '@/device';
import type { PlayEngine } from '../playback.types';

const TAG_PREFIX = 'X-Client-';
const TAG_LENGTH = 64;
const ENGINE_BUILDS = { exo: '1.8.0', vlcAndroid: '3.6.3' } as const;

/** What every stream request tells of the device. */
export interface ClientFacts {
  os: 'android';
  osVersion: string;
  device: string;
  version: string;
  buildNumber: string;
  tv: boolean;
}

let facts: ClientFacts | undefined;

/** Read once; a device doesn't change under the application. */
export function deviceFacts(): ClientFacts {
  if (!facts) {
    const { systemVersion, model, appVersion, buildNumber } = device().facts;
    facts = {
      os: 'android',
      osVersion: systemVersion ?? '',
      device: model ?? '',
      version: appVersion ?? '',
      buildNumber: buildNumber ?? '',
      tv: isTelevision(),
    };
  }
  return facts;
}

/** A text without the characters that would end a header's comment. */
export function tagValue(text: string | null | undefined): string {
  return (text ?? '')
    .replace(/[^\x20-\x7e]/g, '_')
    .replace(/[()\\";=]/g, '_')
    .trim()
    .slice(0, TAG_LENGTH);
}

export function playerTags(
  client: ClientFacts,
  app: { name: string | undefined; buildId: string | undefined },
  attempt: { n: number; why: string },
): Record<string, string> {
  const build = tagValue(app.buildId);
  return {
    [`${TAG_PREFIX}OS`]: `${client.os}/${tagValue(client.osVersion)}`,
    [`${TAG_PREFIX}Device`]: tagValue(client.device),
    [`${TAG_PREFIX}App`]: `${tagValue(app.name)}/${tagValue(client.version)} (${tagValue(client.buildNumber)})`,
    ...(build && { [`${TAG_PREFIX}Build`]: build }),
    [`${TAG_PREFIX}Form`]: client.tv ? 'tv' : 'phone',
    [`${TAG_PREFIX}Attempt`]: `${Math.max(1, Math.trunc(attempt.n))} ${attempt.why}`,
  };
}

export function engineLabel(engine: PlayEngine): string {
  return engine === 'vlc' ? `vlc/${ENGINE_BUILDS.vlcAndroid}` : `exoplayer/${ENGINE_BUILDS.exo}`;
}

/** The user agent with the tags in a comment: the second engine can send no headers of its own. */
export function taggedAgent(agent: string, tags: Record<string, string> | null | undefined): string {
  const entries = Object.entries(tags ?? {})
    .filter(([name, value]) => name.startsWith(TAG_PREFIX) && value)
    .map(([name, value]) => `${name.slice(TAG_PREFIX.length).toLowerCase()}=${value}`);
  const tagged = `${agent} (${entries.join('; ')})`;
  return entries.length > 0 && agentIsValid(tagged) ? tagged : agent;
}

const PRODUCT = /^[\w!#$%&'*+.^`|~-]+(?:\/[\w!#$%&'*+.^`|~-]+)?/;

/** Whether the text is a user agent as HTTP writes it: a product, then products and comments. */
export function agentIsValid(text: string): boolean {
  let rest = text;
  for (let first = true; ; first = false) {
    const length = rest.startsWith('(') && !first ? commentLength(rest) : (PRODUCT.exec(rest)?.[0].length ?? 0);
    if (length === 0) return false;
    rest = rest.slice(length);
    if (rest === '') return true;
    const gap = /^[ \t]+/.exec(rest)?.[0].length ?? 0;
    if (gap === 0) return false;
    rest = rest.slice(gap);
  }
}

/** The length of the comment at the beginning, with those inside it; 0 when it is broken. */
function commentLength(text: string): number {
  let depth = 0;
  for (let at = 0; at < text.length; at++) {
    const character = text[at] as string;
    if (!/[\t\x20-\x7e]/.test(character)) return 0;
    if (character === '\\') {
      at += 1;
      if (at >= text.length) return 0;
    } else if (character === '(') depth += 1;
    else if (character === ')') {
      depth -= 1;
      if (depth === 0) return at + 1;
    }
  }
  return 0;
}
