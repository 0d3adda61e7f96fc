import { useState } from 'react';

/** Whether the remote is on an element that shows it by its own colours; the callbacks run once it knows. */
export function useLit(
  onFocus?: () => void,
  onBlur?: () => void,
): { lit: boolean; follow: { onFocus: () => void; onBlur: () => void } } {
  const [lit, setLit] = useState(false);
  const follow = {
    onFocus: () => {
      setLit(true);
      onFocus?.();
    },
    onBlur: () => {
      setLit(false);
      onBlur?.();
    },
  };
  return { lit, follow };
}
