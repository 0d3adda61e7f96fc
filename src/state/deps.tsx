import { createContext, type ReactNode, useContext } from 'react';
import type { AppPersona, FaultNotifier, FixedRemoteSetup, WireAgent } from '@/foundation';
import type { QueryClient } from './query/cache';
import type { VisitLedger } from './session/ledger';
import type { Vault } from './session/vault';

/** The services of the process, built once by the composition root. */
export interface Deps {
  client: WireAgent;
  session: VisitLedger;
  storage: Vault;
  queryClient: QueryClient;
  reporter: FaultNotifier;
  config: FixedRemoteSetup;
  brand: AppPersona;
}

const DepsContext = createContext<Deps | null>(null);

export function DepsProvider({ services, children }: { services: Deps; children?: ReactNode }) {
  return <DepsContext.Provider value={services}>{children}</DepsContext.Provider>;
}

export function useDeps(): Deps {
  const services = useContext(DepsContext);
  if (!services) throw new Error('useDeps must be used within <DepsProvider>');
  return services;
}

export function useApiAgent(): WireAgent {
  return useDeps().client;
}

export function useNotifier(): FaultNotifier {
  return useDeps().reporter;
}
