import type { BoundPage } from '@/shell/late-page';
import type { SightHost, SightLayer } from './host.types';

type LayerPage<Layer> = BoundPage<{ layer: Layer; host: SightHost }, object>;

/** Null while a page is still to come: nothing opens it. A row imports nothing that draws. */
export const SIGHT_LAYERS: {
  readonly [Name in SightLayer['name']]: LayerPage<Extract<SightLayer, { name: Name }>> | null;
} = {
  sight: null,
  'sight-prefs': null,
  'new-sight': null,
  health: null,
  snapshots: null,
  snapshot: null,
  clip: null,
  'send-to-lounge': null,
};

export function sightLayerPage(layer: SightLayer): LayerPage<SightLayer> | null {
  return SIGHT_LAYERS[layer.name] as LayerPage<SightLayer> | null;
}
