import { CommissionerVisitRow, visitClassesOf } from './visit-classes';

describe('visitClassesOf()', () => {
  const day = (visits: number, time?: string, exception?: string): CommissionerVisitRow => ({
    rle_id: 23,
    visits,
    exception,
    fst_v_ts: time && `2025-03-05 ${time}`,
  });

  it.each([
    ['a day without visits', day(0), ['notVisited']],
    ['a day without visits and with an empty exception', day(0, undefined, ''), ['notVisited']],
    ['a day on leave', day(0, undefined, 'On leave'), ['exception']],
    ['a half day with visits', day(3, undefined, 'Half day'), ['visited', 'exception']],
    ['a visit without a time', { ...day(1), fst_v_ts: 'NULL' }, ['visited']],
    ['a first visit at 06:29:59', day(1, '06:29:59'), ['visited', 'beforeEarly']],
    ['a first visit at 06:30:00', day(1, '06:30:00'), ['visited', 'afterEarly']],
    ['a first visit at 09:59:00', day(1, '09:59:00'), ['visited', 'afterEarly']],
    ['a first visit at 10:00:00', day(1, '10:00:00'), ['visited', 'afterLate']],
  ])('includes $2 for %s', (_, row, classes) => {
    expect(visitClassesOf(row)).toEqual(['all', ...classes]);
  });
});
