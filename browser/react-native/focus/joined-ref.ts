import { type Ref, useMemo } from 'react';

type Keep = (element: HTMLElement | null) => void;

/** One ref for the engine and for the caller. */
export function useJoinedRef(keep: Keep, ref: Ref<never> | Ref<unknown> | undefined): Keep {
  return useMemo(() => {
    if (!ref) return keep;
    return (element) => {
      keep(element);
      if (typeof ref === 'function') {
        (ref as Keep)(element);
      } else {
        (ref as { current: unknown }).current = element;
      }
    };
  }, [keep, ref]);
}
