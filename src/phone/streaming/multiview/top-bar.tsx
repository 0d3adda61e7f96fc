import { StyleSheet, View } from 'react-native';
import { MULTIVIEW_TITLE, MULTIVIEW_WORDS } from '@/features/multiview/copy';
import type { TileMode } from '@/features/multiview/layout';
import { useTexts } from '@/foundation';
import { Focusable, GlyphButton, type Palette, StyledText, usePalette, usePaletteStyles } from '@/kit';
import { PHONE_MULTIVIEW_COPY } from './copy';

const MODES: readonly TileMode[] = ['grid', 'spotlight'];

interface TopBarProps {
  count: number;
  cap: number;
  mode: TileMode;
  muted: boolean;
  /** The choices have a row of their own. */
  stacked: boolean;
  onClose: () => void;
  onAdd: () => void;
  onMode: (mode: TileMode) => void;
  onMute: () => void;
}

export function TopBar({ count, cap, mode, muted, stacked, onClose, onAdd, onMode, onMute }: TopBarProps) {
  const t = useTexts();
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const choices = (
    <View style={styles.choices}>
      {MODES.map((key) => (
        <Focusable
          key={key}
          accessibilityRole="button"
          accessibilityState={{ selected: key === mode }}
          onPress={() => onMode(key)}
          style={[styles.chip, key === mode && styles.picked]}
        >
          <StyledText
            variant="mediaCaption"
            tKey={PHONE_MULTIVIEW_COPY[key]}
            color={key === mode ? colors.onPrimary : colors.onMedia}
          />
        </Focusable>
      ))}
      <GlyphButton
        icon={muted ? 'volume-off' : 'volume'}
        tint={colors.onMedia}
        label={t(muted ? MULTIVIEW_WORDS.soundOn : MULTIVIEW_WORDS.muteAll)}
        accessibilityLabel={t(muted ? MULTIVIEW_WORDS.soundOn : MULTIVIEW_WORDS.muteAll)}
        onPress={onMute}
      />
    </View>
  );
  return (
    <View>
      <View style={styles.row}>
        <GlyphButton
          icon="close"
          tint={colors.onMedia}
          accessibilityLabel={t(PHONE_MULTIVIEW_COPY.close)}
          onPress={onClose}
        />
        <View style={styles.title}>
          <StyledText variant="mediaHeading" tKey={MULTIVIEW_TITLE} color={colors.onMedia} numberOfLines={1} />
          <StyledText
            variant="mediaCaption"
            tKey={PHONE_MULTIVIEW_COPY.count}
            tValues={{ count, cap }}
            color={colors.onMediaSoft}
            numberOfLines={1}
          />
        </View>
        {stacked ? null : choices}
        <GlyphButton
          icon="plus"
          tint={colors.onMedia}
          accessibilityLabel={t(PHONE_MULTIVIEW_COPY.add)}
          onPress={onAdd}
        />
      </View>
      {stacked ? choices : null}
    </View>
  );
}

const makeStyles = ({ colors, radius, spacing }: Palette) =>
  StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing(2),
      paddingHorizontal: spacing(2),
      paddingVertical: spacing(1),
    },
    title: { flex: 1 },
    choices: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'center',
      gap: spacing(2),
      paddingHorizontal: spacing(2),
      paddingVertical: spacing(1),
    },
    chip: {
      paddingHorizontal: spacing(4),
      paddingVertical: spacing(2.5),
      borderRadius: radius.round,
      backgroundColor: colors.mediaChip,
    },
    picked: { backgroundColor: colors.primary },
  });
