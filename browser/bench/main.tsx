import { drawBarePage } from './bare-page';

const root = document.getElementById('root') as HTMLElement;
const page = location.hash.slice(1);
if (page === 'bare') drawBarePage(root);
else if (page === 'player') void import('./bare-player').then(({ drawBarePlayer }) => drawBarePlayer(root));
else if (page.startsWith('guide')) void drawGuide(page === 'guide-pages');
// The focus engine takes every key, so the bare page must not even load it.
else void import('./television-pages').then(({ drawTelevisionPage }) => drawTelevisionPage(root, page));

async function drawGuide(paged: boolean): Promise<void> {
  const [{ installDevice }, { boot }] = await Promise.all([import('@/device'), import('../device')]);
  installDevice(await boot());
  // What it shows reads the device while it loads.
  const { drawGuidePage } = await import('./guide-page');
  await drawGuidePage(root, paged);
}
