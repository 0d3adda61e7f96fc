/** The made-up site; the client's build configuration names it as `https://demo.test`. Tests let it play another. */
export const SITE = process.env.DEMO_SITE ?? 'demo.test';

export const HOSTS = {
  backend: `backend.${SITE}`,
  api: `api.${SITE}`,
  storage: `storage.${SITE}`,
  proxy: `proxy.${SITE}`,
  updater: `updater.${SITE}`,
  play: `play.${SITE}`,
  /** A second stream host, for titles that move or fail. */
  spare: `spare.${SITE}`,
} as const;

export type HostKind = keyof typeof HOSTS;

export function hostKind(host: string): HostKind | null {
  const name = host.toLowerCase();
  for (const [kind, known] of Object.entries(HOSTS)) if (known === name) return kind as HostKind;
  return null;
}

/** The address of a stored picture as records carry it; the client turns it into one of the width it draws. */
export function picture(path: string): string {
  return `https://${HOSTS.storage}/${path}`;
}
