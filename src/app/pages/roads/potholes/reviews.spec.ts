import type { PotholeRecord } from './potholes.records';
import { groupByReview } from './reviews';

const idsOf = (potholes: Partial<PotholeRecord>[]) => {
  const rows = potholes.map((it, i) => ({ pthle_id: i + 1, ...it })) as PotholeRecord[];
  const groups = Object.entries(groupByReview(rows));
  return Object.fromEntries(groups.map(([name, of]) => [name, of.map(({ pthle_id }) => pthle_id)]));
};

it.each<[Partial<PotholeRecord>[], object]>([
  [[], { All: [], Approved: [] }],
  [[{ aprve_in: null }, {}, { aprve_in: 1 }], { All: [1, 2, 3], Approved: [3] }],
  [[{ aprve_in: '0' }, { aprve_in: '1' }], { All: [1, 2], Approved: [2], Rejected: [1] }],
  [
    [
      { aprve_in: 1, d_in: 1 },
      { aprve_in: 0, d_in: '1' },
      { aprve_in: 1, d_in: 0 },
    ],
    { All: [1, 2, 3], Approved: [1, 3], Rejected: [2], Deleted: [1, 2] },
  ],
])('groupByReview() groups potholes into approved, rejected and deleted ones', (potholes, groups) => {
  expect(idsOf(potholes)).toEqual(groups);
});
