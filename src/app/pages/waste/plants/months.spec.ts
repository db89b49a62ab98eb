import { monthly } from './months';

it('puts each weight at its month: none is 0, an unknown one a gap', () => {
  const rows = [
    { mnth_nm: 'December', prcsnd_wt: '12.5' as never },
    { mnth_nm: 'March', prcsnd_wt: null },
    { mnth_nm: 'January', prcsnd_wt: 3 },
  ];
  expect(monthly(rows)).toEqual([3, 0, null, 0, 0, 0, 0, 0, 0, 0, 0, 12.5]);
});
