import { sum } from '@app/ui/sums';
import { Count, GateCoverageCounts } from '../collection.records';

/** Gates of one kind. */
export interface Coverage {
  label: string;
  /** without a share while there is nothing to share */
  percent: string;
  /** covered and total */
  counts: string;
}

function part(label: string, reached: Count, all: Count, blank = ''): Coverage {
  const [covered, total] = [reached, all].map((count) => Number(count ?? 0));
  const percent = (covered / total) * 100;
  return {
    label,
    percent: total ? `(${percent}${blank}%)` : '',
    counts: `${covered}${blank}/${blank}${total}`,
  };
}

export function coverageOf({ tot_gtes, res_gts, res_cvrd, com_gts, com_cvrd }: GateCoverageCounts) {
  const covered = res_cvrd == null || com_cvrd == null ? 0 : sum([res_cvrd, com_cvrd]);
  return [
    part('Total', covered, tot_gtes, ' '),
    part('Residentails', res_cvrd, res_gts),
    part('Commercial', com_cvrd, com_gts),
  ];
}
