import { stationPlayRoute } from '@/features/stations/showings';
import { type BoundPage, bind } from '@/shell/late-page';
import type { PhoneHost } from './host.types';
import type { PageLayer } from './layers.types';

export interface LayerGiven<Layer> {
  layer: Layer;
  host: PhoneHost;
}

type LayerPage<Layer> = BoundPage<LayerGiven<Layer>, object>;

/** Null while a page is still to come: nothing opens it. A row imports nothing that draws. */
export const LAYERS: { readonly [Name in PageLayer['name']]: LayerPage<Extract<PageLayer, { name: Name }>> | null } = {
  reel: null,
  saga: null,
  // A series' own page lists them all.
  chapters: null,
  'reels-grid': null,
  'station-reruns': null,
  listings: null,
  fixture: null,
  'sport-board': null,
  multiview: bind(
    () => import('@/phone/streaming/multiview/multiview-layer'),
    ({ layer, host }) => ({
      entry: layer.entry,
      onClose: host.leave,
      onOpenPlayer: (station) => host.playInstead(stationPlayRoute(station).showing),
    }),
  ),
  seats: null,
  recruit: null,
  viewers: bind(
    () => import('@/phone/streaming/viewers/viewers-layer'),
    ({ layer, host }) => ({ start: layer.start, onExit: host.leave }),
  ),
  stashes: null,
};

export function layerPage(layer: PageLayer): LayerPage<PageLayer> | null {
  return LAYERS[layer.name] as LayerPage<PageLayer> | null;
}
