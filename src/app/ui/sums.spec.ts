import { formatNumber, sum } from './sums';

it.each([
  [12500000, '1,25,00,000'],
  ['1234567.891', '12,34,567.89'],
  [999, '999'],
  [null, '0'],
  ['--', '0'],
])('formatNumber() formats %s as %s', (value, text) => expect(formatNumber(value)).toBe(text));

it('sum() counts missing and unreadable values as 0', () => {
  expect(sum(['5', 7, null, undefined, '--'])).toBe(12);
});
