import { Fragment, memo, type ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { usePalette } from '@/kit/palette/palette';
import { StyledText } from '@/kit/text/styled-text';

/** Facts of a title in a row, with separators between them and badges at the end. */
export const LoungeMetaLine = memo(function LoungeMetaLine({
  parts,
  badges,
  separator,
  style,
}: {
  parts?: readonly string[];
  badges?: ReactNode;
  separator: string;
  style?: StyleProp<ViewStyle>;
}) {
  const { spacing } = usePalette();
  if (!parts?.length && !badges) return null;
  return (
    <View style={[styles.line, style]}>
      {parts?.map((part, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the same fact may stand twice
        <Fragment key={index}>
          {index > 0 ? (
            <StyledText muted style={{ marginHorizontal: spacing(2) }}>
              {separator}
            </StyledText>
          ) : null}
          <StyledText muted>{part}</StyledText>
        </Fragment>
      ))}
      {badges ? <View style={{ marginLeft: spacing(2) }}>{badges}</View> : null}
    </View>
  );
});

const styles = StyleSheet.create({ line: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center' } });
