import type { ComponentProps, Ref } from 'react';
import type { TVFocusGuideView as NativeGuide, View as NativeView } from 'react-native';
import { View } from '../view';
import { useJoinedRef } from './joined-ref';
import { Inside, useGuide } from './react';
import type { Target } from './records';

/** Steers focus that enters it, and keeps focus inside where it is told to. */
export function TVFocusGuideView({
  enabled = true,
  focusable,
  autoFocus = false,
  destinations,
  trapFocusUp,
  trapFocusDown,
  trapFocusLeft,
  trapFocusRight,
  safePadding: _safePadding,
  style,
  children,
  ref,
  ...props
}: Omit<ComponentProps<typeof NativeGuide>, 'ref'> & { ref?: Ref<NativeView> }) {
  const { keep, inside } = useGuide({
    autoFocus: autoFocus && focusable !== false,
    destinations: destinations as Target[] | undefined,
    traps: { up: trapFocusUp, down: trapFocusDown, left: trapFocusLeft, right: trapFocusRight },
    closed: focusable === false,
  });
  return (
    <View {...props} ref={useJoinedRef(keep, ref)} style={[SMALLEST, style, !enabled && HIDDEN]}>
      <Inside place={inside}>{children}</Inside>
    </View>
  );
}

/** An empty guide still has a place that an arrow can find. */
const SMALLEST = { minWidth: 1, minHeight: 1 };
const HIDDEN = { display: 'none' } as const;
