import { asNumber, byEitherName } from './legacy-values';

it('makes a number only of a text that is one', () => {
  const stored = ['7.20', 5, '7,2', '<0.2', '1200 KL', '', null, undefined];
  expect(stored.map(asNumber)).toEqual([7.2, 5, '7,2', '<0.2', '1200 KL', '', null, undefined]);
});

it('reads a field by whichever of its names is filled, the first one if both are', () => {
  const rows: { a?: string | null; b?: string }[] = [
    { a: 'a', b: 'b' },
    { a: '', b: 'b' },
    { b: 'b' },
    { a: null },
  ];
  expect(rows.map((row) => byEitherName(row, { a: 'b' }).a)).toEqual(['a', 'b', 'b', null]);
});
