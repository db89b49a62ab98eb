import { areaLevelOf, formatPercent } from './staff-areas';

const counts = { TOT_SEC_EMP_CNT: 0, TOT_SEC_EMP_IN: 0, TOT_SEC_VV_CNT: 0, TOT_VOL_IN: 0 };

it.each([
  ['rows of districts', { DISTRICT_NAME: 'Ostrav East' }, 'DISTRICT'],
  ['rows of towns', { DISTRICT_NAME: 'Ostrav East', MANDAL_NAME: 'Sagaram' }, 'Ulb'],
  ['rows of secretariats', { SECRETARIAT_NAME: 'Lake View-3', MANDAL_NAME: '' }, 'SECRETARIAT'],
  ['an empty list', undefined, 'DISTRICT'],
])('areaLevelOf() returns "$2" for %s', (_, row, level) => {
  expect(areaLevelOf(row ? [{ ...counts, ...row }] : [])).toBe(level);
});

it.each([
  [29, 200, '15%'],
  [1, 3, '33%'],
  [0, 0, '0%'],
])('formatPercent() formats %d of %d as %s', (present, total, percent) =>
  expect(formatPercent(present, total)).toBe(percent),
);
