import { type ReactNode, type Ref, useRef } from 'react';
import {
  type LayoutChangeEvent,
  Modal,
  Pressable,
  ScrollView,
  StyleSheet,
  useWindowDimensions,
  View,
} from 'react-native';
import { useTexts } from '@/foundation';
import {
  entryClaims,
  FOCUS_BORDER,
  Focusable,
  type FocusNode,
  focusableDisabled,
  Icon,
  type Palette,
  pressUnlessDisabled,
  StyledText,
  sheetTurns,
  usePalette,
  usePaletteStyles,
  usePreferredNudge,
} from '@/kit';
import { useLoungeLayer, useModalEntryLock } from '@/lounge';
import type { PickRow } from '../engine/tracks/picks.types';
import { mediaPickFrame, pickLanding, pickScrollTarget, type ScrollMeasures } from './pick-frames';

/** Whatever the language's direction. A plain style, since a browser's style sheets refuse it. */
const LEFT_TO_RIGHT = { direction: 'ltr' } as const;

function makeStyles({ colors, isTV, radius, spacing, typography }: Palette) {
  const starSize = isTV ? typography.mediaHeading.fontSize : 20;
  const titleGap = isTV ? spacing(4) : 12;
  return {
    starSize,
    ...StyleSheet.create({
      backdrop: {
        flex: 1,
        alignItems: 'center',
        justifyContent: 'center',
        backgroundColor: isTV ? colors.mediaLoungePickDim : colors.mediaPickDim,
      },
      panel: {
        padding: isTV ? spacing(5) : 16,
        borderRadius: radius.tray,
        backgroundColor: colors.surface,
      },
      title: { textAlign: 'center', marginBottom: titleGap },
      list: { flexGrow: 0, flexShrink: 1 },
      line: { flexDirection: 'row', alignItems: 'center' },
      disabled: { opacity: 0.45 },
      choice: {
        flex: 1,
        flexDirection: 'row',
        alignItems: 'center',
        ...(isTV
          ? { padding: spacing(3), borderRadius: radius.snug }
          : { paddingVertical: 12, borderBottomWidth: 1, borderBottomColor: colors.surfaceVariant }),
      },
      label: { flexShrink: 1, ...(!isTV && { fontWeight: '400' }) },
      chosen: { flexShrink: 1, fontWeight: '700' },
      note: { maxWidth: '45%', marginLeft: isTV ? spacing(3) : 8 },
      space: { flex: 1 },
      // The border that marks focus counts in the width, as the empty place of a row without a star does not.
      star: isTV
        ? { padding: spacing(2) - FOCUS_BORDER, marginLeft: spacing(2), borderRadius: radius.snug }
        : { paddingLeft: 12, paddingVertical: 12 },
      noStar: { width: starSize + (isTV ? spacing(6) : 12) },
    }),
  };
}

export interface MediaPickDialogProps {
  visible: boolean;
  title: string;
  rows: readonly PickRow[];
  onPick: (key: string) => void;
  /** With it a row can make its language the default. */
  onStar?: (key: string) => void;
  onClose: () => void;
  /** Scrolls with the rows. */
  header?: ReactNode;
}

/** A list over the picture, from which one row is picked. */
export function MediaPickDialog({ visible, onClose, ...list }: MediaPickDialogProps) {
  const t = useTexts();
  const { isTV } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const { width, height } = useWindowDimensions();
  useLoungeLayer(visible && isTV, onClose);
  return (
    <Modal
      visible={visible}
      transparent
      animationType="fade"
      statusBarTranslucent
      navigationBarTranslucent
      supportedOrientations={sheetTurns(width, height)}
      onRequestClose={onClose}
    >
      <View style={styles.backdrop}>
        {!isTV && <Pressable accessibilityLabel={t('qfhh2zm3')} onPress={onClose} style={StyleSheet.absoluteFill} />}
        <PickPanel {...list} />
      </View>
    </Modal>
  );
}

/** Stands only while the dialog is open: each opening lands and scrolls anew. */
function PickPanel({ title, rows, onPick, onStar, header }: Omit<MediaPickDialogProps, 'visible' | 'onClose'>) {
  const { isTV, space } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const { width, height } = useWindowDimensions();
  const landing = pickLanding(rows, isTV);
  const lock = useModalEntryLock(true, landing.focus >= 0);
  const claims = entryClaims(isTV, true, landing.focus >= 0, lock.released);
  const landingRow = useRef<FocusNode>(null);
  usePreferredNudge(landingRow, claims);
  const scroll = useLandingScroll(isTV, Boolean(header));
  return (
    <View style={[styles.panel, LEFT_TO_RIGHT, mediaPickFrame(width, height, isTV, space.md)]}>
      <StyledText variant={isTV ? 'mediaTitle' : 'mediaHeading'} numberOfLines={1} style={styles.title}>
        {title}
      </StyledText>
      <ScrollView
        ref={scroll.view}
        showsVerticalScrollIndicator={false}
        onLayout={scroll.onViewport}
        style={styles.list}
      >
        {header && <View onLayout={scroll.onHeader}>{header}</View>}
        <View>
          {rows.map((row, place) => (
            <View
              key={row.key}
              onLayout={place === landing.scroll ? scroll.onRow : undefined}
              style={[styles.line, row.disabled && styles.disabled]}
            >
              <Choice
                ref={place === landing.focus ? landingRow : undefined}
                row={row}
                preferred={claims && place === landing.focus}
                onFocus={place === landing.focus ? lock.release : undefined}
                onPress={() => onPick(row.key)}
              />
              {onStar && <Star row={row} onPress={() => onStar(row.key)} />}
            </View>
          ))}
        </View>
      </ScrollView>
    </View>
  );
}

interface ChoiceProps {
  ref?: Ref<FocusNode>;
  row: PickRow;
  preferred: boolean;
  onFocus?: () => void;
  onPress: () => void;
}

function Choice({ ref, row: { label, note, selected, disabled }, preferred, onFocus, onPress }: ChoiceProps) {
  const { colors, isTV } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  return (
    <Focusable
      ref={ref}
      ring="border"
      disabled={focusableDisabled(disabled, isTV)}
      hasTVPreferredFocus={preferred}
      onFocus={onFocus}
      onPress={pressUnlessDisabled(disabled, onPress)}
      accessibilityRole="button"
      accessibilityLabel={note ? `${label}, ${note}` : label}
      accessibilityState={{ selected, disabled }}
      style={styles.choice}
    >
      <StyledText
        variant={isTV ? 'mediaHeading' : 'mediaBody'}
        numberOfLines={1}
        color={selected ? colors.accent : undefined}
        style={selected ? styles.chosen : styles.label}
      >
        {label}
      </StyledText>
      {note && (
        <StyledText variant={isTV ? 'mediaBody' : 'mediaCaption'} muted numberOfLines={1} style={styles.note}>
          {note}
        </StyledText>
      )}
      <View style={styles.space} />
      {selected && <Icon name="check" cap="round" size={isTV ? 24 : 20} color={colors.accent} />}
    </Focusable>
  );
}

/** Rows without a star keep its place free, so that the labels stay in line. */
function Star({ row: { starred, starLabel, disabled }, onPress }: { row: PickRow; onPress: () => void }) {
  const { colors, isTV } = usePalette();
  const { starSize, ...styles } = usePaletteStyles(makeStyles);
  if (disabled || starred === undefined) return <View style={styles.noStar} />;
  const lit = isTV ? colors.primary : colors.accent;
  return (
    <Focusable
      ring="border"
      accessibilityRole="checkbox"
      accessibilityLabel={starLabel}
      accessibilityState={{ checked: starred }}
      onPress={onPress}
      style={styles.star}
    >
      <Icon
        name={starred ? 'star' : 'star-outline'}
        cap="round"
        size={starSize}
        color={starred ? lit : colors.textSecondary}
      />
    </Focusable>
  );
}

/** Brings the landing row into view once everything that this takes has been measured. */
function useLandingScroll(tv: boolean, hasHeader: boolean) {
  const view = useRef<ScrollView>(null);
  const measures = useRef<Partial<ScrollMeasures>>(hasHeader ? {} : { headerHeight: 0 });
  const done = useRef(false);
  const take = (measured: Partial<ScrollMeasures>) => {
    const { headerHeight, rowTop, rowHeight, viewport } = Object.assign(measures.current, measured);
    if (done.current || headerHeight === undefined || rowTop === undefined) return;
    if (rowHeight === undefined || viewport === undefined) return;
    done.current = true;
    const y = pickScrollTarget(tv, { headerHeight, rowTop, rowHeight, viewport });
    if (y > 0) view.current?.scrollTo({ y, animated: false });
  };
  return {
    view,
    onViewport: ({ nativeEvent: { layout } }: LayoutChangeEvent) => take({ viewport: layout.height }),
    onHeader: ({ nativeEvent: { layout } }: LayoutChangeEvent) => take({ headerHeight: layout.height }),
    onRow: ({ nativeEvent: { layout } }: LayoutChangeEvent) => take({ rowTop: layout.y, rowHeight: layout.height }),
  };
}
