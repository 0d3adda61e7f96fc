import { device } from '@/device';
import { getAppPersona } from '@/foundation';

/** A page for a thorough test of the line. */
export const detailedTestUrl = (): string => device().config.SPEED_TEST_URL || getAppPersona().siteUrl;
