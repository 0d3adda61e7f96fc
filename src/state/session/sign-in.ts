import { DecodeFault, isRecord, StatusFault, WireGapFault } from '@/foundation';
import { adoptSetup, keepLexicon, stampRelease } from './kept-setup';
import {
  backendLogin,
  backendRoute,
  loginPart,
  type MemberCard,
  memberPost,
  readMemberCard,
  signinFields,
  unfitReply,
} from './member-backend';
import type { MemberKit } from './member-kit';
import { openPassVisit, PassGrantFault, type PassShape, readPassShape } from './pass-visit';
import type { SavedSignin } from './vault';

const REFUSED = [400, 401, 403];

type LoginReply = { kind: 'member'; member: MemberCard } | { kind: 'pass'; setup: PassShape };
type PasswordSignIn = { kind: 'member'; member: MemberCard } | { kind: 'pass' };
type LinkSignIn =
  | { status: 'ok'; member: MemberCard; credentials: SavedSignin }
  | { status: 'pass'; credentials: SavedSignin }
  | { status: 'invalid' | 'unreachable' | 'declined' };

interface Enrolment {
  account: MemberCard | null;
  error: 'taken' | 'missing-field' | 'unavailable' | null;
}

const hasStatus = (fault: unknown, ...statuses: number[]) =>
  fault instanceof StatusFault && statuses.includes(fault.status);

/** A member card wins over the setup of a pass. */
export function sortLoginReply(reply: unknown): LoginReply | null {
  const member = readMemberCard(reply);
  if (member) return { kind: 'member', member };
  const setup = readPassShape(reply);
  return setup && { kind: 'pass', setup };
}

export function wireMapsIn(reply: unknown): unknown {
  return loginPart(reply, 'appConfig');
}

/** Takes the texts and maps that ride on a member's reply; true when it carried texts. */
export async function takeLoginExtras(kit: MemberKit, reply: unknown): Promise<boolean> {
  if (!isRecord(reply)) return false;
  const { translations } = reply;
  if (isRecord(translations)) await keepLexicon(kit, translations);
  if (await adoptSetup(kit, wireMapsIn(reply))) await stampRelease(kit);
  return isRecord(translations);
}

export async function memberSignIn(kit: MemberKit, credentials: SavedSignin): Promise<MemberCard | null> {
  const reply = await backendLogin(kit, credentials);
  const member = readMemberCard(reply);
  if (member) await takeLoginExtras(kit, reply);
  return member;
}

export async function enrolMember(
  kit: MemberKit,
  username: string,
  email: string,
  password: string,
): Promise<Enrolment> {
  try {
    const reply = await memberPost(kit, 'register', { ...signinFields({ username, password }), email: email.trim() });
    const account = readMemberCard(reply);
    if (!account) return { account: null, error: 'unavailable' };
    if (!(await takeLoginExtras(kit, reply))) {
      // Only a sign-in brings the texts; without them the built-in ones serve.
      await memberSignIn(kit, { username, password }).catch(() => null);
    }
    return { account, error: null };
  } catch (fault) {
    const error = hasStatus(fault, 409) ? 'taken' : hasStatus(fault, 400) ? 'missing-field' : 'unavailable';
    return { account: null, error };
  }
}

/** True also for an account that was gone already. */
export async function dropMember(kit: MemberKit, credentials: SavedSignin): Promise<boolean> {
  if (!backendRoute(kit, 'deleteAccount')) return false;
  try {
    await memberPost(kit, 'deleteAccount', signinFields(credentials));
    return true;
  } catch (fault) {
    return hasStatus(fault, 404);
  }
}

export async function pushMemberSettings(
  kit: MemberKit,
  credentials: SavedSignin,
  settings: Record<string, unknown>,
): Promise<MemberCard | null> {
  try {
    return readMemberCard(await memberPost(kit, 'setSettings', { ...signinFields(credentials), settings }));
  } catch {
    return null;
  }
}

function openPass(kit: MemberKit, setup: PassShape, credentials: SavedSignin, reply: unknown): Promise<boolean> {
  const frame = { ...setup, username: credentials.username.trim() };
  return openPassVisit(kit, frame, credentials, wireMapsIn(reply));
}

/** Signs in with what was typed. */
export async function passwordSignIn(kit: MemberKit, credentials: SavedSignin): Promise<PasswordSignIn> {
  const reply = await backendLogin(kit, credentials);
  const sorted = sortLoginReply(reply);
  if (!sorted) throw unfitReply('login', 'a "username" for the camera mode, or "hosts" with a "mainApi"');
  if (sorted.kind === 'member') {
    await takeLoginExtras(kit, reply);
    return sorted;
  }
  try {
    await openPass(kit, sorted.setup, credentials, reply);
  } catch (fault) {
    if (fault instanceof WireGapFault) throw unfitReply('login', `a name in "appConfig" (${fault.message})`);
    if (fault instanceof PassGrantFault) throw unfitReply('sign-in', 'an access token');
    throw fault;
  }
  return { kind: 'pass' };
}

function linkFailure(fault: unknown): LinkSignIn {
  const invalid = fault instanceof DecodeFault || hasStatus(fault, ...REFUSED);
  return { status: invalid ? 'invalid' : 'unreachable' };
}

/** Signs in with the one-time token of a link. Nothing is kept or opened before `agrees` has said yes to the account. */
export async function linkSignIn(
  kit: MemberKit,
  loginToken: string,
  agrees: (username: string) => Promise<boolean>,
): Promise<LinkSignIn> {
  if (!backendRoute(kit, 'login')) return { status: 'unreachable' };
  try {
    const reply = await memberPost(kit, 'login', { loginToken });
    const sorted = sortLoginReply(reply);
    const given = loginPart(reply, 'credentials');
    const username = loginPart(given, 'username');
    const password = loginPart(given, 'password');
    if (!sorted || typeof username !== 'string' || typeof password !== 'string' || !username || !password) {
      return { status: 'invalid' };
    }
    if (!(await agrees(username))) return { status: 'declined' };
    const credentials = { username, password };
    if (sorted.kind === 'member') {
      await takeLoginExtras(kit, reply);
      return { status: 'ok', member: sorted.member, credentials };
    }
    await openPass(kit, sorted.setup, credentials, reply);
    return { status: 'pass', credentials };
  } catch (fault) {
    return linkFailure(fault);
  }
}
