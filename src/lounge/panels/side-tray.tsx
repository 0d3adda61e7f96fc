import { Fragment } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { Focusable } from '@/kit/controls/focusable';
import { useLit } from '@/kit/controls/lit';
import { Icon } from '@/kit/icons/icon';
import { type Palette, usePalette, usePaletteStyles } from '@/kit/palette/palette';
import { StyledText } from '@/kit/text/styled-text';
import { GroupPanel, PanelGroupTitle, usePanelPresses } from './modal-panel';
import { type TrayGroup, type TrayRowMode, trayRowMode, trayRowOn, trayShowsReset } from './side-tray-rules';

export const SIDE_TRAY_WIDTH = 520;

/** Groups of options at the right edge of the screen; the owner holds what is chosen. */
export function LoungeSideTray({
  visible,
  title,
  groups,
  onClose,
}: {
  visible: boolean;
  title: string;
  groups: readonly TrayGroup[];
  onClose: () => void;
}) {
  const styles = usePaletteStyles(makeStyles);
  const { real } = usePanelPresses(visible, onClose);
  return (
    <GroupPanel visible={visible} title={title} onClose={onClose} atEdge style={styles.tray}>
      <ScrollView showsVerticalScrollIndicator={false}>
        {groups.map((group, place) => (
          <Fragment key={group.id}>
            <PanelGroupTitle>{group.title}</PanelGroupTitle>
            {trayShowsReset(group) ? (
              <TrayRow
                label={group.resetLabel ?? ''}
                mode="action"
                on={false}
                onPress={real(() => group.onResetAll?.())}
                styles={styles}
              />
            ) : null}
            {group.options.map((option, index) => (
              <TrayRow
                key={`${group.id}-${option.key}`}
                label={option.label}
                mode={trayRowMode(group)}
                on={trayRowOn(group, option.key)}
                preferred={place === 0 && index === 0}
                onPress={real(() => group.onSelect(option.key))}
                styles={styles}
              />
            ))}
          </Fragment>
        ))}
      </ScrollView>
    </GroupPanel>
  );
}

function TrayRow({
  label,
  mode,
  on,
  preferred = false,
  onPress,
  styles,
}: {
  label: string;
  mode: TrayRowMode;
  on: boolean;
  preferred?: boolean;
  onPress: () => void;
  styles: ReturnType<typeof makeStyles>;
}) {
  const { colors, typography } = usePalette();
  const { lit, follow } = useLit();
  const chosen = mode === 'radio' && on;
  const mark = lit ? colors.onAccent : colors.primary;
  const ink = lit ? colors.onAccent : chosen ? colors.primary : colors.textPrimary;
  return (
    <Focusable
      ring={false}
      hasTVPreferredFocus={preferred}
      {...follow}
      onPress={onPress}
      accessibilityRole="button"
      accessibilityLabel={label}
      accessibilityState={{ selected: on }}
      style={styles.row}
      focusedStyle={styles.rowFocused}
    >
      {mode === 'check' ? (
        <View
          style={[
            styles.box,
            on
              ? { backgroundColor: mark, borderColor: mark }
              : { borderColor: lit ? colors.onAccent : colors.textSecondary },
          ]}
        >
          {on ? <Icon name="check" size={18} color={lit ? colors.accent : colors.onPrimary} /> : null}
        </View>
      ) : null}
      <StyledText numberOfLines={1} color={ink} style={chosen ? styles.labelChosen : styles.label}>
        {label}
      </StyledText>
      {chosen ? <Icon name="check" size={typography.body.fontSize} color={mark} /> : null}
    </Focusable>
  );
}

function makeStyles({ colors, spacing, radius }: Palette) {
  return StyleSheet.create({
    tray: { width: SIDE_TRAY_WIDTH, height: '100%' },
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing(3),
      padding: spacing(3),
      borderRadius: radius.snug,
    },
    rowFocused: { backgroundColor: colors.accent },
    box: { width: 26, height: 26, borderWidth: 2, alignItems: 'center', justifyContent: 'center' },
    label: { flex: 1, fontWeight: '500' },
    labelChosen: { flex: 1, fontWeight: '700' },
  });
}
