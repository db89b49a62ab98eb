import { isFlagSet, sameId } from '@app/providers/compare';
import { prefixCapitalWorkId } from '@app/pages/roads/roads.records';
import { Work } from './asset.records';

export const WORK_KINDS = ['All', 'Capital', 'Repair'] as const;
export type WorkKind = (typeof WORK_KINDS)[number];

const FINISHED_STATUS = 10;

export const isSameWork = (one: Work, other: Work) =>
  sameId(prefixCapitalWorkId(one.wrk_id, one), prefixCapitalWorkId(other.wrk_id, other)) &&
  (one.infra_rpr_wrk_id == null ||
    other.infra_rpr_wrk_id == null ||
    sameId(one.infra_rpr_wrk_id, other.infra_rpr_wrk_id));

export function groupWorksByState(kind: WorkKind, works: readonly Work[]) {
  const all = works.filter(
    ({ cptl_wrk_in }) =>
      kind === 'All' || (kind === 'Capital' ? isFlagSet(cptl_wrk_in) : sameId(cptl_wrk_in, 0)),
  );
  const isDone = ({ wrk_sts_id }: Work) => sameId(wrk_sts_id, FINISHED_STATUS);
  return { all, Inprogress: all.filter((work) => !isDone(work)), Repaired: all.filter(isDone) };
}
