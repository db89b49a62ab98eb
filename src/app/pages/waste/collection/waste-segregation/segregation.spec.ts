import {
  SECRETARIAT_SEGREGATION,
  TOWN_SEGREGATION,
  findCountsOnDay,
  findError,
  findTotalHouseholds,
} from './segregation';

const INCORRECT = 'Submited Values are incorrect.Please Correct';
const COLLECTED = 'Collected houses count should be less than or equal to total houses';
const SEGREGATED = 'Segregated houses count should be less than or equal to collected houses';

it.each([
  [100, '100', '100', undefined, undefined],
  [100, '9', '8', undefined, undefined],
  [100, '120', '130', INCORRECT, COLLECTED],
  [100, '80', '90', INCORRECT, SEGREGATED],
  [0, '80', '70', undefined, undefined],
  [0, '80', '90', INCORRECT, SEGREGATED],
  ['1,250', '1250', '9', undefined, undefined],
  ['1,250', '1251', '9', INCORRECT, COLLECTED],
])(
  'findError() returns "$3" for a town with %s households, %s collected and %s segregated',
  (tot_hse_ct, cvrd_hse, seg_hse, town, secretariat) => {
    const entry = { dt: '2026-12-24', tot_hse_ct, cvrd_hse, seg_hse };
    expect([findError(entry, TOWN_SEGREGATION), findError(entry, SECRETARIAT_SEGREGATION)]).toEqual([
      town,
      secretariat,
    ]);
  },
);

it.each([
  [[], 0],
  [[0, undefined], 0],
  [[0, 1375, 1290], 1375],
  [['', '1,250', 1290], '1,250'],
])('findTotalHouseholds() returns the first total above 0 of [%s]: %s', (totals, households) => {
  const rows = totals.map((tot_hshlds_ct) => ({ clctn_dt: '24-12-2026', ulb_id: 1, tot_hshlds_ct }));
  expect(findTotalHouseholds(rows)).toBe(households);
});

it.each([
  ['the state', 0, undefined, 'Name of ULB', 'Name of the ULB'],
  ['a town', 51, undefined, 'Date', 'Name of the Sachivalayam'],
  ['a secretariat', 51, 501, 'Date', 'Date'],
])('firstColumnHeadings for %s are "$3" and "$4"', (_, ulb_id, ownSvm, towns, secretariats) => {
  const names = [TOWN_SEGREGATION, SECRETARIAT_SEGREGATION].map(
    ({ firstColumnHeadings, rowKind }) => firstColumnHeadings[rowKind(ulb_id, ownSvm)],
  );
  expect(names).toEqual([towns, secretariats]);
});

it.each([
  ['returns the counts', '24-12-2026', { cvrd_hse: 9, seg_hse: 7 }],
  ['returns the counts', '2026/12/24', { cvrd_hse: 9, seg_hse: 7 }],
  ['returns the counts', 'Dec 24 2026', { cvrd_hse: 9, seg_hse: 7 }],
  ['returns the counts', '24 Dec 2026', { cvrd_hse: 9, seg_hse: 7 }],
  ['empties the counts', 'Dec 4 2026', { cvrd_hse: undefined, seg_hse: undefined }],
  ['empties the counts', '23-12-2026', { cvrd_hse: undefined, seg_hse: undefined }],
  ['returns no counts', 'Devanagar', {}],
])('findCountsOnDay() %s for 24 December when the only row is of "%s"', (_, clctn_dt, counts) => {
  const row = { clctn_dt, ulb_id: 1, clctd_hshlds_ct: 9, sgrtd_hshlds_ct: 7 };
  expect(findCountsOnDay([row], '2026-12-24')).toEqual(counts);
});

it('findCountsOnDay() removes the commas from counts', () => {
  const row = { clctn_dt: '24-12-2026', ulb_id: 1, clctd_hshlds_ct: '1,200' as never };
  expect(findCountsOnDay([row], '2026-12-24')).toEqual({ cvrd_hse: '1200', seg_hse: undefined });
});
