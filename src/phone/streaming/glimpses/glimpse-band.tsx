import { memo, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import type { EdgeInsets } from 'react-native-safe-area-context';
import { GLIMPSE_COPY, glimpseFacts, pinIcon, pinLabel, seenIcon, seenToggleLabel } from '@/features/glimpses/copy';
import type { Glimpse } from '@/features/glimpses/wire';
import { useTexts } from '@/foundation';
import { Button, Focusable, Icon, type Palette, StyledText, tintWithAlpha, usePalette, usePaletteStyles } from '@/kit';

interface GlimpseBandProps {
  glimpse: Glimpse;
  landscape: boolean;
  insets: EdgeInsets;
  pinned: boolean;
  seen: boolean;
  seenBusy: boolean;
  /** Stands beside the title. */
  cue?: ReactNode;
  onPin: () => void;
  onSeen: () => void;
  onWatch: (glimpse: Glimpse) => void;
  onDetails: (glimpse: Glimpse) => void;
}

/** What the trailer is of, and what can be done with it. All but its controls leaves the touch to the page. */
export const GlimpseBand = memo(function GlimpseBand(props: GlimpseBandProps) {
  const { glimpse, landscape, insets, pinned, seen, seenBusy, cue, onPin, onSeen, onWatch, onDetails } = props;
  const t = useTexts();
  const { colors, spacing } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const facts = glimpseFacts(t, glimpse);
  const edges = {
    paddingLeft: insets.left + spacing(4),
    paddingRight: insets.right + spacing(4),
    paddingBottom: insets.bottom + spacing(4),
  };
  const share = landscape ? styles.wide : styles.share;
  return (
    <View pointerEvents="box-none" style={[styles.band, edges, landscape && styles.lying]}>
      <View pointerEvents="box-none" style={landscape && styles.share}>
        <View pointerEvents="none">
          <View style={styles.head}>
            <StyledText variant="heading" numberOfLines={2} color={colors.onMedia} style={styles.title}>
              {glimpse.title}
            </StyledText>
            {cue}
          </View>
          {facts ? (
            <StyledText variant="caption" color={colors.onMedia} numberOfLines={1}>
              {facts}
            </StyledText>
          ) : null}
          {glimpse.genres.length > 0 ? (
            <StyledText variant="caption" color={colors.onMedia} numberOfLines={1} style={styles.genres}>
              {glimpse.genres.join(', ')}
            </StyledText>
          ) : null}
        </View>
        <Focusable accessibilityRole="link" hitSlop={8} onPress={() => onDetails(glimpse)} style={styles.details}>
          <StyledText variant="label" color={colors.accent} tKey={GLIMPSE_COPY.details} />
          <Icon name="chevron-right" size={16} color={colors.accent} />
        </Focusable>
      </View>
      <View pointerEvents="box-none" style={styles.buttons}>
        <Button
          shape="soft"
          title={t(GLIMPSE_COPY.myList)}
          icon={pinIcon(pinned)}
          accessibilityLabel={pinLabel(t, pinned)}
          variant="secondary"
          onPress={onPin}
          style={[styles.button, share]}
        />
        <Button
          shape="soft"
          title={t(GLIMPSE_COPY.watchNow)}
          icon="play"
          onPress={() => onWatch(glimpse)}
          style={[styles.button, share]}
        />
        <Focusable
          accessibilityRole="button"
          accessibilityLabel={seenToggleLabel(t, seen)}
          accessibilityState={{ selected: seen }}
          onPress={seenBusy ? undefined : onSeen}
          style={[styles.seen, seen && styles.wasSeen]}
        >
          <Icon name={seenIcon(seen)} size={22} color={seen ? colors.onAccent : colors.onMedia} />
        </Focusable>
      </View>
    </View>
  );
});

const makeStyles = ({ colors, controlHeight, radius, spacing }: Palette) =>
  StyleSheet.create({
    band: {
      position: 'absolute',
      left: 0,
      right: 0,
      bottom: 0,
      gap: spacing(4),
      paddingTop: spacing(4),
      backgroundColor: colors.mediaScrim,
    },
    lying: { flexDirection: 'row', alignItems: 'flex-end' },
    head: { flexDirection: 'row', alignItems: 'center', gap: spacing(3) },
    title: { flexShrink: 1 },
    genres: { opacity: 0.72 },
    details: { flexDirection: 'row', alignItems: 'center', alignSelf: 'flex-start', marginTop: spacing(2) },
    buttons: { flexDirection: 'row', gap: spacing(2) },
    button: { paddingHorizontal: spacing(3) },
    share: { flex: 1, minWidth: 0 },
    wide: { minWidth: 120 },
    seen: {
      width: controlHeight,
      height: controlHeight,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: radius.round,
      backgroundColor: tintWithAlpha(colors.onMedia, 0.16),
    },
    wasSeen: { backgroundColor: colors.accent },
  });
