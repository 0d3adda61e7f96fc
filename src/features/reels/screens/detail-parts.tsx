import { useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { i18n, useTexts } from '@/foundation';
import { Button, Icon, Spinner, StyledText, usePalette } from '@/kit';
import { type DetailLanding, LoungeHold, LoungeRatingRow, type RatingChoice } from '@/lounge';
import { faultDetail } from '../play-labels';
import type { TitleRecord } from '../records.types';
import { useRate } from '../state';
import { ratingAfter, type ThumbKey, thumbOf } from '../tv-layout';
import { TV_TEXT } from '../tv-text';

/** The action key of the way out of a page without its title. */
export const DETAIL_BACK = 'back';

const THUMBS = [
  { key: 'down', icon: 'thumbs-down', text: TV_TEXT.dislike },
  { key: 'up', icon: 'thumbs-up', text: TV_TEXT.like },
  { key: 'up-filled', icon: 'thumbs-up-fill', text: TV_TEXT.love },
] as const;

export function DetailHold({ landing }: { landing: DetailLanding }) {
  return landing.holdShown ? <LoungeHold {...landing.hold} /> : null;
}

/** Stands in for a title that is loading, gone or failed. */
export function DetailMissing({
  loading,
  message,
  error,
  landing,
  onBack,
}: {
  loading: boolean;
  message: string;
  error: unknown;
  landing: DetailLanding;
  onBack: () => void;
}) {
  const t = useTexts();
  const { colors, spacing, typography } = usePalette();
  if (loading) return <Spinner />;
  const detail = faultDetail(error);
  const back = landing.action(DETAIL_BACK);
  return (
    <View style={[styles.missing, { gap: spacing(3), backgroundColor: colors.background }]}>
      <Icon name="film" size={typography.title.fontSize * 2} color={colors.textSecondary} />
      <StyledText variant="heading" style={styles.words}>
        {message}
      </StyledText>
      {detail ? (
        <StyledText variant="caption" muted style={styles.words}>
          {detail}
        </StyledText>
      ) : null}
      <Button
        ref={back.nodeRef}
        title={t(TV_TEXT.back)}
        variant="secondary"
        hasTVPreferredFocus={back.preferred}
        onFocus={back.onFocus}
        onPress={onBack}
      />
    </View>
  );
}

/** The viewer's thumb; picking it again clears it. */
export function DetailRating({ detail, focusable }: { detail: TitleRecord; focusable: boolean }) {
  const t = useTexts();
  const rate = useRate(detail.kind, detail.id);
  const active = thumbOf(detail.rating);
  const choices: RatingChoice[] = THUMBS.map(({ key, icon, text }) => ({
    key,
    icon,
    label: t(text),
    active: key === active,
  }));
  return (
    <LoungeRatingRow
      choices={choices}
      focusable={focusable}
      onPick={(key) => rate.mutate(ratingAfter(detail.rating, key as ThumbKey))}
    />
  );
}

/** A bare date counts as midnight UTC, so it is written in UTC: anywhere else it could be the day before. */
export function useChapterDate(): (date: Date) => string {
  const t = useTexts();
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new lookup tells of a new language
  return useMemo(() => {
    const style = { day: 'numeric', month: 'short', year: 'numeric', timeZone: 'UTC' } as const;
    let format: Intl.DateTimeFormat;
    try {
      format = new Intl.DateTimeFormat(i18n.language, style);
    } catch {
      format = new Intl.DateTimeFormat(undefined, style);
    }
    return (date) => format.format(date);
  }, [t]);
}

const styles = StyleSheet.create({
  missing: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  words: { textAlign: 'center' },
});
