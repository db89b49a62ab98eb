import { levelOf, percentOf } from './svm-wise';

const counts = { TOT_SEC_EMP_CNT: 0, TOT_SEC_EMP_IN: 0, TOT_SEC_VV_CNT: 0, TOT_VOL_IN: 0 };

it.each([
  [{ DISTRICT_NAME: 'Ostrav East' }, 'DISTRICT'],
  [{ DISTRICT_NAME: 'Ostrav East', MANDAL_NAME: 'Sagaram' }, 'Ulb'],
  [{ SECRETARIAT_NAME: 'Lake View-3', MANDAL_NAME: '' }, 'SECRETARIAT'],
  [undefined, 'DISTRICT'],
])('names the level by the first row: %o', (row, level) => {
  expect(levelOf(row ? [{ ...counts, ...row }] : [])).toBe(level);
});

it.each([
  [29, 200, '15%'],
  [1, 3, '33%'],
  [0, 0, '0%'],
])('%d of %d are %s', (present, total, percent) => expect(percentOf(present, total)).toBe(percent));
