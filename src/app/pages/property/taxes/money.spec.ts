import { scaleAmounts } from './money';

it.each([
  [[25_000_000, 12_500_000], 'Cr', [2.5, 1.3]],
  [[2_500_000, 90_000], 'L', [25, 0.9]],
  [[61_000, undefined], 'K', [61, null]],
  [[0, 12], '', [0, 12]],
  [['11,53,416', '61,000'], 'L', [11.5, 0.6]],
])('scaleAmounts() picks the unit by the highest amount', (amounts, unit, values) => {
  expect(scaleAmounts(amounts)).toEqual({ unit, values });
});
