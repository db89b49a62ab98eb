import { MONTHS } from '@app/providers/days';
import { isBlank } from '@app/ui/fields/fields';

/** Returns the processed weights from January to December. Null makes a gap in the chart. */
export function weightsByMonth(
  rows: readonly { mnth_nm: string; prcsnd_wt: number | null }[],
): (number | null)[] {
  const weights = new Map(rows.map(({ mnth_nm, prcsnd_wt }) => [mnth_nm, prcsnd_wt]));
  return MONTHS.map((month) => {
    const weight = weights.has(month) ? weights.get(month) : 0;
    return isBlank(weight) ? null : Number(weight);
  });
}
