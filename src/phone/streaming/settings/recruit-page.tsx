import { useRef } from 'react';
import { ScrollView, StyleSheet, type TextInput, View } from 'react-native';
import { RECRUIT_COPY } from '@/features/account/recruit/copy';
import { useRecruitForm } from '@/features/account/recruit/form';
import { useTexts } from '@/foundation';
import {
  Button,
  Focusable,
  Icon,
  InputField,
  leadsTo,
  type Palette,
  Spinner,
  StyledText,
  usePalette,
  usePaletteStyles,
} from '@/kit';
import { fitScroll } from '@/phone/kit/fit-scroll';
import { useCarefulLeave } from '@/phone/kit/leave-question';
import { PickSheet } from '@/phone/kit/pick-sheet';
import { DoorPage } from './door-page';

/** Invites a friend by telephone. */
export function RecruitPage({ onBack }: { onBack: () => void }) {
  const t = useTexts();
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const form = useRecruitForm();
  const number = useRef<TextInput>(null);
  const { lead, reward, tail } = form.head;
  const leave = useCarefulLeave(Boolean(form.name || form.phone), onBack);
  return (
    <DoorPage title={RECRUIT_COPY.title} onBack={leave}>
      <ScrollView {...fitScroll} contentContainerStyle={styles.page}>
        <View style={styles.column}>
          <View style={styles.gift}>
            <Icon name="gift" size={112} color={colors.accentInk} />
          </View>
          <StyledText variant="title" style={styles.words}>
            {lead}
            <StyledText variant="title" color={colors.accentInk}>
              {reward}
            </StyledText>
            {tail}
          </StyledText>
          <StyledText muted style={styles.words}>
            {form.body}
          </StyledText>
          <InputField
            value={form.name}
            onChangeText={form.setName}
            placeholder={t(RECRUIT_COPY.namePlaceholder)}
            accessibilityLabel={t(RECRUIT_COPY.namePlaceholder)}
            autoCapitalize="words"
            {...leadsTo(number)}
          />
          <View style={styles.row}>
            <Focusable
              onPress={form.openPicker}
              accessibilityRole="button"
              accessibilityLabel={t(RECRUIT_COPY.dialLabel)}
              style={styles.dial}
            >
              <StyledText>{form.face}</StyledText>
              <Icon name="chevron-down" size={18} color={colors.textSecondary} />
            </Focusable>
            <InputField
              ref={number}
              value={form.phone}
              onChangeText={form.setPhone}
              placeholder={t(RECRUIT_COPY.phonePlaceholder)}
              accessibilityLabel={t(RECRUIT_COPY.phonePlaceholder)}
              keyboardType="phone-pad"
              textContentType="telephoneNumber"
              style={styles.phone}
            />
          </View>
          <View style={styles.send}>
            {form.pending ? (
              <Spinner size="small" fill={false} />
            ) : (
              <Button title={t(RECRUIT_COPY.send)} disabled={!form.canSend} onPress={form.send} />
            )}
          </View>
          <StyledText variant="caption" muted tKey={RECRUIT_COPY.footnote} style={styles.words} />
        </View>
      </ScrollView>
      <PickSheet
        visible={form.picking}
        title={t(RECRUIT_COPY.pickTitle)}
        options={form.options}
        selectedKey={form.chosenKey ?? ''}
        onSelect={form.choose}
        onClose={form.closePicker}
      />
    </DoorPage>
  );
}

export default RecruitPage;

function makeStyles({ colors, controlHeight, line, spacing }: Palette) {
  return StyleSheet.create({
    page: { alignItems: 'center', padding: spacing(4), paddingBottom: spacing(8) },
    column: { width: '100%', maxWidth: 480, gap: spacing(4) },
    gift: { alignSelf: 'center' },
    words: { textAlign: 'center' },
    row: { flexDirection: 'row', gap: spacing(2) },
    dial: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing(1),
      minHeight: controlHeight,
      paddingHorizontal: spacing(3),
      borderWidth: line.rule,
      borderColor: colors.rule2,
      backgroundColor: colors.surface,
    },
    phone: { flex: 1 },
    send: { alignItems: 'center', justifyContent: 'center', minHeight: controlHeight },
  });
}
