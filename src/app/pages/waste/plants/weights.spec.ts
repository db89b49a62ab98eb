import { calculateWasteLeft, calculatePreviousWaste, sumWeights } from './weights';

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
])('calculateWasteLeft(%s, %s, %s) returns %s', (previous, received, processed, left) => {
  expect(calculateWasteLeft(previous, received, processed)).toBe(left);
});

it.each([1.005, 1.055, 1.065])(
  'calculatePreviousWaste() reverses calculateWasteLeft() when %s was received',
  (received) => {
    expect(calculatePreviousWaste(calculateWasteLeft(3, received, 0).toFixed(2), received, 0)).toBe(3);
  },
);

it('sumWeights() adds weights that are numbers or texts', () => {
  const rows = [{ tdy_gnrtd_wt_ct: 0.1 }, { tdy_gnrtd_wt_ct: '0.2' as never, unprcsd_wt: 3 }, {}];
  expect(sumWeights(rows)).toEqual({ received: 0.3, processed: 0, left: 3 });
});
