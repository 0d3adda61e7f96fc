import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { connect } from 'node:net';
import { networkInterfaces, tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { serveApplication } from './application.mjs';

const outside = Object.values(networkInterfaces())
  .flat()
  .find((address) => address && !address.internal && address.family === 'IPv4');

const reached = (port: number, host: string) =>
  new Promise((done) => {
    const socket = connect(port, host, () => done(true));
    socket.on('error', () => done(false)).on('connect', () => socket.destroy());
  });

test.skipIf(!outside)('page and service can be reached from this machine, and from no other', async () => {
  const outDir = await mkdtemp(join(tmpdir(), 'page-'));
  await writeFile(join(outDir, 'index.html'), 'The page');
  const { address, close } = await serveApplication({ outDir });
  try {
    const read = async (path: string) => (await fetch(address + path)).text();
    expect(await read('')).toContain('The page');
    expect(JSON.parse(await read('~backend.demo.test/api/translations'))).toHaveProperty('translations');
    const port = Number(new URL(address).port);
    expect([await reached(port, '127.0.0.1'), await reached(port, outside?.address ?? '')]).toEqual([true, false]);
  } finally {
    await close();
    await rm(outDir, { recursive: true });
  }
});
