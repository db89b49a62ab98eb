import { Figure } from '@app/ui/figure-cards/figure-cards.component';
import { sum } from '@app/ui/sums';

export type ServerNumber = number | string | null | undefined;

export const formatCount = (sum: ServerNumber) => sum || 0;

export const formatKm = (sum: ServerNumber) => `${formatCount(sum)} KM`;

/** Rounds only the sum: rounding each figure would lose small lengths. */
export const sumAndRound = (sums: readonly ServerNumber[]) => Number(sum(sums).toFixed(2));

export const figuresOf = (
  labels: Readonly<Record<string, string | Pick<Figure, 'groupHeading' | 'label'>>>,
  row: object | undefined,
  format: (sum: ServerNumber) => Figure['value'] = formatCount,
): Figure[] =>
  Object.entries(labels).map(([key, label]) => ({
    ...(typeof label === 'string' ? { label } : label),
    value: row ? format((row as Record<string, ServerNumber>)[key]) : '–',
  }));

export const POTHOLE_LABELS = {
  tot_pthls: 'Total',
  m_cmplt: { groupHeading: 'Municipal Roads', label: 'Repaired' },
  m_pndng: 'Pending',
  o_cmplt: { groupHeading: 'Other Department', label: 'Repaired' },
  o_pndng: 'Pending',
};
