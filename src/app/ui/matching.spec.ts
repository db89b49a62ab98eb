import { matching } from './matching';

describe('matching', () => {
  const rows = [
    { id: 4711, name: 'Garbage', tickets: [{ street: 'Lake Road' }] },
    { id: 12, name: 'నీరు', tickets: [{ street: null }] },
  ];

  it.each([
    ['', [4711, 12]],
    ['  ', [4711, 12]],
    ['gARB', [4711]],
    ['711', [4711]],
    ['lake road ', [4711]],
    ['నీ', [12]],
    ['garbagelake', []],
    ['null', []],
  ])('finds "%s"', (search, ids) => {
    expect(matching(rows, search).map(({ id }) => id)).toEqual(ids);
  });
});
