import type { Device } from '@/device';

/** What brand.json held when the page was built. */
export const brand: Device['config'] = import.meta.env.BRAND;
