import { MONTHS } from '@app/providers/days';
import { isNothing } from '@app/ui/fields/fields';

/** A year's weights, January first; 0 for a month that isn't named, a gap for one without a weight. */
export function monthly(rows: readonly { mnth_nm: string; prcsnd_wt: number | null }[]): (number | null)[] {
  const weights = new Map(rows.map(({ mnth_nm, prcsnd_wt }) => [mnth_nm, prcsnd_wt]));
  return MONTHS.map((month) => {
    const weight = weights.has(month) ? weights.get(month) : 0;
    return isNothing(weight) ? null : Number(weight);
  });
}
