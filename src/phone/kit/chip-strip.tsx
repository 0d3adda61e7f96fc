import { ScrollView, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { type Palette, usePaletteStyles } from '@/kit';
import { useChosenInView } from './chosen-in-view';
import { PillChip } from './pill-chip';

interface ChipStripProps<Key extends string> {
  options: readonly { key: Key; label: string }[];
  value: Key | null;
  onChange: (key: Key) => void;
  style?: StyleProp<ViewStyle>;
}

function makeStyles({ spacing }: Palette) {
  return StyleSheet.create({
    strip: { flexGrow: 0, flexShrink: 0 },
    content: { gap: spacing(2), paddingHorizontal: spacing(4), paddingVertical: spacing(1) },
  });
}

/** One choice out of a row of chips; the keyboard may stay up meanwhile. */
export function ChipStrip<Key extends string>({ options, value, onChange, style }: ChipStripProps<Key>) {
  const styles = usePaletteStyles(makeStyles);
  const { ref, scroll, place } = useChosenInView(value);
  return (
    <ScrollView
      ref={ref}
      {...scroll}
      horizontal
      style={[styles.strip, style]}
      contentContainerStyle={styles.content}
      showsHorizontalScrollIndicator={false}
      keyboardShouldPersistTaps="always"
    >
      {options.map(({ key, label }) => (
        <View key={key} {...place(key)}>
          <PillChip label={label} selected={key === value} onPress={() => onChange(key)} />
        </View>
      ))}
    </ScrollView>
  );
}
