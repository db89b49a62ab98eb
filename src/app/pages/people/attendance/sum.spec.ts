import { sum } from './sum';

it('adds counts that come as text, or not at all', () => {
  expect(sum('5', 7, null, undefined)).toBe(12);
});
