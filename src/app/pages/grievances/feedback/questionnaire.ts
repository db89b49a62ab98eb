import { Field, Values } from '@app/ui/fields/fields';
import { AnswerPart, Question } from './feedback.records';

/** The form field for each kind of answer. Questions of other kinds aren't shown. */
const FIELD_KINDS: Record<string, Field['kind'] | 'line'> = {
  'Single Select': 'choice',
  Decimal: 'number',
  Int: 'number',
  Text: 'line',
  text_area: 'lines',
};

const fieldKeyOf = ({ qstn_nm }: Question, questionIndex: number, partIndex: number) =>
  `${questionIndex}/${partIndex} ${qstn_nm}`;

export const toFields = (questions: readonly Question[]): Field[] =>
  questions.flatMap((question, index) =>
    (question.details ?? []).flatMap(({ qstn_type_nm = '', radiooptions }, partIndex): Field[] => {
      const kind = FIELD_KINDS[qstn_type_nm];
      if (!kind) return [];
      const name = question.qstn_nm ?? '–';
      return [
        {
          key: fieldKeyOf(question, index, partIndex),
          label: partIndex ? `${name} (${partIndex + 1})` : name,
          kind: kind === 'line' ? undefined : kind,
          asRadioButtons: true,
          min: -Infinity,
          max: Infinity,
          options: radiooptions?.map(({ optn_id, optn_nm }) => ({ id: optn_id, name: optn_nm })),
        },
      ];
    }),
  );

export const withAnswers = (questions: readonly Question[], typed: Values): Question[] =>
  questions.map((question, index) => ({
    ...question,
    details: question.details?.map((part, partIndex) => ({
      ...part,
      ...toAnswer(part, typed[fieldKeyOf(question, index, partIndex)]),
    })),
  }));

function toAnswer({ qstn_type_nm = '' }: AnswerPart, typed: unknown): Partial<AnswerPart> {
  const kind = FIELD_KINDS[qstn_type_nm];
  if (!kind || typed === undefined) return {};
  if (kind === 'choice') return { optn_id: String(typed) };
  if (kind === 'number') return { valve: typed === '' ? null : Number(typed) };
  return { valve: String(typed) };
}
