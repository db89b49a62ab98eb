import { withAnswers, toFields } from './questionnaire';

const part = (qstn_type_nm: string, more = {}) => ({ qstn_type_nm, qstn_id: 7, ...more });
const QUESTIONS = [
  { qstn_nm: 'Clean?', details: [part('Single Select', { radiooptions: [{ optn_id: 3, optn_nm: 'Yes' }] })] },
  { qstn_nm: 'Bins', details: [part('Int'), part('Decimal')] },
  { qstn_nm: 'Why', details: [part('Text'), part('text_area'), part('text')] },
];

it('toFields() creates a field for each supported kind of question', () => {
  const asked = toFields(QUESTIONS).map(({ label, kind }) => [label, kind]);
  expect(asked).toEqual([
    ['Clean?', 'choice'],
    ['Bins', 'number'],
    ['Bins (2)', 'number'],
    ['Why', undefined],
    ['Why (2)', 'lines'],
  ]);
});

it('withAnswers() adds the answers to the questions', () => {
  const typed = {
    '0/0 Clean?': 3,
    '1/0 Bins': '2.5',
    '1/1 Bins': '',
    '2/0 Why': 'No cart',
    '2/1 Who?': 'Ravi',
  };
  const parts = withAnswers(QUESTIONS, typed).flatMap(({ details }) => details);
  expect(parts).toEqual([
    { ...QUESTIONS[0].details[0], optn_id: '3' },
    part('Int', { valve: 2.5 }),
    part('Decimal', { valve: null }),
    part('Text', { valve: 'No cart' }),
    part('text_area'),
    part('text'),
  ]);
});
