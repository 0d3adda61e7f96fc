import { useState } from 'react';
import { type PollValue, pollAnswers, pollReady } from './poll';
import type { PollAnswer } from './queries';
import type { PollQuestion } from './records';

export interface PollFormProps {
  questions: readonly PollQuestion[];
  onSubmit: (answers: PollAnswer[]) => void;
  onBack: () => void;
}

export interface PollQuestionProps {
  question: PollQuestion;
  value: PollValue;
  onChange: (value: PollValue) => void;
}

/** The questions with what was answered so far; `submit` is missing until those that need an answer have one. */
export function usePoll({ questions, onSubmit }: Pick<PollFormProps, 'questions' | 'onSubmit'>) {
  const [values, setValues] = useState<readonly PollValue[]>(() => questions.map(() => null));
  const entries = questions.map(
    (question, place): PollQuestionProps => ({
      question,
      value: values[place] ?? null,
      onChange: (value) => setValues((now) => now.map((old, at) => (at === place ? value : old))),
    }),
  );
  return { entries, submit: pollReady(questions, values) ? () => onSubmit(pollAnswers(questions, values)) : undefined };
}
