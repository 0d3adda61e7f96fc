import { useEffect, useRef } from 'react';
import type { HWEvent } from 'react-native';
import { Emitter, type Subscription } from '../emitter';

const events = new Emitter<[HWEvent]>();

export const sendTVEvent = (eventType: string, eventKeyAction: 0 | 1) => events.emit({ eventType, eventKeyAction });

export const TVEventHandler = {
  addListener: (call: (event: HWEvent) => void): Subscription => events.add(call),
};

export function useTVEventHandler(call: (event: HWEvent) => void): void {
  const latest = useRef(call);
  latest.current = call;
  useEffect(() => {
    const listener = events.add((event) => latest.current(event));
    return () => listener.remove();
  }, []);
}
