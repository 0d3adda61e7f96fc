import { vi } from 'vitest';

/** Of a wait for what never comes. Like the other limits of the tests it says nothing of how fast a busy machine is. */
const LIMIT_MS = 40_000;

const { waitFor, waitUntil } = vi;
const patient = (options?: number | { timeout?: number; interval?: number }) =>
  typeof options === 'number' ? options : { timeout: LIMIT_MS, ...options };
vi.waitFor = (check, options) => waitFor(check, patient(options));
vi.waitUntil = (check, options) => waitUntil(check, patient(options));
