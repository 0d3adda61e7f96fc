import { StyleSheet } from 'react-native';
import { useTexts } from '@/foundation';
import { Focusable, type Palette, Rule, StyledText, usePalette, usePaletteStyles } from '@/kit';
import { GroupPanel, usePanelPresses } from '@/lounge';
import { type TileMenuFacts, type TileMenuKey, tileMenuKeys, tileMenuWord } from './menu-rules';

interface TileMenuProps {
  title: string;
  /** What is on now. */
  subtitle: string | null;
  facts: TileMenuFacts;
  onSelect: (key: TileMenuKey) => void;
  onClose: () => void;
}

/** What can be done with one tile; the sound, which belongs to all, stands apart. */
export function TileMenu({ title, subtitle, facts, onSelect, onClose }: TileMenuProps) {
  const t = useTexts();
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const { real } = usePanelPresses(true, onClose);
  const row = (key: TileMenuKey, first: boolean) => {
    const label = t(tileMenuWord(key, facts));
    return (
      <Focusable
        key={key}
        hasTVPreferredFocus={first}
        onPress={real(() => onSelect(key))}
        accessibilityRole="button"
        accessibilityLabel={label}
        style={styles.row}
        focusedStyle={styles.rowFocused}
      >
        <StyledText variant="heading" numberOfLines={1} color={key === 'remove' ? colors.error : undefined}>
          {label}
        </StyledText>
      </Focusable>
    );
  };
  const keys = tileMenuKeys(facts).filter((key) => key !== 'mute');
  return (
    <GroupPanel visible atEdge title={title} onClose={onClose} style={styles.panel}>
      {subtitle ? (
        <StyledText muted numberOfLines={1}>
          {subtitle}
        </StyledText>
      ) : null}
      {keys.map((key, place) => row(key, place === 0))}
      <Rule />
      {row('mute', false)}
    </GroupPanel>
  );
}

const makeStyles = ({ colors, radius, spacing }: Palette) =>
  StyleSheet.create({
    panel: { width: '32%', height: '100%', justifyContent: 'center', gap: spacing(2) },
    row: { paddingHorizontal: spacing(4), paddingVertical: spacing(3), borderRadius: radius.snug },
    rowFocused: { backgroundColor: colors.primaryWash },
  });
