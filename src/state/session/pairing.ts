import * as z from 'zod/mini';
import { isRecord, maskText, NotSettledFault, resetLogCrumbs, StatusFault } from '@/foundation';
import { backendRoute } from './member-backend';
import type { MemberKit } from './member-kit';
import type { SavedSignin } from './vault';

const SECRET_MEMBERS = ['username', 'password', 'pass', 'token', 'x-auth-token'];
const EMAIL = /[^\s@"]+@[^\s@"]+\.[^\s@"]+/g;
const text = z.nullish(z.string());

export interface PairingTicket {
  /** Shown on the television and sent back by the phone. */
  code: string;
  /** The television's own; never shown. */
  token: string;
}

function pairingUrl(kit: MemberKit, route: string): string {
  const url = backendRoute(kit, route);
  if (!url) throw new NotSettledFault();
  return url;
}

export async function openPairing(kit: MemberKit, deviceId: string, deviceName = 'TV'): Promise<PairingTicket | null> {
  resetLogCrumbs('tvlink.send');
  resetLogCrumbs('tvlink.got');
  const { code, token } = await kit.agent.fetchUrl({
    method: 'POST',
    url: pairingUrl(kit, 'code'),
    body: { device_identifier: deviceId, device_name: deviceName },
    grace: false,
    hush: true,
    wire: z.looseObject({ code: text, token: text }),
  });
  return code && token ? { code, token } : null;
}

/** The phone hands its sign-in to the television that shows the code. */
export async function approvePairing(kit: MemberKit, code: string, { username, password }: SavedSignin): Promise<void> {
  await kit.agent.fetchUrl({
    method: 'PUT',
    url: pairingUrl(kit, 'code'),
    body: { code: code.toLowerCase(), username, password },
    grace: false,
    hush: true,
    wire: z.looseObject({}),
  });
}

/** Null until the phone has approved. */
export async function pollPairing(kit: MemberKit, token: string): Promise<SavedSignin | null> {
  try {
    const { username, password } = await kit.agent.fetchUrl({
      method: 'POST',
      url: pairingUrl(kit, 'auth'),
      extra: { 'X-AUTH-TOKEN': token },
      grace: false,
      quiet: true,
      hush: true,
      wire: z.looseObject({ username: text, password: text }),
    });
    return username && password ? { username, password } : null;
  } catch (fault) {
    if (fault instanceof StatusFault && fault.status === 404) return null;
    throw fault;
  }
}

/** The saved sign-in when it belongs to that very user name. */
export function holderSignin(saved: SavedSignin | null | undefined, username: string): SavedSignin | null {
  const name = saved?.username.trim();
  return saved && name && saved.password && name === username.trim() ? saved : null;
}

/** A pairing payload fit for a log. */
export function pairLogView(value: unknown): unknown {
  if (typeof value === 'string') return maskText(value).replace(EMAIL, '***@***');
  if (Array.isArray(value)) return value.map(pairLogView);
  if (!isRecord(value)) return value;
  return Object.fromEntries(
    Object.entries(value).map(([name, member]) => [
      name,
      member != null && SECRET_MEMBERS.includes(name.toLowerCase()) ? '***' : pairLogView(member),
    ]),
  );
}
