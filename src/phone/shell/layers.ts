import type { RerunStation } from '@/features/stations/records.types';
import { stationPlayRoute } from '@/features/stations/showings';
import { stashWays } from '@/phone/downloads/stash-ways';
import { type BoundPage, bind } from '@/shell/late-page';
import type { PhoneHost } from './host.types';
import type { PageLayer } from './layers.types';

interface LayerGiven<Layer> {
  layer: Layer;
  host: PhoneHost;
}

export type LayerPage<Layer> = BoundPage<LayerGiven<Layer>, object>;

const stationPage = ({ layer: { station }, host }: LayerGiven<{ station: RerunStation }>) => ({
  stationId: station.id,
  name: station.name,
  logo: station.logo,
  onBack: host.leave,
  onPlay: host.play,
});

/** A row imports nothing that draws. */
export const LAYERS: { readonly [Name in PageLayer['name']]: LayerPage<Extract<PageLayer, { name: Name }>> } = {
  reel: bind(
    () => import('@/phone/streaming/reels/reel-layer'),
    ({ layer, host }) => ({ id: layer.id, onBack: host.leave, onPlay: host.play }),
  ),
  saga: bind(
    () => import('@/phone/streaming/reels/saga-layer'),
    ({ layer, host }) => ({ id: layer.id, onBack: host.leave, onPlay: host.play }),
  ),
  // A series' own page lists them all.
  chapters: bind(
    () => import('@/phone/streaming/reels/saga-layer'),
    ({ layer, host }) => ({ id: layer.sagaId, onBack: host.leave, onPlay: host.play }),
  ),
  'reels-grid': bind(
    () => import('@/phone/streaming/reels/reel-grid'),
    ({ layer, host }) => ({
      kind: layer.kind,
      categoryId: layer.categoryId,
      onBack: host.leave,
      openReel: (id) => host.openDetail('reel', id),
      openSaga: (id) => host.openDetail('saga', id),
    }),
  ),
  'station-reruns': bind(() => import('@/phone/streaming/live/station-reruns'), stationPage),
  listings: bind(() => import('@/phone/streaming/live/station-listings'), stationPage),
  fixture: bind(
    () => import('@/phone/streaming/fixtures/fixture-layer'),
    ({ layer, host }) => ({ id: layer.id, onBack: host.leave, onPlay: host.play }),
  ),
  'sport-board': bind(
    () => import('@/phone/streaming/fixtures/sport-board-layer'),
    ({ layer, host }) => ({ sportId: layer.sportId, name: layer.sportName, onBack: host.leave, onPlay: host.play }),
  ),
  multiview: bind(
    () => import('@/phone/streaming/multiview/multiview-layer'),
    ({ layer, host }) => ({
      entry: layer.entry,
      onClose: host.leave,
      onOpenPlayer: (station) => host.playInstead(stationPlayRoute(station).showing),
    }),
    'picture',
  ),
  seats: bind(
    () => import('@/phone/streaming/settings/seats-page'),
    ({ host }) => ({ onBack: host.leave }),
  ),
  recruit: bind(
    () => import('@/phone/streaming/settings/recruit-page'),
    ({ host }) => ({ onBack: host.leave }),
  ),
  viewers: bind(
    () => import('@/phone/streaming/viewers/viewers-layer'),
    ({ layer, host }) => ({ start: layer.start, onExit: host.leave }),
  ),
  stashes: bind(
    () => import('@/phone/downloads/stash-shelf'),
    ({ host }) => ({ ...stashWays(host), onBack: host.leave }),
  ),
  'send-to-lounge': bind(
    () => import('@/phone/streaming/sign-in/lounge-layer'),
    ({ host }) => ({ onReturn: host.leave }),
  ),
};

export function layerPage(layer: PageLayer): LayerPage<PageLayer> {
  return LAYERS[layer.name] as LayerPage<PageLayer>;
}
