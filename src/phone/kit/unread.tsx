import { type ReactNode, useEffect, useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { holdModal, UNREAD_MS } from '@/kit';

interface UnreadProps {
  /** Whether it comes up by itself now. */
  unasked?: boolean;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/**
 * What comes up by itself takes no press in its first moment: the finger was on its way to what lay there before. While
 * it is read, nothing else starts by itself.
 */
export function Unread({ unasked = true, style, children }: UnreadProps) {
  const [unread, setUnread] = useState(unasked);
  useEffect(() => {
    const read = setTimeout(() => setUnread(false), UNREAD_MS);
    return () => clearTimeout(read);
  }, []);
  useEffect(() => (unasked ? holdModal() : undefined), [unasked]);
  return (
    <View style={style} pointerEvents={unread ? 'box-only' : 'auto'} accessibilityState={{ disabled: unread }}>
      {children}
    </View>
  );
}
