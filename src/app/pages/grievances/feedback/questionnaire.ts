import { Field, Values } from '@app/ui/fields/fields';
import { AnswerPart, Question } from './feedback.records';

/** How each kind of answer is asked for. The server may send kinds that aren't known here: they stay unasked. */
const KINDS: Record<string, Field['kind'] | 'line'> = {
  'Single Select': 'choice',
  Decimal: 'number',
  Int: 'number',
  Text: 'line',
  text_area: 'lines',
};

/** By their place too: two questions may have the same text. */
const keyOf = ({ qstn_nm }: Question, question: number, part: number) => `${question}/${part} ${qstn_nm}`;

/** A field for each part of each question. */
export const fieldsOfQuestions = (questions: readonly Question[]): Field[] =>
  questions.flatMap((question, at) =>
    (question.details ?? []).flatMap(({ qstn_type_nm = '', radiooptions }, i): Field[] => {
      const kind = KINDS[qstn_type_nm];
      if (!kind) return [];
      const name = question.qstn_nm ?? '–';
      return [
        {
          key: keyOf(question, at, i),
          label: i ? `${name} (${i + 1})` : name,
          kind: kind === 'line' ? undefined : kind,
          few: true,
          min: -Infinity,
          max: Infinity,
          options: radiooptions?.map(({ optn_id, optn_nm }) => ({ id: optn_id, name: optn_nm })),
        },
      ];
    }),
  );

/** The questions as they were sent, with what was answered. */
export const answered = (questions: readonly Question[], typed: Values): Question[] =>
  questions.map((question, at) => ({
    ...question,
    details: question.details?.map((part, i) => ({
      ...part,
      ...answerOf(part, typed[keyOf(question, at, i)]),
    })),
  }));

function answerOf({ qstn_type_nm = '' }: AnswerPart, typed: unknown): Partial<AnswerPart> {
  const kind = KINDS[qstn_type_nm];
  if (!kind || typed === undefined) return {};
  if (kind === 'choice') return { optn_id: String(typed) };
  if (kind === 'number') return { valve: typed === '' ? null : Number(typed) };
  return { valve: String(typed) };
}
