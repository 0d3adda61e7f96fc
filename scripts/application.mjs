import { fileURLToPath } from 'node:url';
import { build, createServer, preview, runnerImport } from 'vite';
import { isEmbedded, serviceSite } from './site.mjs';

const CONFIG = fileURLToPath(new URL('../vite.config.ts', import.meta.url));
/** The embedded service. It exports `handle(request, response)`, which answers true for a `/~host/…` address. */
const SERVICE = fileURLToPath(new URL('../demo/server.ts', import.meta.url));

/** Puts the embedded service, if there is one, and the request that only a server can grant before the page's files. */
function withService(loadService) {
  const answer = async (request, response, next) => {
    try {
      if (request.method === 'POST' && request.url === '/clear-cache') {
        response.writeHead(204, { 'clear-site-data': '"cache"' }).end();
        return;
      }
      const service = await loadService();
      if (!(await service?.handle(request, response))) next();
    } catch (error) {
      next(error);
    }
  };
  const use = (server) => {
    server.middlewares.use(answer);
  };
  return { name: 'embedded-service', configureServer: use, configurePreviewServer: use };
}

const pageConfig = (outDir) => ({ configFile: CONFIG, logLevel: 'error', ...(outDir && { build: { outDir } }) });

/** Builds the application's page, and others of `browser/`, into a folder; `dist` when none is named. */
export async function buildPage(outDir, ...others) {
  const config = pageConfig(outDir);
  const input = ['index.html', ...others].map((page) => fileURLToPath(new URL(`../browser/${page}`, import.meta.url)));
  await build({ ...config, build: { ...config.build, rolldownOptions: { input } } });
}

/**
 * Serves the page on a port of the loopback address, and the embedded service with it if the page speaks to that one;
 * port 0 takes any free one. With `live` the sources are served as they are and reload when they change, else the built
 * page in `outDir` is.
 */
export async function serveApplication({ port = 0, live = false, outDir } = {}) {
  const shared = pageConfig(outDir);
  const embedded = isEmbedded(serviceSite());
  const where = { host: '127.0.0.1', port, strictPort: port !== 0 };
  let server;
  if (live) {
    const loadService = () => (embedded ? server.ssrLoadModule(SERVICE) : null);
    server = await createServer({ ...shared, server: where, plugins: [withService(loadService)] });
    await server.listen();
  } else {
    const loaded = embedded ? await runnerImport(SERVICE, { configFile: false, logLevel: 'error' }) : null;
    server = await preview({ ...shared, preview: where, plugins: [withService(() => loaded?.module)] });
  }
  return { address: `http://localhost:${server.httpServer.address().port}/`, close: () => server.close() };
}
