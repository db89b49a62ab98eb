import { createCoverageRows } from './coverage';

it.each([
  [
    'percentages with all decimals',
    { res_cvrd: 1, res_gts: 3, com_cvrd: 2, com_gts: 2, tot_gtes: 6 },
    ['Total(50 %)3 / 6', 'Residentails(33.33333333333333%)1/3', 'Commercial(100%)2/2'],
  ],
  [
    'no percentage when there are no gates',
    { res_cvrd: 1, res_gts: 4, com_gts: 0, tot_gtes: 4 },
    ['Total(0 %)0 / 4', 'Residentails(25%)1/4', 'Commercial0/0'],
  ],
  [
    '0 for missing counts',
    { res_cvrd: null, res_gts: '4', com_cvrd: '0', com_gts: '0', tot_gtes: null },
    ['Total0 / 0', 'Residentails(0%)0/4', 'Commercial0/0'],
  ],
])('createCoverageRows() shows %s', (_, counts, written) => {
  expect(createCoverageRows(counts).map((it) => it.label + it.percent + it.counts)).toEqual(written);
});
