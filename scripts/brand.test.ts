import { spawnSync } from 'node:child_process';
import { afterEach, expect, test, vi } from 'vitest';

afterEach(() => {
  vi.unstubAllEnvs();
  vi.resetModules();
});

const SITES = [
  ['https://own.example', 'https://own.example'],
  [' https://own.example/tv/ ', 'https://own.example'],
  ['HTTPS://Own.Example:8443/?lang=en', 'https://own.example:8443'],
  ['https://demo.test/', 'https://demo.test'],
  ['own.example', 'refused'],
  ['demo.test', 'refused'],
  // The password would be sent in the clear.
  ['http://own.example', 'refused'],
  ['https://192.168.1.20', 'refused'],
  [' ', 'refused'],
] as const;

test.each(SITES)('a site written as "%s": %s', async (given, site) => {
  vi.stubEnv('SITE_URL', given);
  if (site !== 'refused') {
    const { define } = await import('../vite.config');
    expect(define['import.meta.env.SITE_URL']).toBe(JSON.stringify(site));
    return;
  }
  const { status, stderr } = spawnSync(process.execPath, ['scripts/build.mjs', '.cache/no-site'], { encoding: 'utf8' });
  expect(status).toBe(1);
  expect(stderr).toMatch(/^SITE_URL must be the https address .+\n$/);
});

test.each([
  [{}, '', '#000000'],
  [
    { APP_DISPLAY_NAME: 'Salt & "Sea" <TV>', COLOR_BACKGROUND: '#102030' },
    'Salt &#38; &#34;Sea&#34; &#60;TV&#62;',
    '#102030',
  ],
])(
  'before any script runs, the page of the brand %j is called "%s" and has the colour %s',
  async (brand, name, ground) => {
    vi.doMock('../brand.json', () => ({ default: brand }));
    const { define } = (await import('../vite.config')).pageOptions('production', 'television');
    expect(define).toMatchObject({
      'import.meta.env.BRAND_NAME': JSON.stringify(name),
      'import.meta.env.BRAND_GROUND': JSON.stringify(ground),
    });
  },
);
