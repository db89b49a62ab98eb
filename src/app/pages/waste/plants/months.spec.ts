import { weightsByMonth } from './months';

it('weightsByMonth() returns 0 for months without a row', () => {
  const rows = [
    { mnth_nm: 'December', prcsnd_wt: '12.5' as never },
    { mnth_nm: 'March', prcsnd_wt: null },
    { mnth_nm: 'January', prcsnd_wt: 3 },
  ];
  expect(weightsByMonth(rows)).toEqual([3, 0, null, 0, 0, 0, 0, 0, 0, 0, 0, 12.5]);
});
