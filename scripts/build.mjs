import { installPackages } from './packages.mjs';
import { isEmbedded, serviceSiteOrEnd } from './site.mjs';

const site = serviceSiteOrEnd();
installPackages();
const { buildPage } = await import('./application.mjs');

const [folder] = process.argv.slice(2);
await buildPage(folder);
console.log(
  isEmbedded(site)
    ? 'dist/ is written, but its service is the embedded one, which only npm start brings along.'
    : `dist/ is written: files for the root of an origin of its own. They speak to ${site}.`,
);
