import { type ComponentType, createElement, isValidElement, type ReactElement } from 'react';

/** Headers, footers and their like may be given as an element or as a component. */
export type Slot = ComponentType<object> | ReactElement | null | undefined;

export function drawn(slot: Slot, props: object = {}): ReactElement | null {
  if (!slot || isValidElement(slot)) return slot ?? null;
  return createElement(slot, props);
}
