import { Figure } from '@app/ui/figure-cards/figure-cards.component';
import { sum } from '@app/ui/sums';

export type Sum = number | string | null | undefined;

/** As it came; nothing is 0. */
export const count = (sum: Sum) => sum || 0;

export const km = (sum: Sum) => `${count(sum)} KM`;

/** Adds first and rounds once, so that the small lengths of many places count. */
export const total = (sums: readonly Sum[]) => Number(sum(sums).toFixed(2));

/** The figures of a row that have a label here, in this order; a dash until the row has come. */
export const figuresOf = (
  labels: Readonly<Record<string, string | Pick<Figure, 'above' | 'label'>>>,
  row: object | undefined,
  written: (sum: Sum) => Figure['value'] = count,
): Figure[] =>
  Object.entries(labels).map(([key, label]) => ({
    ...(typeof label === 'string' ? { label } : label),
    value: row ? written((row as Record<string, Sum>)[key]) : '–',
  }));

/** Potholes: all of them, those on the town's own roads, those on others. */
export const POTHOLES = {
  tot_pthls: 'Total',
  m_cmplt: { above: 'Municipal Roads', label: 'Repaired' },
  m_pndng: 'Pending',
  o_cmplt: { above: 'Other Department', label: 'Repaired' },
  o_pndng: 'Pending',
};
