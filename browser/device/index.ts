import type { Device } from '@/device';
import brand from '../../brand.json';
import { video } from '../video';
import { Database } from './database';
import { send } from './http';
import { lineMeter } from './line-meter';
import { openLink, packageInstaller } from './package-installer';
import { pictures } from './pictures';
import { QrCode } from './qr-code';
import { secretStore, valueStore } from './stores';
import { bestLanguage, crashReporter, systemLog, televisionFacts, watchMemoryTrim, watchNetwork } from './television';

const UID_SLOT = 'device-uid';

/** Fills the record of the device; it waits only for the id that stays the same over restarts. */
export async function boot(): Promise<Device> {
  const config: Device['config'] = brand;
  const values = new Database('television');
  return {
    config,
    isTelevision: () => true,
    facts: televisionFacts(await stableId(values)),
    bestLanguage: (among) => bestLanguage(among),
    store: valueStore(values),
    secrets: secretStore(new Database('television-secrets')),
    send,
    watchNetwork,
    watchMemoryTrim,
    crash: crashReporter(config.CRASH_PROJECT_ID),
    systemLog,
    pictures,
    QrCode,
    meter: lineMeter(),
    packages: packageInstaller(),
    openLink,
    video,
  };
}

async function stableId(values: Database): Promise<string> {
  const fresh = crypto.randomUUID();
  try {
    return await values.getOrKeep(UID_SLOT, fresh);
  } catch {
    // Without storage the application still runs; nothing else outlives this page either.
    return fresh;
  }
}
