import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useTexts } from '@/foundation';
import {
  Button,
  Focusable,
  Icon,
  IconTile,
  InputField,
  type Palette,
  Panel,
  Rule,
  Spinner,
  StyledText,
  usePaletteStyles,
} from '@/kit';
import { fitScroll } from '@/phone/kit/fit-scroll';
import { LayerFrame } from '@/phone/kit/layer-frame';
import { EntryNote, StepIndex } from '@/shell/signin/credential-form';
import { pairingFaultText } from '@/shell/signin/fault-texts';
import type { SavedSignin } from '@/state';
import { LOUNGE_COPY } from './copy';
import { useLoungeApproval } from './lounge-approval';

const BACK_MARGIN = 8;
const DONE_TILE = 56;

export interface SendToLoungePageProps {
  /** The sign-in that the television gets. */
  storedCreds?: SavedSignin | null;
  onReturn?: () => void;
  /** What the scanner read last. */
  sweptCode?: string | null;
  /** Opens the scanner, where there is one. */
  onSweepPress?: () => void;
}

/** Signs a television in with this phone's sign-in. */
export function SendToLoungePage({
  storedCreds: signin = null,
  onReturn,
  sweptCode = null,
  onSweepPress,
}: SendToLoungePageProps) {
  const t = useTexts();
  const styles = usePaletteStyles(makeStyles);
  const approval = useLoungeApproval({ signin, sweptCode, onReturn });
  return (
    <LayerFrame>
      <View style={styles.head}>
        {onReturn ? (
          <Focusable
            style={styles.back}
            hitSlop={BACK_MARGIN}
            accessibilityRole="button"
            accessibilityLabel={t(LOUNGE_COPY.back)}
            onPress={onReturn}
          >
            <Icon name="arrow-left" />
          </Focusable>
        ) : null}
        <StyledText variant="overline">{t(LOUNGE_COPY.title)}</StyledText>
      </View>
      <Rule />
      <ScrollView {...fitScroll} contentContainerStyle={styles.content} keyboardShouldPersistTaps="handled">
        <StyledText variant="title">{t(LOUNGE_COPY.title)}</StyledText>
        <StyledText muted>{t(LOUNGE_COPY.about)}</StyledText>
        {signin ? (
          <Steps approval={approval} onSweepPress={onSweepPress} />
        ) : (
          <Panel tone="inset">
            <StyledText muted>{t(LOUNGE_COPY.signedOut)}</StyledText>
          </Panel>
        )}
      </ScrollView>
      <Outcome face={approval.face} />
    </LayerFrame>
  );
}

type Approval = ReturnType<typeof useLoungeApproval>;

function Steps({ approval, onSweepPress }: { approval: Approval; onSweepPress?: () => void }) {
  const t = useTexts();
  const styles = usePaletteStyles(makeStyles);
  const { code, fault } = approval;
  return (
    <View>
      <Step n={1} text={t(LOUNGE_COPY.openScreen)} />
      {onSweepPress ? (
        <Step n={2} text={t(LOUNGE_COPY.scanStep)}>
          <Button variant="secondary" icon="scan" title={t(LOUNGE_COPY.scan)} onPress={onSweepPress} />
        </Step>
      ) : null}
      <Step n={onSweepPress ? 3 : 2} text={t(onSweepPress ? LOUNGE_COPY.codeOrScan : LOUNGE_COPY.codeOnly)}>
        <InputField
          label={t(LOUNGE_COPY.code)}
          icon="tv"
          value={code}
          onChangeText={approval.typeCode}
          autoCapitalize="characters"
          autoCorrect={false}
          returnKeyType="done"
          onSubmitEditing={approval.approve}
        />
        <Button title={t(LOUNGE_COPY.pair)} disabled={!approval.canApprove} onPress={approval.approve} />
        <View style={styles.note}>
          <EntryNote note={fault && pairingFaultText(fault)} />
        </View>
      </Step>
    </View>
  );
}

function Step({ n, text, children }: { n: number; text: string; children?: ReactNode }) {
  const styles = usePaletteStyles(makeStyles);
  return (
    <>
      <Rule />
      <View style={styles.step}>
        <View style={styles.words}>
          <StepIndex n={n} />
          <StyledText variant="subtitle" style={styles.text}>
            {text}
          </StyledText>
        </View>
        {children}
      </View>
    </>
  );
}

/** Lies over the whole page, its back button too. */
function Outcome({ face }: Pick<Approval, 'face'>) {
  const t = useTexts();
  const styles = usePaletteStyles(makeStyles);
  if (face === 'open') return null;
  return (
    <View style={styles.outcome} accessibilityLiveRegion="polite">
      {face === 'running' ? (
        <>
          <Spinner fill={false} />
          <StyledText variant="heading" style={styles.centred}>
            {t(LOUNGE_COPY.running)}
          </StyledText>
        </>
      ) : (
        <>
          <IconTile icon="check" size={DONE_TILE} />
          <StyledText variant="heading" style={styles.centred}>
            {t(LOUNGE_COPY.done)}
          </StyledText>
          <StyledText muted style={styles.centred}>
            {t(LOUNGE_COPY.doneAbout)}
          </StyledText>
        </>
      )}
    </View>
  );
}

function makeStyles({ colors, controlHeight, space }: Palette) {
  return StyleSheet.create({
    head: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: space.md,
      minHeight: controlHeight,
      paddingHorizontal: space.lg,
    },
    back: { paddingVertical: space.sm },
    content: { flexGrow: 1, gap: space.md, padding: space.lg },
    step: { gap: space.md, paddingVertical: space.lg },
    words: { flexDirection: 'row', alignItems: 'baseline', gap: space.md },
    text: { flexShrink: 1 },
    // Its room is always kept, so that a fault moves nothing.
    note: { minHeight: space.lg },
    outcome: {
      ...StyleSheet.absoluteFill,
      alignItems: 'center',
      justifyContent: 'center',
      gap: space.md,
      padding: space.xl,
      backgroundColor: colors.background,
    },
    centred: { textAlign: 'center' },
  });
}
