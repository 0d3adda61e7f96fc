import { createContext } from 'react';
import type { BackGuard } from '@/lounge';

/** The host's holder for the back function of the page in front; null outside of the camera mode. */
export const BackGuardContext = createContext<BackGuard | null>(null);
