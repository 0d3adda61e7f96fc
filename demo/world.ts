import { Accounts } from './accounts.ts';
import type { Notice } from './notices.ts';

/** One request as the control page and tests read it back; credentials are blanked out. */
export interface Received {
  at: number;
  method: string;
  host: string;
  path: string;
  query: Record<string, string>;
  headers: Record<string, string>;
  body: unknown;
}

/** Trouble that a test or a curious person asked for. */
export interface Trouble {
  id: number;
  method?: string;
  /** A piece of "host/path". */
  path: string;
  delayMs?: number;
  status?: number;
  body?: unknown;
  /** Ends the connection without an answer. */
  drop?: boolean;
  /** Sends the head of an answer, and never its body. */
  stall?: boolean;
  /** How many more requests it meets; endless when absent. */
  times?: number;
}

export interface World {
  accounts: Accounts;
  troubles: Trouble[];
  /** Epoch milliseconds until which nothing answers. */
  darkUntil: number;
  /** Answers in the other of two allowed ways, wherever there are two. */
  otherWays: boolean;
  received: Received[];
  reports: unknown[];
  notices: Notice[];
  /** What the update check answers. */
  release: { newest_version: string | null; is_forced: boolean; package_url: string | null };
  /** When the servers were measured last, in epoch milliseconds. */
  measuredAt: number;
  /** What the trial films have done so far; moments in epoch milliseconds, 0 for never. */
  trials: { slowAsked: number; moveBegan: number; movedAt: number; linkedAt: number };
}

function freshWorld(): World {
  return {
    accounts: new Accounts(),
    troubles: [],
    darkUntil: 0,
    otherWays: false,
    received: [],
    reports: [],
    notices: [],
    release: { newest_version: null, is_forced: false, package_url: null },
    // Fresh enough that a start measures nothing.
    measuredAt: Date.now() - 3_600_000,
    trials: { slowAsked: 0, moveBegan: 0, movedAt: 0, linkedAt: 0 },
  };
}

export const world: World = freshWorld();

export function resetWorld(): void {
  Object.assign(world, freshWorld());
}
