import { CommissionerVisitRow, visitClassesOf } from './visit-classes';

describe('visitClassesOf()', () => {
  const day = (visits: number, time?: string, exception?: string): CommissionerVisitRow => ({
    rle_id: 23,
    visits,
    exception,
    fst_v_ts: time && `2025-03-05 ${time}`,
  });

  it.each([
    [day(0), ['notVisited']],
    [day(0, undefined, ''), ['notVisited']],
    [day(0, undefined, 'On leave'), ['exception']],
    [day(3, undefined, 'Half day'), ['visited', 'exception']],
    [{ ...day(1), fst_v_ts: 'NULL' }, ['visited']],
    [day(1, '06:29:59'), ['visited', 'beforeEarly']],
    [day(1, '06:30:00'), ['visited', 'afterEarly']],
    [day(1, '09:59:00'), ['visited', 'afterEarly']],
    [day(1, '10:00:00'), ['visited', 'afterLate']],
  ])('returns $1 for $visits visits, the first at $fst_v_ts', (row, classes) => {
    expect(visitClassesOf(row)).toEqual(['all', ...classes]);
  });
});
