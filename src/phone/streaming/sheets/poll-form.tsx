import { StyleSheet, View } from 'react-native';
import { BULLETIN_COPY } from '@/features/account/bulletins/copy';
import { pollChips } from '@/features/account/bulletins/poll';
import { type PollFormProps, type PollQuestionProps, usePoll } from '@/features/account/bulletins/poll-state';
import { useTexts } from '@/foundation';
import { Button, InputField, type Palette, StyledText, usePaletteStyles } from '@/kit';
import { PillChip } from '@/phone/kit/pill-chip';

/** The questions of a bulletin. */
export function PollForm({ onBack, ...poll }: PollFormProps) {
  const t = useTexts();
  const styles = usePaletteStyles(makeStyles);
  const { entries, submit } = usePoll(poll);
  return (
    <View style={styles.form}>
      {entries.map((entry, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a question is its place; two may ask the same
        <Question key={place} {...entry} />
      ))}
      <View style={styles.buttons}>
        <Button shape="soft" title={t(BULLETIN_COPY.submit)} disabled={!submit} onPress={submit} />
        <Button shape="soft" variant="secondary" title={t(BULLETIN_COPY.back)} onPress={onBack} />
      </View>
    </View>
  );
}

function Question({ question, value, onChange }: PollQuestionProps) {
  const t = useTexts();
  const styles = usePaletteStyles(makeStyles);
  const { prompt, required } = question;
  return (
    <View style={styles.question}>
      <StyledText>{required ? t(BULLETIN_COPY.requiredPrompt, { prompt }) : prompt}</StyledText>
      {question.kind === 'freetext' ? (
        <InputField
          value={typeof value === 'string' ? value : ''}
          onChangeText={onChange}
          accessibilityLabel={prompt}
          autoCapitalize="sentences"
          multiline
        />
      ) : (
        <View style={styles.chips}>
          {pollChips(question, value).map(({ label, picked, next }) => (
            <PillChip key={label} label={label} selected={picked} onPress={() => onChange(next)} />
          ))}
        </View>
      )}
    </View>
  );
}

function makeStyles({ spacing }: Palette) {
  return StyleSheet.create({
    form: { gap: spacing(5), marginTop: spacing(2) },
    question: { gap: spacing(2) },
    chips: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing(2) },
    buttons: { gap: spacing(3) },
  });
}
