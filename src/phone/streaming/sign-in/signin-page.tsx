import { type ImageSourcePropType, ScrollView, StyleSheet, View } from 'react-native';
import { useLanguagePick } from '@/features/account/language-pick';
import { useTexts } from '@/foundation';
import { Button, type Palette, Rule, Spinner, StyledText, usePalette, usePaletteStyles } from '@/kit';
import { fitScroll } from '@/phone/kit/fit-scroll';
import { LayerFrame } from '@/phone/kit/layer-frame';
import { PickSheet } from '@/phone/kit/pick-sheet';
import type { SigninWays } from '@/shell/launch/launch-router';
import { SIGNIN_COPY } from '@/shell/signin/copy';
import {
  CredentialFields,
  EntryNote,
  LocaleTrigger,
  MarqueLockup,
  useSignInForm,
} from '@/shell/signin/credential-form';
import { PHONE_SIGNIN_COPY } from './copy';

interface SigninPageProps extends SigninWays {
  marqueName: string;
  logoSource?: ImageSourcePropType | null;
  appVersion?: string;
  /** Given while new accounts may be made. */
  onJoin?: () => void;
  /** A link is signing somebody in. */
  linkBusy?: boolean;
  linkError?: string | null;
}

export default function SigninPage({ marqueName, logoSource, appVersion, ...form }: SigninPageProps) {
  const { space } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  return (
    <LayerFrame>
      <ScrollView
        {...fitScroll}
        contentContainerStyle={styles.page}
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
      >
        <Rule level={3} />
        <View style={styles.marque}>
          <MarqueLockup source={logoSource} name={marqueName} height={space.xl} />
        </View>
        <Rule />
        <SigninForm {...form} />
        <Rule />
        <Foot appVersion={appVersion} />
      </ScrollView>
    </LayerFrame>
  );
}

function SigninForm({
  onCredentials,
  storedSignin,
  onJoin,
  linkBusy = false,
  linkError,
}: Omit<SigninPageProps, 'marqueName'>) {
  const t = useTexts();
  const styles = usePaletteStyles(makeStyles);
  const form = useSignInForm(onCredentials, storedSignin);
  const busy = form.busy || linkBusy;
  return (
    <View style={styles.middle}>
      <View style={styles.form}>
        <StyledText variant="overline">{t(PHONE_SIGNIN_COPY.overline)}</StyledText>
        <StyledText variant="title">{t(SIGNIN_COPY.title)}</StyledText>
        <StyledText muted>{t(SIGNIN_COPY.about)}</StyledText>
        <CredentialFields
          handle={form.handle}
          secret={form.secret}
          onHandle={form.setHandle}
          onSecret={form.setSecret}
          onSubmit={form.submit}
          preferFocus
        />
        <Button title={t(SIGNIN_COPY.signIn)} disabled={busy || !form.ready} onPress={form.submit} />
        <View style={styles.outcome}>
          {busy ? <Spinner size="small" fill={false} /> : null}
          {linkBusy ? (
            <EntryNote note={t(PHONE_SIGNIN_COPY.linkRuns)} tone="plain" />
          ) : (
            <EntryNote note={form.error ?? linkError} />
          )}
        </View>
        {onJoin ? (
          <>
            <View style={styles.divider}>
              <View style={styles.line} />
              <StyledText variant="caption" muted>
                {t(PHONE_SIGNIN_COPY.joinLead)}
              </StyledText>
              <View style={styles.line} />
            </View>
            <Button variant="secondary" title={t(PHONE_SIGNIN_COPY.join)} onPress={onJoin} />
          </>
        ) : null}
      </View>
    </View>
  );
}

function Foot({ appVersion }: Pick<SigninPageProps, 'appVersion'>) {
  const t = useTexts();
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const pick = useLanguagePick();
  return (
    <View style={styles.foot}>
      <LocaleTrigger label={pick.label} onOpen={pick.show} />
      {appVersion ? (
        <StyledText variant="mono" color={colors.textTertiary}>
          v{appVersion}
        </StyledText>
      ) : null}
      <PickSheet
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

function makeStyles({ colors, line, space }: Palette) {
  return StyleSheet.create({
    page: { flexGrow: 1, paddingHorizontal: space.lg },
    marque: { paddingVertical: space.md, alignItems: 'flex-start' },
    middle: { flexGrow: 1, justifyContent: 'center', alignItems: 'center', paddingVertical: space.lg },
    form: { width: '100%', maxWidth: 440, gap: space.md },
    // Its room is always kept, so that the form stands still while a sign-in runs or fails.
    outcome: { flexDirection: 'row', alignItems: 'center', gap: space.sm, minHeight: space.xl },
    divider: { flexDirection: 'row', alignItems: 'center', gap: space.md },
    line: { flex: 1, height: line.hair, backgroundColor: colors.rule },
    foot: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      paddingVertical: space.sm,
      // The language begins where the page's texts begin.
      marginLeft: -space.sm,
    },
  });
}
