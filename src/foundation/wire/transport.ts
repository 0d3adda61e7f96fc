import { device, type HttpReply } from '@/device';
import { deadline, markReach } from './reach';

export interface ShipRequest {
  method: string;
  url: string;
  headers: Record<string, string>;
  body?: unknown;
  /** Bounds the wait for the answer's head, not the reading of its body. */
  waitMs: number;
}

export type WireReply = Pick<HttpReply, 'ok' | 'status' | 'header' | 'text' | 'json'>;

export interface WireLine {
  ship(request: ShipRequest): Promise<WireReply>;
}

/** An address that the device refuses was never sent, so it says nothing about the network. */
function isSendable(url: string): boolean {
  return /^https?:\/\/[^/?#\s]+/i.test(url);
}

export const fetchLine: WireLine = {
  async ship({ method, url, headers, body, waitMs }) {
    const sent = body == null ? {} : { body: JSON.stringify(body) };
    const { signal, stop } = deadline(waitMs);
    let reply: WireReply;
    try {
      reply = await device().send({ method, url, headers, signal, ...sent });
    } catch (error) {
      if (isSendable(url)) markReach(false);
      throw error;
    } finally {
      stop();
    }
    markReach(true);
    return reply;
  },
};
