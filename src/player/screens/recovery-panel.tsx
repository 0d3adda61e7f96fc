import { memo, useEffect, useState } from 'react';
import { StyleSheet, TVFocusGuideView, View } from 'react-native';
import { useTexts } from '@/foundation';
import {
  Button,
  Focusable,
  Icon,
  type Palette,
  Spinner,
  StyledText,
  useBlockFocusSettled,
  usePalette,
  usePaletteStyles,
} from '@/kit';
import { WAIT_COPY } from '../controls/copy';
import type { PlayFault } from '../engine/play-fault';

const CARD_WIDTH = 900;
const FAULT_ICON = 48;
/** A playback that begins sooner shows no sign of loading. */
const QUIET_MS = 400;
/** A select that comes sooner was still meant for Play or "Retry", and must not lead out. */
const EARLY_MS = 2000;

function makeStyles({ colors, radius, spacing }: Palette) {
  return StyleSheet.create({
    layer: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center', gap: spacing(5) },
    card: {
      maxWidth: CARD_WIDTH,
      gap: spacing(3),
      paddingVertical: spacing(6),
      paddingHorizontal: spacing(10),
      borderRadius: radius.tray,
      backgroundColor: colors.mediaCard,
    },
    centred: { textAlign: 'center' },
    keys: { flexDirection: 'row', justifyContent: 'center', gap: spacing(4) },
  });
}

interface LoungeRecoveryProps {
  /** Without one the playback is loading. */
  fault?: PlayFault;
  slow?: boolean;
  /** Names the report that was filed about the fault. */
  reportLine?: string | null;
  /** Something over it has focus. */
  held: boolean;
  onRetry?: () => void;
  onBack: () => void;
}

/** What the viewer sees while there is nothing to play, and after it failed. */
export const LoungeRecovery = memo(function LoungeRecovery(props: LoungeRecoveryProps) {
  const quiet = !useElapsed(QUIET_MS) && !props.fault;
  const early = !useElapsed(EARLY_MS) && !props.fault;
  return quiet ? <KeyKeeper held={props.held} /> : <RecoveryPanel {...props} early={early} />;
});

function useElapsed(ms: number): boolean {
  const [elapsed, setElapsed] = useState(false);
  useEffect(() => {
    const timer = setTimeout(setElapsed, ms, true);
    return () => clearTimeout(timer);
  }, [ms]);
  return elapsed;
}

/** Until the panel's keys take focus the page beneath must not have it, nor a second press on Play the way back. */
function KeyKeeper({ held }: { held: boolean }) {
  return held ? null : <Focusable hasTVPreferredFocus ring={false} style={StyleSheet.absoluteFill} />;
}

interface RecoveryPanelProps extends LoungeRecoveryProps {
  early: boolean;
}

function RecoveryPanel({ fault, slow = false, reportLine, held, early, onRetry, onBack }: RecoveryPanelProps) {
  const t = useTexts();
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const settled = useBlockFocusSettled() && !early;
  const retries = fault?.canRetry && onRetry;
  return (
    <View style={styles.layer}>
      {fault ? (
        <>
          <Icon name="display" size={FAULT_ICON} color={colors.textSecondary} cap="round" />
          <View style={styles.card}>
            <StyledText variant="mediaTitle" style={styles.centred}>
              {fault.note}
            </StyledText>
            {reportLine ? (
              <StyledText variant="mediaBody" muted style={styles.centred}>
                {reportLine}
              </StyledText>
            ) : null}
          </View>
        </>
      ) : (
        <Spinner look="ring" fill={false} color={colors.onMedia} />
      )}
      {slow && (
        <StyledText variant="mediaBody" color={colors.onMedia}>
          {t(WAIT_COPY.slow)}
        </StyledText>
      )}
      <TVFocusGuideView autoFocus style={styles.keys}>
        {retries && (
          <Button title={t(WAIT_COPY.retry)} shape="media" hasTVPreferredFocus={settled && !held} onPress={onRetry} />
        )}
        <Button
          title={t(WAIT_COPY.back)}
          variant="plate"
          shape="media"
          hasTVPreferredFocus={settled && !held && !retries}
          onPress={onBack}
        />
      </TVFocusGuideView>
      {!settled && <KeyKeeper held={held} />}
    </View>
  );
}
