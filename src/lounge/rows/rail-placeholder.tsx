import { type ReactNode, useRef } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Button } from '@/kit/controls/button';
import { useHeldFault } from '@/kit/pages/fault-notice';
import { Spinner } from '@/kit/pages/spinner';
import { type Palette, usePalette, usePaletteStyles } from '@/kit/palette/palette';
import { StyledText } from '@/kit/text/styled-text';

export interface LoungeRailPlaceholderProps {
  title: string;
  emptyText?: string;
  loading?: boolean;
  /** Given only while the rail has a fault. */
  onRetry?: () => void;
  /** Tells whether the remote is on the retry. */
  onRetryFocus?: (focused: boolean) => void;
  errorText?: string;
  retryLabel?: string;
  footer?: ReactNode;
  style?: StyleProp<ViewStyle>;
}

/** Stands where a rail will be: loading, empty, or failed with a retry that stays through the retry. */
export function LoungeRailPlaceholder({
  title,
  emptyText,
  loading = false,
  onRetry,
  onRetryFocus,
  errorText,
  retryLabel,
  footer,
  style,
}: LoungeRailPlaceholderProps) {
  const palette = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const retry = useRef(onRetry);
  if (onRetry) retry.current = onRetry;
  const { showError, hold } = useHeldFault(onRetry !== undefined, loading);
  return (
    <View style={[styles.rail, style]}>
      <StyledText variant="heading" numberOfLines={1}>
        {title}
      </StyledText>
      {showError && retryLabel ? (
        <View style={styles.fault}>
          <StyledText color={palette.colors.error}>{errorText}</StyledText>
          <Button
            title={retryLabel}
            variant="secondary"
            onFocus={() => onRetryFocus?.(true)}
            onBlur={() => onRetryFocus?.(false)}
            onPress={() => {
              hold();
              retry.current?.();
            }}
          />
        </View>
      ) : loading ? (
        <View style={styles.loading}>
          <Spinner size="small" fill={false} />
        </View>
      ) : (
        <>
          <StyledText muted style={styles.empty}>
            {emptyText}
          </StyledText>
          {footer}
        </>
      )}
    </View>
  );
}

function makeStyles({ spacing }: Palette) {
  return StyleSheet.create({
    rail: { marginBottom: spacing(6), paddingLeft: spacing(10), paddingRight: spacing(6) },
    fault: { marginTop: spacing(2), flexDirection: 'row', alignItems: 'center', gap: spacing(4) },
    loading: { marginTop: spacing(3), alignSelf: 'flex-start' },
    empty: { marginTop: spacing(2) },
  });
}
