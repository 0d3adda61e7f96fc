import { randomBytes } from 'node:crypto';
import { cameraSettings } from './catalogue/cameras.ts';
import { habits } from './catalogue/habits.ts';
import { startSeats } from './catalogue/seats.ts';
import { freshMemory, type ViewerMemory } from './memory.ts';

export interface Viewer {
  number: number;
  name: string;
  type: 'regular' | 'kids';
  birthDate: string | null;
  /** Null for one who has none yet. */
  emblem: number | null;
  /** A picture from the time before emblems. */
  avatar?: string;
  settings: Record<string, unknown>;
}

export interface Seat {
  id: number;
  name: string;
  uuid: string;
  /** Epoch milliseconds; null for never. */
  lastSeen: number | null;
  /** City and country. */
  place?: readonly [string, string] | null;
  /** Its removal is refused. */
  stays?: true;
}

export interface Account {
  username: string;
  password: string;
  kind: 'pass' | 'member';
  email: string;
  /** Camera-mode members only. */
  settings: Record<string, unknown>;
  viewers: Viewer[];
  memories: Map<string, ViewerMemory>;
  /** The synced preferences as the client wrote them. */
  preferences: string | null;
  seats: Seat[];
  /** Devices that were removed and have not asked for a sign-in since. */
  removed: Set<string>;
  /** Ids of notices that were answered. */
  noticesSeen: Set<string>;
}

export function memoryOf(account: Account, viewer: string): ViewerMemory {
  let memory = account.memories.get(viewer);
  if (!memory) {
    memory = freshMemory();
    account.memories.set(viewer, memory);
  }
  return memory;
}

export function freshViewer(
  number: number,
  name: string,
  emblem: number | null,
  type: Viewer['type'] = 'regular',
): Viewer {
  return { number, name, type, birthDate: type === 'kids' ? '2017-05-14' : null, emblem, settings: {} };
}

function account(username: string, password: string, more: Partial<Account> = {}): Account {
  return {
    username,
    password,
    kind: 'pass',
    email: `${username}@demo.test`,
    settings: {},
    viewers: [],
    memories: new Map(),
    preferences: null,
    seats: [],
    removed: new Set(),
    noticesSeen: new Set(),
    ...more,
  };
}

/** The accounts for trying the application out. They open nothing but this service, and only on this machine. */
function startAccounts(): Account[] {
  return [
    account('demo', 'demo', {
      viewers: [
        freshViewer(1, 'Alex', 1),
        { ...freshViewer(2, 'Robin', 4), avatar: 'emblem/4.svg' },
        freshViewer(3, 'Milo', 7, 'kids'),
      ],
      memories: new Map([['1', habits()]]),
      seats: startSeats(),
      preferences: JSON.stringify({ rememberLastProfile: true }),
    }),
    account('live', 'live', {
      viewers: [freshViewer(1, 'Sam', 6)],
      preferences: JSON.stringify({
        rememberLastProfile: true,
        1: { autoOpenFeedId: '101' },
        default: { autoOpenFeedId: '101' },
      }),
    }),
    // Has watched and kept nothing yet.
    account('new', 'new', { viewers: [freshViewer(1, 'Jamie', 3)] }),
    // Has no room for another viewer, and viewers of whom little is known.
    account('family', 'family', {
      viewers: [
        freshViewer(1, 'Charlotte-Josephine', 12),
        { ...freshViewer(2, 'Noah', null), avatar: 'emblem/5.svg' },
        freshViewer(3, 'Grandma', null),
        freshViewer(4, '', 17),
        freshViewer(5, 'Tim', 8, 'kids'),
      ],
    }),
    account('nobody', 'nobody'),
    // Has a "Developer log" of what the application does.
    account('developer', 'developer', {
      viewers: [freshViewer(1, 'Devon', 2)],
      preferences: JSON.stringify({ isDev: true }),
    }),
    account('camera', 'camera', { kind: 'member', settings: cameraSettings() }),
    account('garden', 'garden', { kind: 'member' }),
    account('patio', 'patio', { kind: 'member', settings: { language: 'es' } }),
  ];
}

interface Ticket {
  code: string;
  token: string;
  /** Epoch milliseconds. */
  until: number;
  approved: { username: string; password: string } | null;
}

const BEARER_LIFE_MS = 12 * 3_600_000;
const TICKET_LIFE_MS = 5 * 60_000;
const ASK_LIMIT = 10;
const ASK_WINDOW_MS = 60_000;

const tokenIn = (authorization: string | null) => /^Bearer (\S+)$/.exec(authorization ?? '')?.[1] ?? '';

interface Grant {
  username: string;
  device: string;
  ticker: string;
  until: number;
}

/** Everything that a restart forgets. */
export class Accounts {
  private readonly list = new Map<string, Account>();
  private readonly bearers = new Map<string, Grant>();
  private readonly tickerTokens = new Set<string>();
  readonly tickets = new Map<string, Ticket>();
  private readonly asked = new Map<string, number[]>();

  constructor() {
    for (const entry of startAccounts()) this.list.set(entry.username, entry);
  }

  find(username: string): Account | null {
    return this.list.get(username.trim()) ?? null;
  }

  /** A member may sign in by the e-mail address too. */
  signIn(name: string, password: string): Account | null {
    const found = this.find(name) ?? [...this.list.values()].find(({ email }) => email === name.trim());
    return found && found.password === password ? found : null;
  }

  add(username: string, email: string, password: string): Account | null {
    if (this.list.has(username)) return null;
    const added = account(username, password, { kind: 'member', email });
    this.list.set(username, added);
    return added;
  }

  remove(username: string): boolean {
    return this.list.delete(username);
  }

  grant({ username }: Account, device: string): { access: string; ticker: string } {
    const access = randomBytes(24).toString('hex');
    const ticker = randomBytes(24).toString('hex');
    this.bearers.set(access, { username, device, ticker, until: Date.now() + BEARER_LIFE_MS });
    this.tickerTokens.add(ticker);
    return { access, ticker };
  }

  removeSeat(owner: Account, seat: Seat): void {
    owner.seats = owner.seats.filter((one) => one !== seat);
    // Its next sign-in is refused once, or the password that it keeps would bring it back by itself.
    owner.removed.add(seat.uuid);
    for (const [access, { username, device, ticker }] of this.bearers) {
      if (username !== owner.username || device !== seat.uuid) continue;
      this.bearers.delete(access);
      this.tickerTokens.delete(ticker);
    }
  }

  behind(authorization: string | null): Account | null {
    const grant = this.bearers.get(tokenIn(authorization));
    if (!grant || grant.until < Date.now()) return null;
    return this.find(grant.username);
  }

  mayReadTicker(authorization: string | null): boolean {
    return this.tickerTokens.has(tokenIn(authorization));
  }

  expireAll(): number {
    const count = this.bearers.size;
    this.bearers.clear();
    return count;
  }

  /** A new code for a television; a number instead when it asks too often: the seconds to wait. */
  openTicket(device: string): Ticket | number {
    const now = Date.now();
    const recent = (this.asked.get(device) ?? []).filter((at) => at > now - ASK_WINDOW_MS);
    if (recent.length >= ASK_LIMIT) return Math.ceil(((recent[0] as number) + ASK_WINDOW_MS - now) / 1000);
    this.asked.set(device, [...recent, now]);
    for (const [token, ticket] of this.tickets) if (ticket.until < Date.now()) this.tickets.delete(token);
    const letters = 'abcdefghjkmnpqrstuvwxyz23456789';
    const code = [...randomBytes(6)].map((byte) => letters[byte % letters.length]).join('');
    const ticket = { code, token: randomBytes(24).toString('hex'), until: Date.now() + TICKET_LIFE_MS, approved: null };
    this.tickets.set(ticket.token, ticket);
    return ticket;
  }

  /** Ties an account to the television that shows the code; false when no open ticket has it. */
  approve(code: string, credentials: { username: string; password: string }): boolean {
    for (const ticket of this.tickets.values()) {
      if (ticket.code !== code.trim().toLowerCase() || ticket.until < Date.now() || ticket.approved) continue;
      ticket.approved = credentials;
      return true;
    }
    return false;
  }
}
