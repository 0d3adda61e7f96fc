import { rmSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { installPackages } from './packages.mjs';
import { EMBEDDED_SITE } from './site.mjs';

const file = (path) => fileURLToPath(new URL(`../${path}`, import.meta.url));
const PAGE = file(`.cache/pictures-${process.pid}`);
/** Posters have come by then, and what moves has come to rest. */
const REST_MS = 4000;

installPackages();
// README.md shows the embedded service, whichever the brand names.
process.env.SITE_URL = EMBEDDED_SITE;
const [{ runnerImport }, { installChromium }, { buildPage }] = await Promise.all([
  import('vite'),
  import('./chromium.mjs'),
  import('./application.mjs'),
]);

async function journeyTool(path) {
  return (await runnerImport(file(`journeys/${path}`), { configFile: false, logLevel: 'error' })).module;
}

async function shoot(device, name) {
  await device.sees('Recent channels');
  await device.page.waitForTimeout(REST_MS);
  await device.page.screenshot({ path: file(`docs/${name}.jpg`), type: 'jpeg', quality: 82 });
  console.log(`docs/${name}.jpg is taken.`);
}

if (!installChromium()) process.exit(1);
await buildPage(PAGE);
const [{ switchOn }, { switchOnPhone }] = await Promise.all([journeyTool('television.ts'), journeyTool('phone.ts')]);

const television = await switchOn({ outDir: PAGE });
await television.page.setViewportSize({ width: 1280, height: 720 });
await television.signIn();
await television.reaches('Home');
await television.press('ArrowRight');
await shoot(television, 'television');

const phone = await switchOnPhone({ beside: television });
await phone.signIn();
await shoot(phone, 'phone');

await phone.switchOff();
await television.switchOff();
rmSync(PAGE, { recursive: true });
process.exit(0);
