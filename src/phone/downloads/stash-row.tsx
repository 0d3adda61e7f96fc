import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { i18n, useTexts } from '@/foundation';
import {
  Focusable,
  type IconName,
  type Palette,
  Photo,
  ProgressBar,
  raiseAlert,
  requestApprove,
  StyledText,
  usePalette,
  usePaletteStyles,
} from '@/kit';
import { IconPress } from '@/phone/kit/icon-press';
import { useIsUnplugged } from '@/state';
import { confirmStashRemoval } from './catalog-stash';
import { STASH_COPY } from './copy';
import type { StashItem } from './stash.types';
import { inFlight, isPlayable } from './stash-items';
import { useStashActions } from './stashes';
import { controlsFor, faultText, progressPercent, progressShare, stashDetail, statusLabel } from './status-texts';

export const STASH_POSTER = { width: 56, height: 84 } as const;
const BUTTON_SIZE = 36;
const GLYPH_SIZE = 18;

function makeStyles({ colors, radius, spacing }: Palette) {
  return StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center', gap: spacing(2), paddingHorizontal: spacing(4) },
    title: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: spacing(3), paddingVertical: spacing(3) },
    lines: { flex: 1, gap: spacing(0.5) },
    strong: { fontWeight: '600' },
    bar: { marginTop: spacing(1), backgroundColor: colors.surfaceVariant },
    button: {
      alignItems: 'center',
      justifyContent: 'center',
      width: BUTTON_SIZE,
      height: BUTTON_SIZE,
      borderRadius: radius.round,
      backgroundColor: colors.surfaceVariant,
    },
    filled: { backgroundColor: colors.primary },
  });
}

/** What a viewer reads of how a download stands. */
export function stashStatusLine(item: StashItem, hasLine = true): string {
  const label = item.status === 'downloading' && !hasLine ? i18n.t(STASH_COPY.waitsForLine) : statusLabel(item.status);
  if (item.errorCode === 'lost') return faultText(item);
  if (item.status === 'failed') return `${label} — ${faultText(item)}`;
  const moves = item.status === 'downloading' || item.status === 'paused';
  return moves ? `${label} · ${progressPercent(item)}%` : label;
}

interface StashRowProps {
  item: StashItem;
  onPlay: (item: StashItem) => void;
  onOpen?: (item: StashItem) => void;
  /** Stands for a title that is missing. */
  untitled: string;
}

/** One download with all that can be done about it. */
export const StashRow = memo(function StashRow({ item, onPlay, onOpen, untitled }: StashRowProps) {
  const t = useTexts();
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const actions = useStashActions();
  const unplugged = useIsUnplugged();
  const { canPlay, canHold, canProceed, canAbort, canDiscard } = controlsFor(item.status);
  const playable = isPlayable(item);
  const failed = item.status === 'failed';
  const title = item.title || untitled;
  const facts = [item.subtitle, stashDetail(item)].filter(Boolean).join(' · ');
  const press = () => {
    if (playable) onPlay(item);
    else if (item.errorCode === 'lost') {
      requestApprove({
        title,
        message: faultText(item),
        approveLabel: t(STASH_COPY.download),
        onApprove: () => actions.resume(item.id),
      });
    } else if (failed) raiseAlert(t(STASH_COPY.failed), faultText(item));
    else onOpen?.(item);
  };
  return (
    <View style={styles.row}>
      <Focusable style={styles.title} accessibilityRole="button" accessibilityLabel={title} onPress={press}>
        <Photo
          url={item.posterPath ?? item.posterUrl}
          fallbackUrl={item.posterUrl}
          {...STASH_POSTER}
          radius={8}
          title={title}
        />
        <View style={styles.lines}>
          <StyledText numberOfLines={2} style={styles.strong}>
            {title}
          </StyledText>
          <StyledText variant="caption" color={failed ? colors.error : colors.textSecondary}>
            {stashStatusLine(item, !unplugged)}
          </StyledText>
          {facts ? (
            <StyledText variant="caption" muted numberOfLines={2}>
              {facts}
            </StyledText>
          ) : null}
          {inFlight(item) && (
            <ProgressBar
              look="media"
              height={4}
              fraction={progressShare(item)}
              trackColor={colors.surfaceVariant}
              style={styles.bar}
            />
          )}
        </View>
      </Focusable>
      {canPlay && playable && (
        <StashRowButton filled icon="play" label={STASH_COPY.play} onPress={() => onPlay(item)} />
      )}
      {canHold && <StashRowButton icon="pause" label={STASH_COPY.pause} onPress={() => actions.pause(item.id)} />}
      {canProceed && (
        <StashRowButton
          icon={failed ? 'refresh' : 'download'}
          label={STASH_COPY.resume}
          onPress={() => actions.resume(item.id)}
        />
      )}
      {canAbort && <StashRowButton icon="close" label={STASH_COPY.cancel} onPress={() => actions.cancel(item.id)} />}
      {canDiscard && (
        <StashRowButton icon="trash" label={STASH_COPY.delete} onPress={() => confirmStashRemoval(item.id, actions)} />
      )}
    </View>
  );
});

interface RowButtonProps {
  icon: IconName;
  /** A text key. */
  label: string;
  onPress: () => void;
  filled?: boolean;
}

function StashRowButton({ icon, label, onPress, filled = false }: RowButtonProps) {
  const t = useTexts();
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  return (
    <IconPress
      icon={icon}
      size={GLYPH_SIZE}
      tint={filled ? colors.onPrimary : colors.textPrimary}
      style={[styles.button, filled && styles.filled]}
      hitSlop={4}
      label={t(label)}
      onPress={onPress}
    />
  );
}
