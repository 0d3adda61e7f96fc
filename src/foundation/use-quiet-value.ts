import { useEffect, useState } from 'react';

/** Follows a value once it has stayed the same for the delay; of a burst of changes only the last one arrives. */
export function useQuietValue<Value>(value: Value, delayMs: number): Value {
  const [settled, setSettled] = useState(value);
  useEffect(() => {
    const timer = setTimeout(() => setSettled(() => value), delayMs);
    return () => clearTimeout(timer);
  }, [value, delayMs]);
  return settled;
}
