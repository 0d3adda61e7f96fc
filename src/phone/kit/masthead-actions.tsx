import { StyleSheet } from 'react-native';
import { Focusable, Icon, type IconName, type Palette, StyledText, usePalette, usePaletteStyles } from '@/kit';

export interface MastheadAction {
  key: string;
  icon: IconName;
  text?: string;
  active?: boolean;
  onPress: () => void;
  accessibilityLabel: string;
}

function makeStyles({ spacing }: Palette) {
  return StyleSheet.create({
    action: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing(1),
      marginLeft: spacing(3),
      padding: spacing(1),
    },
  });
}

/** What can be done on a page, at the end of its head. */
export function MastheadActions({ actions }: { actions: readonly MastheadAction[] }) {
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  return actions.map(({ key, icon, text, active = false, onPress, accessibilityLabel }) => {
    const ink = active ? colors.accent : colors.textPrimary;
    return (
      <Focusable
        key={key}
        style={styles.action}
        hitSlop={8}
        accessibilityRole="button"
        accessibilityLabel={accessibilityLabel}
        accessibilityState={{ selected: active }}
        onPress={onPress}
      >
        <Icon name={icon} size={22} color={ink} />
        {text ? (
          <StyledText variant="label" numberOfLines={1} color={ink}>
            {text}
          </StyledText>
        ) : null}
      </Focusable>
    );
  });
}
