import { sum } from '@app/ui/sums';
import { CountFromServer, GateCoverageCounts } from '../collection.records';

/** How many gates of one kind are covered, as texts. */
export interface CoverageRow {
  label: string;
  /** share of covered gates; empty if there are no gates */
  percent: string;
  /** covered gates and all gates, such as `3/4` */
  counts: string;
}

function createCoverageRow(
  label: string,
  reached: CountFromServer,
  all: CountFromServer,
  space = '',
): CoverageRow {
  const [covered, total] = [reached, all].map((count) => Number(count ?? 0));
  const percent = (covered / total) * 100;
  return {
    label,
    percent: total ? `(${percent}${space}%)` : '',
    counts: `${covered}${space}/${space}${total}`,
  };
}

export function createCoverageRows({ tot_gtes, res_gts, res_cvrd, com_gts, com_cvrd }: GateCoverageCounts) {
  const covered = res_cvrd == null || com_cvrd == null ? 0 : sum([res_cvrd, com_cvrd]);
  return [
    createCoverageRow('Total', covered, tot_gtes, ' '),
    createCoverageRow('Residentails', res_cvrd, res_gts),
    createCoverageRow('Commercial', com_cvrd, com_gts),
  ];
}
