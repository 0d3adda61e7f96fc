import { useState } from 'react';

/** Whether focus is on an element that shows it by its own colours; the callbacks run once it knows. */
export function useLit<Event extends unknown[]>(
  onFocus?: ((...event: Event) => void) | null,
  onBlur?: ((...event: Event) => void) | null,
): { lit: boolean; follow: { onFocus: (...event: Event) => void; onBlur: (...event: Event) => void } } {
  const [lit, setLit] = useState(false);
  const follow = {
    onFocus: (...event: Event) => {
      setLit(true);
      onFocus?.(...event);
    },
    onBlur: (...event: Event) => {
      setLit(false);
      onBlur?.(...event);
    },
  };
  return { lit, follow };
}
