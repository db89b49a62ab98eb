import { balance, isTooMuch, takenByOthers, together } from './weights';

it.each([
  [10, 5, 12, 3, false],
  [10, '5.25', '0.1', 15.15, false],
  [undefined, 10, undefined, 10, false],
  [2, 3, 5.01, 0, true],
  [-2, 5, 5, 0, false],
  [0.1, 0.2, 0.3, 0, false],
  [3, 12.344, 15.344, 0, false],
])(
  'from %s, with %s received and %s processed, %s is left',
  (previous, received, processed, left, tooMuch) => {
    expect([balance(previous, received, processed), isTooMuch(previous, received, processed)]).toEqual([
      left,
      tooMuch,
    ]);
  },
);

it.each([
  ['of what lay there', { gnrtd_wt: 10, prcsnd_wt: 8 }, 1],
  ['nothing that is known to be theirs', { gnrtd_wt: 0, prcsnd_wt: 0 }, 0],
])('other kinds of waste have taken %s', (_, all, taken) => {
  expect(takenByOthers(all, { gnrtd_wt: 4, prcsnd_wt: 1 })).toBe(taken);
});

it('adds weights that come as numbers, digits or not at all', () => {
  const rows = [{ tdy_gnrtd_wt_ct: 0.1 }, { tdy_gnrtd_wt_ct: '0.2' as never, unprcsd_wt: 3 }, {}];
  expect(together(rows)).toEqual({ received: 0.3, processed: 0, left: 3 });
});
