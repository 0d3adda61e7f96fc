import type { WireAgent } from '@/foundation';
import type { VisitLedger } from './ledger';
import type { Vault } from './vault';

/** What every call of the session works on. */
export interface MemberKit {
  agent: WireAgent;
  ledger: VisitLedger;
  /** Without it nothing is stored. */
  vault?: Vault;
  /** The brand's site; the member backend stands beside it. */
  site: string;
}

/** Turns false when the caller no longer wants the result. */
export type AliveTest = () => boolean;

export const always: AliveTest = () => true;
