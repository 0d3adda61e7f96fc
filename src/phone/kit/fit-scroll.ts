import type { ScrollViewProps } from 'react-native';

/** A page of fields that scrolls only when it doesn't fit. Its own settings come after these. */
export const fitScroll = {
  alwaysBounceVertical: false,
  bounces: false,
  overScrollMode: 'never',
  keyboardShouldPersistTaps: 'handled',
} as const satisfies ScrollViewProps;
