import { after, beforeThat, together } from './weights';

it.each([
  [10, 5, 12, 3],
  [10, '5.25', '0.1', 15.15],
  ['1,464.50', 10, undefined, 1474.5],
  [undefined, 10, undefined, 10],
  [2, 3, 5.01, -0.01],
  [-2, 5, 5, -2],
  [0.1, 0.2, 0.3, 0],
  [3, 12.344, 15.344, 0],
  [0, 1.005, 0, 1.01],
])('from %s, with %s received and %s processed, %s is left', (previous, received, processed, left) => {
  expect(after(previous, received, processed)).toBe(left);
});

it.each([1.005, 1.055, 1.065])(
  'knows what lay there before %s came in, of what was left then',
  (received) => {
    expect(beforeThat(after(3, received, 0).toFixed(2), received, 0)).toBe(3);
  },
);

it('adds weights that come as numbers, digits or not at all', () => {
  const rows = [{ tdy_gnrtd_wt_ct: 0.1 }, { tdy_gnrtd_wt_ct: '0.2' as never, unprcsd_wt: 3 }, {}];
  expect(together(rows)).toEqual({ received: 0.3, processed: 0, left: 3 });
});
