/** The files that are there, or on their way. */
const fetched = new Map<string, Promise<void>>();

async function fetchFile(file: string): Promise<void> {
  const href = import.meta.env.BASE_URL + file;
  const reply = await fetch(href);
  if (!reply.ok) throw new Error(`${reply.status} for ${file}`);
  await reply.blob();
  // The browser reads it while the others are still on their way.
  document.head.append(Object.assign(document.createElement('link'), { rel: 'modulepreload', href }));
}

function fetchOnce(file: string): Promise<void> {
  const fetching =
    fetched.get(file) ??
    fetchFile(file).catch((fault) => {
      fetched.delete(file);
      throw fault;
    });
  fetched.set(file, fetching);
  return fetching;
}

/**
 * Stands in for the bundler's own loader, under its name: each `import()` goes through it, with the files that it needs.
 * Older browsers, Chromium up to 138 among them, never ask again for a script that failed once, as long as the page is
 * open. So none is imported before it is there, in the browser's cache. Who needs a style sheet late loads it by its
 * address.
 */
export async function __vitePreload<Part>(load: () => Promise<Part>, files: string[] = []): Promise<Part> {
  await Promise.all(files.map(fetchOnce));
  return load();
}
