import { SvmEmployeeRow } from './attendance.records';
import { groupByPresence } from './presence';

const row = (emp_id: number, prsnt_in: string, emp_wkf_id: number | null = null): SvmEmployeeRow => ({
  emp_id,
  prsnt_in,
  emp_wkf_id,
});

it('groupByPresence() lists each worker only once in a group', () => {
  const groups = groupByPresence([
    row(1, 'Attended'),
    row(2, 'Not Attended'),
    row(1, 'Attended', 7),
    row(3, 'Not Attended', 0),
    row(4, 'On leave'),
    row(2, 'Attended'),
  ]);
  const found = Object.values(groups).map(({ count, rows }) => [count, rows.map(({ emp_id }) => emp_id)]);
  expect(found).toEqual([
    [3, [1, 2]],
    [1, [2]],
    [2, [3, 4]],
  ]);
});
