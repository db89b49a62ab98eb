import { hasNormalValues } from './quality';

it.each([
  [6.5, 0.2, true],
  [8.5, 4, true],
  [6.4, 1, false],
  [8.6, 1, false],
  [7, 0.1, false],
  [7, 4.1, false],
  [null, 1, false],
  [7, undefined, false],
])('hasNormalValues() returns $2 for pH $0 and $1 ppm of chlorine', (ph_vl_ct, chlrn_vl_ct, normal) => {
  expect(hasNormalValues({ ph_vl_ct, chlrn_vl_ct })).toBe(normal);
});
