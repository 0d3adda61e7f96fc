import type { StyleProp, TextStyle } from 'react-native';
import { StyledText } from '@/kit';

/** What two lines of large letters take. */
const SHORT_NAME = 22;
const SHORT_WORD = 12;

/** A channel's name in place of its logo, in letters small enough to be read whole. */
export function Nameplate({ name, style }: { name: string; style?: StyleProp<TextStyle> }) {
  const isShort = name.length <= SHORT_NAME && name.split(' ').every(({ length }) => length <= SHORT_WORD);
  return (
    <StyledText
      variant={isShort ? 'heading' : 'caption'}
      numberOfLines={isShort ? 2 : 3}
      style={[{ fontWeight: '700' }, style]}
    >
      {name}
    </StyledText>
  );
}
