import { localDay, reverseDate } from '@app/providers/days';
import { isFlagSet, sameId } from '@app/providers/compare';
import { Mark, MarkedDay } from '@app/ui/month/marked-days.component';
import { MonthAttendanceDay } from './attendance.records';

export const ATTENDED_MARK: Mark = { label: 'Attended', symbol: '✓', tone: 'success' };
export const NOT_ATTENDED_MARK: Mark = { label: 'Not Attended', symbol: '✗', tone: 'danger' };

/** Marks a worker's days as attended or missed. Future days are never missed. */
export function toMarkedDays(days: readonly MonthAttendanceDay[]): MarkedDay[] {
  return days.map(({ day_dt, dt_nm, cvrd_sts_in }) => {
    const date = dt_nm && reverseDate(dt_nm);
    const missed = date && date <= localDay() && sameId(cvrd_sts_in, 0) ? NOT_ATTENDED_MARK : undefined;
    return { text: String(day_dt ?? ''), mark: isFlagSet(cvrd_sts_in) ? ATTENDED_MARK : missed };
  });
}
