import { useEffect } from 'react';
import { StyleSheet, useTVEventHandler } from 'react-native';
import { useLatest } from '@/foundation/use-latest';
import { Focusable } from '@/kit/controls/focusable';
import { Icon } from '@/kit/icons/icon';
import { Rule, TickBox } from '@/kit/pages/display-widgets';
import { type Palette, usePalette, usePaletteStyles } from '@/kit/palette/palette';
import { StyledText } from '@/kit/text/styled-text';
import { raiseLoungeLayer } from '../focus/layers';
import { useEntryScroll } from '../focus/modal-entry';
import { ModalPanel, PanelRows } from './modal-panel';

/** Whatever the language's direction. A browser's style sheets refuse it, a plain style doesn't. */
const LEFT_TO_RIGHT = { direction: 'ltr' } as const;

export interface SelectOption {
  key: string;
  label: string;
}

export interface LoungeSelectLayerProps {
  visible: boolean;
  title: string;
  options: readonly SelectOption[];
  selectedKey: string;
  onSelect?: (key: string) => void;
  onClose: () => void;
  ticked?: ReadonlySet<string>;
  /** With it each option has a tick of its own. */
  onToggle?: (key: string) => void;
}

/** A plain list of options, one chosen or many ticked. */
export function LoungeSelectLayer({
  visible,
  title,
  options,
  selectedKey,
  onSelect,
  onClose,
  ticked,
  onToggle,
}: LoungeSelectLayerProps) {
  const { colors, typography } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const { scrollRef, onTargetLayout } = useEntryScroll(visible);
  const latest = useLatest({ visible, onClose });

  useEffect(() => {
    if (!visible) return undefined;
    raiseLoungeLayer(true);
    return () => raiseLoungeLayer(false);
  }, [visible]);
  useTVEventHandler((event) => {
    const closes = event.eventType === 'back' || event.eventType === 'menu';
    if (closes && latest.current.visible) latest.current.onClose();
  });

  const target = options.some((option) => option.key === selectedKey) ? selectedKey : options[0]?.key;
  return (
    <ModalPanel visible={visible} onClose={onClose} style={[styles.panel, LEFT_TO_RIGHT]}>
      <StyledText variant="overline" numberOfLines={1} style={styles.title}>
        {title}
      </StyledText>
      <Rule />
      <PanelRows ref={scrollRef}>
        {options.map(({ key, label }) => {
          const chosen = !onToggle && key === selectedKey;
          const on = ticked?.has(key) ?? false;
          return (
            <Focusable
              key={key}
              hasTVPreferredFocus={key === target}
              onLayout={key === target ? onTargetLayout : undefined}
              onPress={() => (onToggle ? onToggle(key) : onSelect?.(key))}
              accessibilityRole={onToggle ? 'checkbox' : 'button'}
              accessibilityLabel={label}
              accessibilityState={onToggle ? { checked: on } : { selected: chosen }}
              style={styles.option}
              focusedStyle={styles.focused}
            >
              {onToggle ? <TickBox on={on} size={typography.heading.fontSize} /> : null}
              <StyledText
                variant="subtitle"
                numberOfLines={1}
                color={chosen ? colors.primary : undefined}
                style={styles.label}
              >
                {label}
              </StyledText>
              {chosen ? <Icon name="check" size={30} color={colors.primary} /> : null}
            </Focusable>
          );
        })}
      </PanelRows>
    </ModalPanel>
  );
}

function makeStyles({ colors, spacing, line, radius, controlHeight }: Palette) {
  return StyleSheet.create({
    panel: {
      width: '44%',
      maxHeight: '76%',
      borderRadius: radius.panel,
      borderWidth: line.rule,
      borderColor: colors.rule2,
      borderTopWidth: 2 * line.strong,
      borderTopColor: colors.primary,
    },
    title: { marginBottom: spacing(3) },
    option: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing(3),
      minHeight: controlHeight,
      paddingHorizontal: spacing(3),
    },
    label: { flex: 1 },
    focused: { backgroundColor: colors.primaryWash },
  });
}
