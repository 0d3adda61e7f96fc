import { type CoreTexts, EN } from './core/en';
import { ES } from './core/es';
import { PT } from './core/pt';
import { RU } from './core/ru';

/** The texts that must be there before the service has answered: start, sign-in, pairing, cameras and faults. */
export const CORE_TEXTS: Readonly<Record<'en' | 'ru' | 'es' | 'pt', CoreTexts>> = { en: EN, ru: RU, es: ES, pt: PT };
