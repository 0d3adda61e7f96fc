import { crumbs } from '@/foundation';
import { linkTail } from '@/player/engine/reports/link-tail';

export const MULTIVIEW_CRUMB = 'mv';
const SCHEME_AND_HOST = /^[a-z][a-z\d+.-]*:\/\/[^/?#]*/i;

/** The last part of a link tells two streams apart and opens neither. */
export const tileLinkTail = (link: string): string | undefined =>
  linkTail(link.replace(SCHEME_AND_HOST, '')) ?? undefined;

export function tileCrumb(slot: number, stationId: string, text: string, facts?: Record<string, unknown>): void {
  crumbs(MULTIVIEW_CRUMB, `t${slot} s${stationId} ${text}`, facts);
}
