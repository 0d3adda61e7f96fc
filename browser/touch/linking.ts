import { Linking as PageLinking } from 'react-native-web';
import type { Device } from '@/device';
import brand from '../../brand.json';

const { DEEPLINK_SCHEME }: Device['config'] = brand;

/** A page is opened by its own address: what stands behind `/phone/?` stands for a link of the brand's. */
function openingLink(): string | null {
  if (typeof location === 'undefined' || !location.search || !DEEPLINK_SCHEME) return null;
  const { pathname, search } = location;
  // A token that signs somebody in is no sight for the address bar, nor for the browser's history.
  if (new URLSearchParams(search).has('loginToken')) history.replaceState(history.state, '', pathname);
  return `${DEEPLINK_SCHEME}://open${search}`;
}

const opening = openingLink();

export const Linking = Object.assign(Object.create(PageLinking) as typeof PageLinking, {
  getInitialURL: async () => opening,
});
