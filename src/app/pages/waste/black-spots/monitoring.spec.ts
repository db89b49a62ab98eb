import { marksOf } from './monitoring';

it('marks each day from the start to today, over the end of a month', () => {
  const days = ['2026-11-29', '2026-12-01', '2026-12-09'].map((dt) => ({
    dt,
    strt_dt: '2026-11-29T00:00:00',
  }));
  const marks = marksOf(days, '2026-12-02');
  expect(Object.entries(marks).map(([day, { label }]) => [day, label])).toEqual([
    ['2026-11-29', 'Completed'],
    ['2026-11-30', 'Pending'],
    ['2026-12-01', 'Completed'],
    ['2026-12-02', 'Pending'],
  ]);
  expect(marksOf(days, '2026-11-28')).toEqual({});
  expect(marksOf([], '2026-12-02')).toEqual({});
});
