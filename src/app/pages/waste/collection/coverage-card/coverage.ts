import { sum } from '@app/ui/sums';
import { Count, GateCoverageCounts } from '../collection.records';

/** How many gates of one kind are covered, as texts. */
export interface Coverage {
  label: string;
  /** share of covered gates; empty if there are no gates */
  percent: string;
  /** covered gates and all gates, such as `3/4` */
  counts: string;
}

function part(label: string, reached: Count, all: Count, space = ''): Coverage {
  const [covered, total] = [reached, all].map((count) => Number(count ?? 0));
  const percent = (covered / total) * 100;
  return {
    label,
    percent: total ? `(${percent}${space}%)` : '',
    counts: `${covered}${space}/${space}${total}`,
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
