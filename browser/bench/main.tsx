import { drawBarePage } from './bare-page';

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
// The focus engine takes every key, so the bare page must not even load it.
else void import('./television-pages').then(({ drawTelevisionPage }) => drawTelevisionPage(root, page));
