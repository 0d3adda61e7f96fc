import type { ReactNode } from 'react';
import { type ImageSourcePropType, StyleSheet, View } from 'react-native';
import { useLanguagePick } from '@/features/account/language-pick';
import { useTexts } from '@/foundation';
import { Button, type Palette, Rule, Spinner, StyledText, usePalette, usePaletteStyles } from '@/kit';
import { LoungeSelectLayer } from '@/lounge';
import type { SavedSignin } from '@/state';
import { SIGNIN_COPY } from './copy';
import { CredentialFields, EntryNote, LocaleTrigger, type SignInAction, useSignInForm } from './credential-form';
import { usePairingScreen } from './pairing';
import { LinkingPanel } from './pairing-panel';

export interface LoungeSigninPageProps {
  onCredentials: SignInAction;
  unitUuid: string;
  deviceName?: string;
  pollIntervalMs?: number;
  marqueName: string;
  appVersion?: string;
  storedSignin: SavedSignin | null;
  renderQr?: (text: string, size: number) => ReactNode;
  logoSource?: ImageSourcePropType | null;
}

/** Two ways in, side by side: a phone's approval, or typing. A typed letter draws only the form anew. */
export function LoungeSigninPage(props: LoungeSigninPageProps) {
  const styles = usePaletteStyles(makeStyles);
  return (
    <View style={styles.page}>
      <PairingSide {...props} />
      <Rule vertical />
      <FormSide {...props} />
    </View>
  );
}

function PairingSide({
  onCredentials,
  unitUuid,
  deviceName = 'TV',
  pollIntervalMs,
  marqueName,
  renderQr,
  logoSource,
}: LoungeSigninPageProps) {
  const t = useTexts();
  const pairing = usePairingScreen({
    deviceId: unitUuid,
    deviceName,
    everyMs: pollIntervalMs,
    onSignIn: onCredentials,
  });
  return (
    <LinkingPanel
      ticket={pairing.pairing}
      error={pairing.error}
      canRenew={pairing.canRenew}
      onRenew={pairing.renew}
      renderQr={renderQr}
      logoSource={logoSource}
      marqueName={marqueName || t(SIGNIN_COPY.signIn)}
    />
  );
}

function FormSide({ onCredentials, storedSignin, appVersion }: LoungeSigninPageProps) {
  const t = useTexts();
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const form = useSignInForm(onCredentials, storedSignin);
  const pick = useLanguagePick();
  return (
    <View style={styles.side}>
      <View style={styles.form}>
        <StyledText variant="overline">{t(SIGNIN_COPY.signIn)}</StyledText>
        <StyledText variant="title">{t(SIGNIN_COPY.title).replace(/\n/g, ' ')}</StyledText>
        <StyledText muted>{t(SIGNIN_COPY.about)}</StyledText>
        <CredentialFields
          handle={form.handle}
          secret={form.secret}
          onHandle={form.setHandle}
          onSecret={form.setSecret}
          onSubmit={form.submit}
          preferFocus
        />
        <Button title={t(SIGNIN_COPY.signIn)} disabled={form.busy || !form.ready} onPress={form.submit} />
        <View style={styles.outcome}>
          {form.busy ? <Spinner size="small" fill={false} /> : null}
          <EntryNote note={form.error} />
        </View>
        <Rule />
        <View style={styles.foot}>
          <LocaleTrigger label={pick.label} onOpen={pick.show} />
          {appVersion ? (
            <StyledText variant="mono" color={colors.textTertiary}>
              v{appVersion}
            </StyledText>
          ) : null}
        </View>
      </View>
      <LoungeSelectLayer
        visible={pick.open}
        title={t(SIGNIN_COPY.language)}
        options={pick.options}
        selectedKey={pick.selectedKey}
        onSelect={pick.choose}
        onClose={pick.hide}
      />
    </View>
  );
}

function makeStyles({ colors, space }: Palette) {
  return StyleSheet.create({
    page: { flex: 1, flexDirection: 'row', backgroundColor: colors.background },
    side: {
      flex: 1,
      alignItems: 'center',
      justifyContent: 'center',
      padding: space.xl,
      backgroundColor: colors.surface,
    },
    form: { width: '100%', maxWidth: 640, gap: space.md },
    // Its room is always kept, so that the form stands still while a sign-in runs or fails.
    outcome: { minHeight: space.xl, justifyContent: 'center', alignItems: 'flex-start' },
    foot: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  });
}
