import { toNumberIfPossible, fillFromOtherKeys } from './legacy-values';

it('toNumberIfPossible() converts only texts that are valid numbers', () => {
  const stored = ['7.20', 5, '7,2', '<0.2', '1200 KL', '', null, undefined];
  expect(stored.map(toNumberIfPossible)).toEqual([7.2, 5, '7,2', '<0.2', '1200 KL', '', null, undefined]);
});

it('fillFromOtherKeys() replaces only empty values', () => {
  const rows: { a?: string | null; b?: string }[] = [
    { a: 'a', b: 'b' },
    { a: '', b: 'b' },
    { b: 'b' },
    { a: null },
  ];
  expect(rows.map((row) => fillFromOtherKeys(row, { a: 'b' }).a)).toEqual(['a', 'b', 'b', null]);
});
