import { createHmac, timingSafeEqual } from 'node:crypto';
import { type Exchange, Refusal } from './exchange.ts';

/** Signs the requests that carry a seal in place of a bearer. */
export const SEAL_KEY = 'demo-seal-key';

const SEAL_LIFE_S = 300;

/** The signature is the keyed SHA-256 of the time text, in hexadecimal digits. */
export function checkSeal({ query }: Exchange): void {
  const time = query.get('signed_at') ?? '';
  const given = Buffer.from(query.get('signature') ?? '');
  const wanted = Buffer.from(createHmac('sha256', SEAL_KEY).update(time).digest('hex'));
  const fresh = /^\d+$/.test(time) && Math.abs(Date.now() / 1000 - Number(time)) < SEAL_LIFE_S;
  if (!fresh || given.length !== wanted.length || !timingSafeEqual(given, wanted))
    throw new Refusal(403, 'Seal refused');
}
