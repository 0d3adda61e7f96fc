import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { BULLETIN_COPY } from '@/features/account/bulletins/copy';
import { type PollValue, pollAnswers, pollChips, pollReady } from '@/features/account/bulletins/poll';
import type { PollAnswer } from '@/features/account/bulletins/queries';
import type { PollQuestion } from '@/features/account/bulletins/records';
import { useTexts } from '@/foundation';
import { Button, InputField, type Palette, StyledText, usePaletteStyles } from '@/kit';
import { PillChip } from '@/phone/kit/pill-chip';

interface PollFormProps {
  questions: readonly PollQuestion[];
  onSubmit: (answers: PollAnswer[]) => void;
  onBack: () => void;
}

/** The questions of a bulletin. */
export function PollForm({ questions, onSubmit, onBack }: PollFormProps) {
  const t = useTexts();
  const styles = usePaletteStyles(makeStyles);
  const [values, setValues] = useState<readonly PollValue[]>(() => questions.map(() => null));
  return (
    <View style={styles.form}>
      {questions.map((question, place) => (
        <Question
          // biome-ignore lint/suspicious/noArrayIndexKey: a question is its place; two may ask the same
          key={place}
          question={question}
          value={values[place] ?? null}
          onChange={(value) => setValues((now) => now.map((old, at) => (at === place ? value : old)))}
        />
      ))}
      <View style={styles.buttons}>
        <Button
          shape="soft"
          title={t(BULLETIN_COPY.submit)}
          disabled={!pollReady(questions, values)}
          onPress={() => onSubmit(pollAnswers(questions, values))}
        />
        <Button shape="soft" variant="secondary" title={t(BULLETIN_COPY.back)} onPress={onBack} />
      </View>
    </View>
  );
}

interface QuestionProps {
  question: PollQuestion;
  value: PollValue;
  onChange: (value: PollValue) => void;
}

function Question({ question, value, onChange }: QuestionProps) {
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
