import { isNormal } from './quality';

it.each([
  [6.5, 0.2, true],
  [8.5, 4, true],
  [6.4, 1, false],
  [8.6, 1, false],
  [7, 0.1, false],
  [7, 4.1, false],
  [null, 1, false],
  [7, undefined, false],
])('pH %s and chlorine %s are normal: %s', (ph_vl_ct, chlrn_vl_ct, normal) => {
  expect(isNormal({ ph_vl_ct, chlrn_vl_ct })).toBe(normal);
});
