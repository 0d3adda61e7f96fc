import type { Account } from './accounts.ts';
import type { HostKind } from './hosts.ts';
import { world } from './world.ts';

/** One request, as a route sees it. */
export interface Exchange {
  kind: HostKind | 'control';
  method: string;
  /** What the `:name` places of the route hold, decoded. */
  parts: Record<string, string>;
  query: URLSearchParams;
  header(name: string): string | null;
  body: unknown;
}

/** A request whose bearer has been checked. */
export interface MemberExchange extends Exchange {
  account: Account;
  /** The viewer that the request speaks for, as a key of what the account remembers. */
  viewer: string;
}

export class Answer {
  readonly status: number;
  readonly body: string | Uint8Array;
  readonly headers: Record<string, string>;
  /** How fast it is sent, in megabits a second; at once without it, and at 0 never. */
  readonly pace: number | null;

  constructor(
    status: number,
    body: string | Uint8Array = '',
    headers: Record<string, string> = {},
    pace: number | null = null,
  ) {
    this.status = status;
    this.body = body;
    this.headers = headers;
    this.pace = pace;
  }
}

/** Ends a request with a status and, as the client shows it, a message. */
export class Refusal extends Error {
  readonly status: number;
  readonly more: Record<string, unknown>;

  constructor(status: number, message: string, more: Record<string, unknown> = {}) {
    super(message);
    this.status = status;
    this.more = more;
  }
}

export function json(value: unknown, status = 200): Answer {
  return new Answer(status, JSON.stringify(value), { 'content-type': 'application/json; charset=utf-8' });
}

export const DONE = { success: true };

export function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

/** A text member of a body as it was typed, or an empty text. */
export function textIn(body: unknown, name: string): string {
  const value = isRecord(body) && Object.hasOwn(body, name) ? body[name] : null;
  return typeof value === 'string' ? value : '';
}

/** What a request without a limit gets. */
const PAGE = 60;

/** The page of a list that a request names by offset and limit, in its path or its query. */
export function page<T>(list: readonly T[], { parts, query }: Exchange): T[] {
  if (world.otherWays) return [...list];
  const offset = wholeNumber(parts.offset ?? query.get('offset'), 'offset', 0);
  return list.slice(offset, offset + wholeNumber(parts.limit ?? query.get('limit'), 'limit', PAGE));
}

/** A whole number from a path part or a query; anything else is refused. */
export function wholeNumber(text: string | null | undefined, what: string, fallback?: number): number {
  if ((text === null || text === undefined || text === '') && fallback !== undefined) return fallback;
  if (!text || !/^\d{1,12}$/.test(text)) throw new Refusal(400, `${what} is not a whole number`);
  return Number(text);
}
