import type { PollAnswer } from './queries';
import type { PollQuestion } from './records';

/** What a question was answered with so far: a rating, a text, or the picked options. */
export type PollValue = number | string | readonly string[] | null;

export function pollAnswered(question: PollQuestion, value: PollValue): boolean {
  switch (question.kind) {
    case 'rate':
      return typeof value === 'number' && value >= question.low && value <= question.high;
    case 'single':
      return typeof value === 'string' && question.options.includes(value);
    case 'multi':
      return Array.isArray(value) && value.length > 0;
    case 'freetext':
      return typeof value === 'string' && value.trim() !== '';
  }
}

export function pollAnswers(questions: readonly PollQuestion[], values: readonly PollValue[]): PollAnswer[] {
  return questions.flatMap((question, place) => {
    const value = values[place] ?? null;
    if (value === null || !pollAnswered(question, value)) return [];
    return [{ question: question.prompt, answer: question.kind === 'freetext' ? `${value}`.trim() : value }];
  });
}

export const pollReady = (questions: readonly PollQuestion[], values: readonly PollValue[]): boolean =>
  questions.every((question, place) => !question.required || pollAnswered(question, values[place] ?? null));

const rateSteps = ({ low, high }: { low: number; high: number }): number[] =>
  Array.from({ length: Math.max(0, Math.floor(high - low) + 1) }, (_, step) => low + step);

/** What can be pressed to answer a question, and what each press makes of the answer. */
export function pollChips(question: Exclude<PollQuestion, { kind: 'freetext' }>, value: PollValue) {
  if (question.kind === 'rate') {
    return rateSteps(question).map((step) => ({ label: `${step}`, picked: value === step, next: step }));
  }
  return question.options.map((option) =>
    question.kind === 'single'
      ? { label: option, picked: value === option, next: option }
      : { label: option, picked: Array.isArray(value) && value.includes(option), next: toggleChoice(value, option) },
  );
}

export function toggleChoice(value: PollValue, option: string): string[] {
  const picked: readonly string[] = Array.isArray(value) ? value : [];
  return picked.includes(option) ? picked.filter((one) => one !== option) : [...picked, option];
}
