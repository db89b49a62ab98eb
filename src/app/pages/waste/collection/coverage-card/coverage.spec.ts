import { coverageOf } from './coverage';

it.each([
  [
    { res_cvrd: 1, res_gts: 3, com_cvrd: 2, com_gts: 2, tot_gtes: 6 },
    ['Total(50 %)3 / 6', 'Residentails(33.33333333333333%)1/3', 'Commercial(100%)2/2'],
  ],
  [
    { res_cvrd: 1, res_gts: 4, com_gts: 0, tot_gtes: 4 },
    ['Total(0 %)0 / 4', 'Residentails(25%)1/4', 'Commercial0/0'],
  ],
  [
    { res_cvrd: null, res_gts: '4', com_cvrd: '0', com_gts: '0', tot_gtes: null },
    ['Total0 / 0', 'Residentails(0%)0/4', 'Commercial0/0'],
  ],
])('writes %o as %o', (counts, written) => {
  expect(coverageOf(counts).map((it) => it.label + it.percent + it.counts)).toEqual(written);
});
