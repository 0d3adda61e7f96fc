import { Linking as PageLinking } from 'react-native-web';
import { device } from '@/device';

/** What stands behind `/phone/?`. A token that signs somebody in is no sight for the address bar, nor for the history. */
function takeQuestion(): string {
  if (typeof location === 'undefined') return '';
  const { pathname, search } = location;
  if (new URLSearchParams(search).has('loginToken')) history.replaceState(history.state, '', pathname);
  return search;
}

const question = takeQuestion();

/** A page is opened by its own address, which stands for a link of the brand's. */
export const Linking = Object.assign(Object.create(PageLinking) as typeof PageLinking, {
  getInitialURL: async () => (question ? `${device().config.DEEPLINK_SCHEME}://open${question}` : null),
});
