import type { Device } from '@/device';
import written from '../../brand.json';

/** What the brand sets, each value as a text: the build sees to that. */
export const brand: Device['config'] = written;
