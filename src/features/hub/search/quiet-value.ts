import { useEffect, useState } from 'react';
import { FIND_SETTLE_MS } from './filters';

/** Follows a value once it has stayed the same for the delay; of a burst of changes only the last one arrives. */
export function useQuietValue<Value>(value: Value, delayMs = FIND_SETTLE_MS): Value {
  const [settled, setSettled] = useState(value);
  useEffect(() => {
    const timer = setTimeout(() => setSettled(() => value), delayMs);
    return () => clearTimeout(timer);
  }, [value, delayMs]);
  return settled;
}
