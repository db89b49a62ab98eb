import { createAssetFigures } from './assets';
import { InfraListRow } from './dashboards.records';

const cases: [why: string, rows: InfraListRow[], sums: string[], first: (string | number)[]][] = [
  [
    'totals that are rounded only after adding the lengths',
    [{ tot_lngth: 0.004, m_lngth: 0.125 }, { tot_lngth: 0.004 }],
    ['0.01 KMs', '0.13 KMs', '0 KMs'],
    ['0.00', '0.13', 0],
  ],
  [
    'counts without decimals',
    [{ tot_ct: 30, m_ct: 20, o_ct: 10 }, {}],
    ['30 Nos', '20 Nos', '10 Nos'],
    [30, 20, 10],
  ],
  [
    'a length of 0 when an area has none',
    [{ tot_ct: 2 }, { tot_lngth: 0, m_lngth: null }],
    ['2 KMs', '0 KMs', '0 KMs'],
    [0, 0, 0],
  ],
];

it.each(cases)('createAssetFigures() returns %s', (_, rows, sums, first) => {
  const { card, columns } = createAssetFigures(rows, 'drains', 'Drains');
  expect(card?.figures.map(({ value }) => value)).toEqual(sums);
  expect(
    rows.slice(0, 1).flatMap((row) => columns.map(([, of]) => (of as (row: InfraListRow) => unknown)(row))),
  ).toEqual(first);
});

it.each([
  ['drains', '0 KMs'],
  ['streetlights', '0 Nos'],
])('createAssetFigures() without any %s returns %s', (rte, none) => {
  expect(createAssetFigures([], rte, '').card?.figures.map(({ value }) => value)).toEqual([none, none, none]);
});
