import { drawBarePage } from './bare-page';

const root = document.getElementById('root') as HTMLElement;
const page = location.hash.slice(1);
if (page === 'bare') drawBarePage(root);
else if (page === 'player') void import('./bare-player').then(({ drawBarePlayer }) => drawBarePlayer(root));
// The focus engine takes every key, so the bare page must not even load it.
else void import('./television-pages').then(({ drawTelevisionPage }) => drawTelevisionPage(root, page));
