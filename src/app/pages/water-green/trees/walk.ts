import { route } from '@app/providers/api-service/route';
import { Point, distance, pointOf } from '@app/providers/position/point';
import { sum } from '@app/ui/sums';
import { GcRoad, GcTreePoint, SideEntry } from './trees.records';

export const roadsRoute = (svm_id: number | undefined) => route`rivo/greenCoverage/roads/list/${svm_id}`;

/** Recommended distance between two points, in metres. */
const RECOMMENDED_DISTANCE = { from: 3, to: 5 };
/** Beyond this many metres, the line to the last point turns red. */
const MAX_VISIBLE_DISTANCE = 20;
/** Metres by which a location may be wrong. Beyond that, distances are useless. */
const MAX_ACCURACY = 30;

/** Advice for the user who walks along a road and records its trees. */
type Advice = 'unknown' | 'lost' | 'weak' | 'first' | 'close' | 'next' | 'past';

export const ADVICE_TEXTS: Readonly<Record<Advice, string>> = {
  unknown: 'The last point is not known yet',
  lost: 'Looking for your location',
  weak: 'Weak GPS: the distance may be wrong',
  first: 'Record the first point',
  close: 'Too close to the last point: walk on',
  next: 'Record the next point here',
  past: 'Past the next point',
};

/** Both parameters are in metres. */
export function adviceFor(distanceToLastPoint: number | undefined, accuracy: number | undefined): Advice {
  if (accuracy === undefined) return 'lost';
  if (accuracy > MAX_ACCURACY) return 'weak';
  if (distanceToLastPoint === undefined) return 'first';
  if (distanceToLastPoint < RECOMMENDED_DISTANCE.from) return 'close';
  return distanceToLastPoint <= RECOMMENDED_DISTANCE.to ? 'next' : 'past';
}

/** Returns the colour of the line from the user to the last recorded point. */
export function lineColour(distanceToLastPoint: number): 'danger' | 'success' | 'secondary' {
  if (distanceToLastPoint > MAX_VISIBLE_DISTANCE) return 'danger';
  return distanceToLastPoint <= RECOMMENDED_DISTANCE.to ? 'success' : 'secondary';
}

export const SIDES = [
  { side: 'left', name: 'Left', drctn_in: 1 },
  { side: 'right', name: 'Right', drctn_in: 2 },
  { side: 'center', name: 'Center', drctn_in: 3 },
] as const;

/** What is on each side of the road. 0: not chosen yet, 1: a tree, 2: no tree, 3: not feasible. */
export type RoadSideSelection = Readonly<Record<SideEntry['side'], number>>;
export const NOTHING_SELECTED: RoadSideSelection = { left: 0, right: 0, center: 0 };

export const sidesOf = (hasMedian: boolean) => SIDES.filter(({ side }) => hasMedian || side !== 'center');

export function findFormError(
  entries: readonly SideEntry[],
  isFirst: boolean,
  startOrEndMark: number,
): string | undefined {
  if (isFirst && !startOrEndMark) return 'Please select start or end of the road';
  const unanswered = entries.find(({ value }) => !value);
  if (unanswered) return `Please select ${unanswered.side} side`;
  const withoutPhoto = entries.find(({ value, img_url_tx }) => value === 1 && !img_url_tx);
  return withoutPhoto && `Please upload image for ${withoutPhoto.side} side`;
}

/** Whether a listed point may be the one that was sent: they are less than a metre apart. */
export function isSamePoint(point: GcTreePoint, sent: Point): boolean {
  const listedPoint = pointOf(point);
  return !!listedPoint && distance(listedPoint, sent) < 1;
}

export function targetTreesOf({ trgt_mdn, trgt_nt_mdn }: GcRoad, hasMedian: boolean): number {
  return (hasMedian ? trgt_mdn : trgt_nt_mdn) ?? 0;
}

export function percentOf(count: number, target: number): number {
  return target ? Math.round((count / target) * 10_000) / 100 : 0;
}

export interface Share {
  count: number;
  percent: number;
}

export function totalsOf(roads: readonly GcRoad[]) {
  const total = (
    key: 'rd_lngth_ct' | 'trgtd_trees' | 'trs_plnted' | 'trs_nt_plnted' | 'trs_to_be_plnted' | 'not_fsble',
  ) => sum(roads.map((road) => road[key]));
  const target = total('trgtd_trees');
  const share = (count: number): Share => ({ count, percent: percentOf(count, target) });
  return {
    length: total('rd_lngth_ct').toFixed(2),
    target,
    planted: share(total('trs_plnted')),
    toPlant: share(total('trs_nt_plnted')),
    open: share(total('trs_to_be_plnted')),
    notFeasible: share(total('not_fsble')),
  };
}
