import { type RefObject, useRef } from 'react';

/** What the newest draw gave, for effects and steady handlers that must not change with it. */
export function useLatest<Value>(value: Value): Readonly<RefObject<Value>> {
  const holder = useRef(value);
  holder.current = value;
  return holder;
}
