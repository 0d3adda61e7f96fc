/** Builds the application's page, and others of `browser/`, into a folder; `dist` when none is named. */
export function buildPage(outDir?: string, ...others: string[]): Promise<void>;

/** Serves the page on a port of the loopback address, and the embedded service with it if the page speaks to that one. */
export function serveApplication(options?: {
  /** 0, the default, takes any free one. */
  port?: number;
  /** Serves the sources with live reloading instead of the built page. */
  live?: boolean;
  /** The folder of the built page. */
  outDir?: string;
}): Promise<{ address: string; close(): Promise<void> }>;
