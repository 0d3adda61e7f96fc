import { StatusFault } from '@/foundation';
import { type MemberKit, passwordSignIn } from '@/state';

export interface LocalMember {
  username: string;
}

export type SignInOutcome = 'ok' | 'offline' | 'wrong' | 'unhandled';

const NOT_ACCEPTED = [400, 401, 403];

/** The local member; none until the camera mode keeps accounts on this device. */
export function useActiveMember(): { account: LocalMember | null; loaded: boolean } {
  return NO_MEMBER;
}

const NO_MEMBER = { account: null, loaded: true } as const;

/** Opens the pass of the credentials; a member account has no home here yet. */
export async function signIn(kit: MemberKit, username: string, password: string): Promise<SignInOutcome> {
  try {
    const outcome = await passwordSignIn(kit, { username, password });
    return outcome?.kind === 'pass' ? 'ok' : 'unhandled';
  } catch (fault) {
    if (fault instanceof StatusFault && NOT_ACCEPTED.includes(fault.status)) return 'wrong';
    throw fault;
  }
}
