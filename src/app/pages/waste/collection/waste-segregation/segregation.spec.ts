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
  ['no error for equal counts', 100, '100', '100', undefined, undefined],
  ['no error for counts below the total', 100, '9', '8', undefined, undefined],
  ['an error when more households are collected than exist', 100, '120', '130', INCORRECT, COLLECTED],
  ['an error when more are segregated than collected', 100, '80', '90', INCORRECT, SEGREGATED],
  [
    'no error for any number of collected households when the total is 0',
    0,
    '80',
    '70',
    undefined,
    undefined,
  ],
  [
    'an error when more are segregated than collected and the total is 0',
    0,
    '80',
    '90',
    INCORRECT,
    SEGREGATED,
  ],
  ['no error for a count equal to a total with a comma', '1,250', '1250', '9', undefined, undefined],
  ['an error for a count above a total with a comma', '1,250', '1251', '9', INCORRECT, COLLECTED],
])('findError() returns %s', (_, tot_hse_ct, cvrd_hse, seg_hse, town, secretariat) => {
  const entry = { dt: '2026-12-24', tot_hse_ct, cvrd_hse, seg_hse };
  expect([findError(entry, TOWN_SEGREGATION), findError(entry, SECRETARIAT_SEGREGATION)]).toEqual([
    town,
    secretariat,
  ]);
});

it.each([
  [[], 0],
  [[0, undefined], 0],
  [[0, 1375, 1290], 1375],
  [['', '1,250', 1290], '1,250'],
])('findTotalHouseholds() returns $1 when the totals are $0', (totals, households) => {
  const rows = totals.map((tot_hshlds_ct) => ({ clctn_dt: '24-12-2026', ulb_id: 1, tot_hshlds_ct }));
  expect(findTotalHouseholds(rows)).toBe(households);
});

it.each([
  ['the state', 0, undefined, 'Name of ULB', 'Name of the ULB'],
  ['a town', 51, undefined, 'Date', 'Name of the Sachivalayam'],
  ['a secretariat', 51, 501, 'Date', 'Date'],
])(
  'the first column for %s is headed "$3" in TOWN_SEGREGATION and "$4" in SECRETARIAT_SEGREGATION',
  (_, ulb_id, ownSvm, towns, secretariats) => {
    const names = [TOWN_SEGREGATION, SECRETARIAT_SEGREGATION].map(
      ({ firstColumnHeadings, rowKind }) => firstColumnHeadings[rowKind(ulb_id, ownSvm)],
    );
    expect(names).toEqual([towns, secretariats]);
  },
);

it.each([
  ['returns the counts', '24-12-2026', { cvrd_hse: 9, seg_hse: 7 }],
  ['returns the counts', '2026/12/24', { cvrd_hse: 9, seg_hse: 7 }],
  ['returns the counts', 'Dec 24 2026', { cvrd_hse: 9, seg_hse: 7 }],
  ['returns the counts', '24 Dec 2026', { cvrd_hse: 9, seg_hse: 7 }],
  ['returns empty counts', 'Dec 4 2026', { cvrd_hse: undefined, seg_hse: undefined }],
  ['returns empty counts', '23-12-2026', { cvrd_hse: undefined, seg_hse: undefined }],
  ['returns no counts', 'Devanagar', {}],
])('findCountsOnDay() %s for 24 December when the only row is dated "%s"', (_, clctn_dt, counts) => {
  const row = { clctn_dt, ulb_id: 1, clctd_hshlds_ct: 9, sgrtd_hshlds_ct: 7 };
  expect(findCountsOnDay([row], '2026-12-24')).toEqual(counts);
});

it('findCountsOnDay() removes the commas from counts', () => {
  const row = { clctn_dt: '24-12-2026', ulb_id: 1, clctd_hshlds_ct: '1,200' as never };
  expect(findCountsOnDay([row], '2026-12-24')).toEqual({ cvrd_hse: '1200', seg_hse: undefined });
});
