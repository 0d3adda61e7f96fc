import { useCallback, useRef } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useTexts } from '@/foundation';
import {
  Button,
  type FocusNode,
  Icon,
  type Palette,
  Spinner,
  StyledText,
  useFocusSettled,
  usePalette,
  usePaletteStyles,
} from '@/kit';
import { LoungePressField, LoungeSelectLayer, useFocusLanding, useLoungeEntry } from '@/lounge';
import { RECRUIT_COPY } from '../copy';
import { useRecruitForm } from '../form';

/** Invites a friend by telephone. */
export default function RecruitLoungePage() {
  const t = useTexts();
  const { colors } = usePalette();
  const styles = usePaletteStyles(makeStyles);
  const form = useRecruitForm();
  const first = useRef<FocusNode | null>(null);
  const { lands, arrive } = useFocusLanding(first, 'form', useFocusSettled());
  const entry = useLoungeEntry();
  const keep = useCallback(
    (node: FocusNode | null) => {
      first.current = node;
      entry(node);
    },
    [entry],
  );
  const { lead, reward, tail } = form.head;
  return (
    <>
      <ScrollView showsVerticalScrollIndicator={false} contentContainerStyle={styles.page}>
        <View style={styles.column}>
          <View style={styles.centred}>
            <Icon name="gift" size={120} color={colors.accentInk} />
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
          </View>
          <LoungePressField
            ref={keep}
            value={form.name}
            onChangeText={form.setName}
            placeholder={t(RECRUIT_COPY.namePlaceholder)}
            preferred={lands}
            onFocus={arrive}
          />
          <View style={styles.row}>
            <Button
              title={form.face}
              accessibilityLabel={t(RECRUIT_COPY.dialLabel)}
              variant="secondary"
              shape="soft"
              icon="chevron-down"
              onPress={form.openPicker}
            />
            <LoungePressField
              grow
              value={form.phone}
              onChangeText={form.setPhone}
              placeholder={t(RECRUIT_COPY.phonePlaceholder)}
              keyboardType="phone-pad"
            />
          </View>
          <View style={styles.row}>
            <Button
              title={t(RECRUIT_COPY.send)}
              shape="soft"
              icon="gift"
              disabled={!form.canSend}
              onPress={form.send}
            />
            {form.pending && <Spinner size="small" fill={false} />}
          </View>
          <StyledText variant="caption" muted style={styles.words} tKey={RECRUIT_COPY.footnote} />
        </View>
      </ScrollView>
      <LoungeSelectLayer
        visible={form.picking}
        title={t(RECRUIT_COPY.pickTitle)}
        options={form.options}
        selectedKey={form.chosenKey ?? ''}
        onSelect={form.choose}
        onClose={form.closePicker}
      />
    </>
  );
}

function makeStyles({ spacing }: Palette) {
  return StyleSheet.create({
    page: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', padding: spacing(8) },
    column: { width: '100%', maxWidth: 720, gap: spacing(5) },
    centred: { alignItems: 'center', gap: spacing(3) },
    words: { textAlign: 'center' },
    row: { flexDirection: 'row', alignItems: 'center', gap: spacing(4) },
  });
}
