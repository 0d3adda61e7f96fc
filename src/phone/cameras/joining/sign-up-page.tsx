import { useEffect, useRef, useState } from 'react';
import { type ImageSourcePropType, ScrollView, StyleSheet, type TextInput, View } from 'react-native';
import { SIGHT_COPY } from '@/cameras/copy';
import { type JoinFault, type JoinForm, joinMember, MIN_SECRET_LENGTH } from '@/cameras/member-book';
import { useMemberKit } from '@/cameras/member-hooks';
import { useTexts } from '@/foundation';
import {
  Button,
  InputField,
  leadsTo,
  type Palette,
  Rule,
  Spinner,
  StyledText,
  usePalette,
  usePaletteStyles,
} from '@/kit';
import { fitScroll } from '@/phone/kit/fit-scroll';
import { IconPress } from '@/phone/kit/icon-press';
import { LayerFrame } from '@/phone/kit/layer-frame';
import { useCarefulLeave } from '@/phone/kit/leave-question';
import { MarqueLockup } from '@/shell/signin/credential-form';
import { JOIN_COPY, JOIN_FAULT_COPY } from './copy';

const BACK_GLYPH = 22;
const EMPTY: JoinForm = { username: '', email: '', password: '' };

interface SignUpPageProps {
  onClose: () => void;
  marqueName: string;
  logoSource?: ImageSourcePropType | null;
}

/** The form, and one join at a time. */
function useJoinForm() {
  const kit = useMemberKit();
  const [form, setForm] = useState(EMPTY);
  const [fault, setFault] = useState<JoinFault | null>(null);
  const [busy, setBusy] = useState(false);
  const running = useRef(false);
  const left = useRef(false);
  useEffect(() => {
    left.current = false;
    return () => {
      left.current = true;
    };
  }, []);
  const change = (part: Partial<JoinForm>) => {
    setForm((now) => ({ ...now, ...part }));
    setFault(null);
  };
  const submit = async () => {
    if (running.current) return;
    running.current = true;
    setBusy(true);
    setFault(null);
    const outcome = await joinMember(kit, form, () => !left.current);
    if (left.current) return;
    running.current = false;
    setBusy(false);
    setFault(outcome);
  };
  const filled = Boolean(form.username.trim() && form.email.trim() && form.password);
  const entered = Object.values(form).some(Boolean);
  return { form, fault, busy, entered, ready: filled && !busy, change, submit };
}

/** Where somebody new makes an account for their cameras. Once they have one they are signed in, and the page goes. */
export default function SignUpPage({ onClose, marqueName, logoSource }: SignUpPageProps) {
  const t = useTexts();
  const { space } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const join = useJoinForm();
  const leave = useCarefulLeave(join.entered, onClose);
  return (
    <LayerFrame>
      <ScrollView {...fitScroll} contentContainerStyle={styles.page} showsVerticalScrollIndicator={false}>
        <Rule level={3} />
        <View style={styles.head}>
          <IconPress
            icon="arrow-left"
            size={BACK_GLYPH}
            style={styles.back}
            hitSlop={8}
            label={t(SIGHT_COPY.back)}
            onPress={leave}
          />
          {logoSource ? <MarqueLockup source={logoSource} name={marqueName} height={space.xl} /> : null}
        </View>
        <Rule />
        <JoinFields {...join} />
        <Rule />
        <Button variant="ghost" title={t(JOIN_COPY.signIn)} onPress={leave} style={styles.foot} />
      </ScrollView>
    </LayerFrame>
  );
}

function JoinFields({ form, fault, busy, ready, change, submit }: ReturnType<typeof useJoinForm>) {
  const t = useTexts();
  const styles = usePaletteStyles(makeStyles);
  const email = useRef<TextInput>(null);
  const password = useRef<TextInput>(null);
  return (
    <View style={styles.middle}>
      <View style={styles.form}>
        <StyledText variant="overline" tKey={JOIN_COPY.create} />
        <StyledText variant="display" tKey={JOIN_COPY.title} />
        <StyledText muted tKey={JOIN_COPY.about} />
        <InputField
          label={t(JOIN_COPY.username)}
          icon="user"
          value={form.username}
          onChangeText={(username) => change({ username })}
          textContentType="username"
          autoComplete="username"
          {...leadsTo(email)}
        />
        <InputField
          ref={email}
          label={t(JOIN_COPY.email)}
          icon="mail"
          value={form.email}
          onChangeText={(email) => change({ email })}
          keyboardType="email-address"
          textContentType="emailAddress"
          autoComplete="email"
          {...leadsTo(password)}
        />
        <InputField
          ref={password}
          label={t(JOIN_COPY.password)}
          icon="lock"
          value={form.password}
          onChangeText={(password) => change({ password })}
          secureTextEntry
          textContentType="newPassword"
          autoComplete="new-password"
          returnKeyType="done"
          onSubmitEditing={submit}
        />
        <Button title={t(JOIN_COPY.create)} disabled={!ready} onPress={submit} />
        <View style={styles.outcome}>
          {busy && <Spinner size="small" fill={false} />}
          {fault && <FaultBox fault={fault} />}
        </View>
      </View>
    </View>
  );
}

function FaultBox({ fault }: { fault: JoinFault }) {
  const t = useTexts();
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  return (
    <View accessibilityLiveRegion="polite" style={styles.fault}>
      <StyledText variant="caption" color={colors.error}>
        {t(JOIN_FAULT_COPY[fault], { count: MIN_SECRET_LENGTH })}
      </StyledText>
    </View>
  );
}

function makeStyles({ colors, controlHeight, line, space }: Palette) {
  return StyleSheet.create({
    page: { flexGrow: 1, paddingHorizontal: space.lg },
    head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', paddingVertical: space.sm },
    // Its glyph begins where the page's texts begin.
    back: {
      alignItems: 'center',
      justifyContent: 'center',
      width: controlHeight,
      height: controlHeight,
      marginLeft: (BACK_GLYPH - controlHeight) / 2,
    },
    middle: { flexGrow: 1, justifyContent: 'center', alignItems: 'center', paddingVertical: space.lg },
    form: { width: '100%', maxWidth: 440, gap: space.md },
    // Its room is always kept, so that the form stands still while a join runs or fails.
    outcome: { minHeight: space.xxl, justifyContent: 'center', alignItems: 'flex-start' },
    fault: {
      alignSelf: 'stretch',
      padding: space.sm,
      borderLeftWidth: line.strong,
      borderLeftColor: colors.error,
      backgroundColor: colors.errorWash,
    },
    foot: { marginVertical: space.sm },
  });
}
