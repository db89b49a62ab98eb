import { isFlagSet, sameId } from '@app/providers/compare';
import { PotholeRecord } from './potholes.records';

export function groupByReview(potholes: readonly PotholeRecord[]): Record<string, readonly PotholeRecord[]> {
  const rejected = potholes.filter(({ aprve_in }) => sameId(aprve_in, 0));
  const deleted = potholes.filter(({ d_in }) => isFlagSet(d_in));
  return {
    All: potholes,
    Approved: potholes.filter(({ aprve_in }) => isFlagSet(aprve_in)),
    ...(rejected.length && { Rejected: rejected }),
    ...(deleted.length && { Deleted: deleted }),
  };
}
