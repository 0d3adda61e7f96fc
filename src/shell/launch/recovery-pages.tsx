import { StyleSheet, View } from 'react-native';
import { useTexts } from '@/foundation';
import {
  Button,
  type IconName,
  IconTile,
  Page,
  type Palette,
  Rule,
  Spinner,
  StyledText,
  useErrantPickShield,
  useFocusSettled,
  usePalette,
  usePaletteStyles,
} from '@/kit';
import { LAUNCH_COPY } from './copy';

const EDGES = ['top', 'bottom', 'left', 'right'] as const;

interface RecoverActions {
  canRetry: boolean;
  retrying: boolean;
  onRetry: () => void;
  onSigninAgain: () => void;
}

/** The choice between trying again and signing in again. */
export function RecoverPanel({
  icon,
  title,
  body,
  canRetry,
  retrying,
  onRetry,
  onSigninAgain,
}: RecoverActions & { icon: IconName; title: string; body: string }) {
  const t = useTexts();
  const { isTV } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const settled = useFocusSettled();
  // The page comes by itself: a key on its heels was meant for the one before.
  const { isRealPress } = useErrantPickShield(true);
  const aimed = (act: () => void) => () => isRealPress() && act();
  return (
    <Page edges={EDGES}>
      <View style={styles.centre}>
        <View style={styles.column}>
          <IconTile icon={icon} tone="neutral" size={isTV ? 88 : 56} />
          <StyledText variant="title">{title}</StyledText>
          <StyledText muted>{body}</StyledText>
          <Rule />
          <View style={[styles.actions, canRetry && styles.twoActions]}>
            {retrying ? (
              <Spinner size="small" fill={false} />
            ) : (
              <>
                {canRetry ? (
                  <Button
                    title={t(LAUNCH_COPY.retry)}
                    icon="refresh"
                    hasTVPreferredFocus={settled}
                    onPress={aimed(onRetry)}
                  />
                ) : null}
                <Button
                  title={t(LAUNCH_COPY.signInAgain)}
                  variant={canRetry ? 'secondary' : 'primary'}
                  hasTVPreferredFocus={settled && !canRetry}
                  onPress={aimed(onSigninAgain)}
                />
              </>
            )}
          </View>
        </View>
      </View>
    </Page>
  );
}

/** Shown when the service refused the session. */
export function SessionRefusedPage(actions: RecoverActions) {
  const t = useTexts();
  const body = t(actions.canRetry ? LAUNCH_COPY.refusedBody : LAUNCH_COPY.signedOutBody);
  return <RecoverPanel icon="key" title={t(LAUNCH_COPY.refusedTitle)} body={body} {...actions} />;
}

function makeStyles({ space, controlHeight, isTV }: Palette) {
  return StyleSheet.create({
    centre: { flex: 1, alignItems: 'center', justifyContent: 'center' },
    column: { width: '100%', maxWidth: isTV ? 720 : 420, gap: space.md },
    // The room stays while a spinner stands there, so that the text above doesn't move.
    actions: { minHeight: controlHeight + space.lg, gap: space.sm },
    twoActions: { minHeight: 2 * controlHeight + space.sm },
  });
}
