import { StyleSheet, View } from 'react-native';
import { useTexts } from '@/foundation';
import { Page, Spinner, StyledText, usePalette } from '@/kit';
import type { LaunchPhase } from '@/state';
import { LAUNCH_COPY } from './copy';
import { RecoverPanel } from './recovery-pages';

const EDGES = ['top', 'bottom', 'left', 'right'] as const;

/** Shown until the launch knows its first screen. */
export function LaunchGatePage({
  phase,
  onRetry,
  onSigninAgain,
}: {
  phase: LaunchPhase;
  onRetry: () => void;
  onSigninAgain: () => void;
}) {
  const t = useTexts();
  const { space } = usePalette();
  if (phase === 'stuck') {
    return (
      <RecoverPanel
        icon="wifi"
        title={t(LAUNCH_COPY.stuckTitle)}
        body={t(LAUNCH_COPY.stuckBody)}
        canRetry
        retrying={false}
        onRetry={onRetry}
        onSigninAgain={onSigninAgain}
      />
    );
  }
  return (
    <Page edges={EDGES}>
      <View style={styles.centre}>
        <Spinner fill={false} />
        {/* The line's room is always kept, so that the spinner doesn't jump. */}
        <View style={{ marginTop: space.lg, minHeight: space.xl }}>
          {phase === 'slow' ? (
            <StyledText variant="mono" muted style={styles.words}>
              {t(LAUNCH_COPY.slow)}
            </StyledText>
          ) : null}
        </View>
      </View>
    </Page>
  );
}

const styles = StyleSheet.create({
  centre: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  words: { textAlign: 'center' },
});
