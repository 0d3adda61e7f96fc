import { createRoot } from 'react-dom/client';
import { Stage } from '../react-native/stage';
import { drawBarePage } from './bare-page';
import { CardRail, ManyRails } from './television-pages';

declare global {
  /** Milliseconds from each key event to the message that its next frame posted. */
  var presses: number[];
}

globalThis.presses = [];

window.addEventListener(
  'keydown',
  ({ timeStamp }) => {
    requestAnimationFrame(() => {
      const { port1, port2 } = new MessageChannel();
      port1.onmessage = () => presses.push(performance.now() - timeStamp);
      port2.postMessage(null);
    });
  },
  true,
);

const root = document.getElementById('root') as HTMLElement;
const page = location.hash.slice(1);
if (page === 'bare') drawBarePage(root);
else createRoot(root).render(<Stage>{page === 'rail' ? <CardRail /> : <ManyRails />}</Stage>);
