import type { SpotRow } from './black-spots.records';
import { groupSpots, parseWardOutline, combineRows, formatDistance } from './spots';

const row = (blck_spt_id: number, rd_id: number, more: Partial<SpotRow> = {}) =>
  ({ blck_spt_id, rd_id, rd_nm: `Road ${rd_id}`, ...more }) as SpotRow;

it('groupSpots() puts the road with the latest spot first', () => {
  const rows = [
    row(7, 3, { imge_url_tx: '/a', sbmt_in: 1 }),
    row(95, 1),
    row(7, 3, { imge_url_tx: '/b', sbmt_in: 1 }),
    row(7, 3, { sbmt_in: 1 }),
    row(120, 3, { sbmt_in: 0 }),
  ];
  const groups = groupSpots(combineRows(rows), 'road');
  expect(groups.map(({ name, inspectedCount, spots }) => [name, inspectedCount, spots.length])).toEqual([
    ['Road 3', 1, 2],
    ['Road 1', 0, 1],
  ]);
  expect(groups[0].spots.map(({ blck_spt_id }) => blck_spt_id)).toEqual([120, 7]);
  expect(groups[0].spots[1].images).toEqual([{ url: '/a' }, { url: '/b' }]);
});

it.each([
  ['POLYGON((80.6 16.5, 80.7 16.6))', 2],
  ['POLYGON ((80.6 16.5, 80.7 16.6))', 0],
  ['POLYGON((80.6 16.5,80.7 16.6))', 0],
  ['POLYGON((80.6 16.5, 80.7 16.6), (80.6 16.5, 80.7 16.6))', 0],
  ['', 0],
  [undefined, 0],
])('parseWardOutline() reads %s as %i points', (text, count) => {
  const points = parseWardOutline(text);
  expect(points).toHaveLength(count);
  if (count) expect(points[0]).toEqual({ lat: 16.5, lng: 80.6 });
});

it.each([
  [0, '0.00 m'],
  [999.996, '1000.00 m'],
  [1000, '1.00 km'],
  [1250, '1.25 km'],
])('formatDistance() writes %d metres as %s', (metres, text) => {
  expect(formatDistance(metres)).toBe(text);
});
