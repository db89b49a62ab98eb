import { assetFigures } from './assets';
import { InfraListRow } from './dashboards.records';

const cases: [why: string, rows: InfraListRow[], sums: string[], first: (string | number)[]][] = [
  [
    'small lengths add up before they are rounded',
    [{ tot_lngth: 0.004, m_lngth: 0.125 }, { tot_lngth: 0.004 }],
    ['0.01 KMs', '0.13 KMs', '0 KMs'],
    ['0.00', '0.13', 0],
  ],
  [
    'counts stay as they are',
    [{ tot_ct: 30, m_ct: 20, o_ct: 10 }, {}],
    ['30 Nos', '20 Nos', '10 Nos'],
    [30, 20, 10],
  ],
  [
    'a place without any has a length of 0, and rows of both kinds count',
    [{ tot_ct: 2 }, { tot_lngth: 0, m_lngth: null }],
    ['2 KMs', '0 KMs', '0 KMs'],
    [0, 0, 0],
  ],
];

it.each(cases)('%s', (_, rows, sums, first) => {
  const { card, columns } = assetFigures(rows, 'drains', 'Drains');
  expect(card?.figures.map(({ value }) => value)).toEqual(sums);
  expect(
    rows.slice(0, 1).flatMap((row) => columns.map(([, of]) => (of as (row: InfraListRow) => unknown)(row))),
  ).toEqual(first);
});

it.each([
  ['drains', '0 KMs'],
  ['streetlights', '0 Nos'],
])('no %s are %s, in the unit of their kind', (rte, none) => {
  expect(assetFigures([], rte, '').card?.figures.map(({ value }) => value)).toEqual([none, none, none]);
});
