import { useCallback, useState } from 'react';

/** A value that belongs to a key: it isn't seen while another key holds, and is there again when its key returns. */
export function useKeptState<Value>(key: string, start: Value): [Value, (value: Value) => void] {
  const [kept, setKept] = useState({ key, value: start });
  const keep = useCallback((value: Value) => setKept({ key, value }), [key]);
  return [kept.key === key ? kept.value : start, keep];
}
