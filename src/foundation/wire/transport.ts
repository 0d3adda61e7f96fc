import { device, type HttpReply } from '@/device';
import { deadline, noteReach } from './reach';

export interface ShipRequest {
  method: string;
  url: string;
  headers: Record<string, string>;
  body?: unknown;
  /** Bounds the wait for the answer's head; the device gives up a body that stops coming. */
  waitMs: number;
}

export type WireReply = Pick<HttpReply, 'ok' | 'status' | 'header' | 'text'>;

export interface WireLine {
  ship(request: ShipRequest): Promise<WireReply>;
}

export const fetchLine: WireLine = {
  async ship({ method, url, headers, body, waitMs }) {
    const sent = body == null ? {} : { body: JSON.stringify(body) };
    const { signal, stop } = deadline(waitMs);
    let reply: WireReply;
    try {
      reply = await device().send({ method, url, headers, signal, ...sent });
    } catch (error) {
      noteReach(url, false);
      throw error;
    } finally {
      stop();
    }
    noteReach(url, true);
    return reply;
  },
};
