/*
 * Keeps roads, tree points and comments in memory for as long as the server runs. Points and
 * comments refer to a road by `rd_id`, and new ones go to the front so that lists show the newest
 * first. Road totals are not stored: `withTreeCounts` derives them on each request, so an added or
 * planted point counts at once.
 */
import { format } from 'date-fns/format';
import type {
  GcRoad,
  GcTreePoint,
  RoadComment,
  TreePointPost,
} from '@app/pages/water-green/trees/trees.records';
import { SECRETARIATS } from '../accounts.ts';
import { Refusal } from '../api.ts';
import type { Api, Call } from '../api.ts';
import type { MenuEntry } from '../feature.ts';

type Road = Pick<GcRoad, 'rd_id' | 'rd_nm' | 'rd_lngth_ct' | 'mdn_in' | 'trgt_mdn' | 'trgt_nt_mdn'> & {
  svm_id: number;
};
type TreePoint = GcTreePoint & { rd_id: number };

/**
 * The index is the `tree_in` value. The kinds start at 1, so position 0 is a filler.
 */
const STATE_TEXTS = ['', 'Tree planted', 'To be planted', 'Not feasible'];
const currentTime = () => format(new Date(), 'dd-MM-yyyy hh:mm a');

/**
 * Three roads per secretariat give unbroken ids: the third road of the second secretariat gets
 * 6101 + 3 + 2 = 6106. Another name in the list would also need a new factor here, further numbers
 * in the arrays below, and a new filter for the sample points.
 */
const roads: Road[] = SECRETARIATS.flatMap(({ svm_id }, i) =>
  ['Lake Road', 'గాంధీ వీధి', 'New Bypass'].map((rd_nm, j) => ({
    rd_id: 6101 + i * 3 + j,
    rd_nm,
    svm_id,
    rd_lngth_ct: [0.4, 0.25, 1.2][j],
    mdn_in: j === 0 ? 1 : 0,
    trgt_mdn: [120, 75, 360][j],
    trgt_nt_mdn: [80, 50, 240][j],
  })),
);

/** Sample points with and without a tree, newest first. */
const points: TreePoint[] = roads
  .filter((_, i) => i % 3 < 2)
  .flatMap(({ rd_id, rd_nm }) =>
    [1, 2, 1, 3, 1].map((tree_in, i) => ({
      cvrge_id: rd_id * 10 + i,
      rd_id,
      rd_nm,
      tree_in,
      tree_tx: STATE_TEXTS[tree_in],
      lat: 16.506 + i * 0.000036,
      lng: 80.628 + i * 0.000012,
      i_ts_grid: '21-12-2026 09:1' + (9 - i) + ' AM',
      img_url_tx: tree_in === 1 ? '/uploads/tree.svg' : null,
    })),
  );
const comments: (RoadComment & { rd_id: number })[] = [
  { rd_id: 6101, i_ts: '2026-12-21T03:55:00.000Z', cmnt_tx: 'The saplings near the lake need water.' },
];

/**
 * Returns the refusal instead of throwing it, so callers must test for it before they use the
 * road.
 */
const findRoad = ({ body }: Call) =>
  roads.find((it) => it.rd_id === body.rd_id) ?? new Refusal('No such road');

/**
 * A sample road with points has kinds 1, 2, 1, 3, 1: three planted, one to be planted, one not
 * feasible. With a target of 120, `trs_to_be_plnted` is 120 - 5 = 115, because every recorded
 * point counts against the target, whatever its kind.
 */
function withTreeCounts(road: Road): GcRoad {
  const found = points.filter((it) => it.rd_id === road.rd_id);
  const count = (kind: number) => found.filter((it) => it.tree_in === kind).length;
  // The median flag selects the target, so `setMedian` can move Lake Road from 120 to 80 without
  // touching its points.
  const trgtd_trees = (road.mdn_in ? road.trgt_mdn : road.trgt_nt_mdn) ?? 0;
  return {
    ...road,
    trgtd_trees,
    trs_plnted: count(1),
    trs_nt_plnted: count(2),
    not_fsble: count(3),
    trs_to_be_plnted: trgtd_trees - found.length,
  };
}

function add(call: Call<TreePointPost>) {
  const road = findRoad(call);
  if (road instanceof Refusal) return road;
  const { lat, lng, submissionDataArray: sides } = call.body;
  // 1 means a tree. If either side of the road has a tree, the whole point counts as planted.
  const tree_in = Math.min(...sides.map(({ value }) => value));
  // The id is computed before the insertion and grows with the list. It stays unique among added
  // points as long as no point is removed. One photo is kept: the first that a side has.
  points.unshift({
    cvrge_id: 90001 + points.length,
    rd_id: road.rd_id,
    rd_nm: road.rd_nm,
    tree_in,
    tree_tx: STATE_TEXTS[tree_in],
    lat,
    lng,
    i_ts_grid: currentTime(),
    img_url_tx: sides.find(({ img_url_tx }) => img_url_tx)?.img_url_tx,
  });
  return undefined;
}

/**
 * Changes the stored point in place, so it keeps its position and its first timestamp; `u_ts_grid`
 * records the planting.
 */
function plant({ body }: Call) {
  const point = points.find((it) => it.cvrge_id === body.cvrge_id);
  if (!point) return new Refusal('This point no longer exists');
  Object.assign(point, {
    tree_in: 1,
    tree_tx: STATE_TEXTS[1],
    u_ts_grid: currentTime(),
    img_url_tx: body.imge_url_tx,
  });
  return undefined;
}

function setMedian(call: Call) {
  const road = findRoad(call);
  if (road instanceof Refusal) return road;
  // Changes the stored road itself, so later lists use the other target.
  road.mdn_in = call.body.median;
  return undefined;
}

export const menu: MenuEntry[] = [
  { name: 'Green Coverage', address: '/green-coverage', icon: 'leaf', visibleTo: ['secretary'] },
];

/** Green coverage: trees along the roads, recorded point by point. */
export default (api: Api) =>
  api
    .get('rivo/greenCoverage/roads/list/:svm_id', ({ params }) =>
      roads.filter(({ svm_id }) => `${svm_id}` === params['svm_id']).map(withTreeCounts),
    )
    .post('rivo/greenCoverage/trees/list', ({ body }) => {
      // The median flag belongs to the road and is added to copies of its points. An unknown road
      // gives an empty list, not a refusal.
      const { mdn_in } = roads.find(({ rd_id }) => rd_id === body.rd_id) ?? {};
      return points.filter(({ rd_id }) => rd_id === body.rd_id).map((it) => ({ ...it, mdn_in }));
    })
    .change('rivo/greenCoverage/add', add)
    .change('rivo/greenCoverage/trees/update', plant)
    .change('rivo/median/update', setMedian)
    .post('rivo/comments/list', ({ body }) => comments.filter(({ rd_id }) => rd_id === body.rd_id))
    .change('rivo/comments/add', ({ body }) => {
      comments.unshift({ rd_id: body.rd_id, i_ts: new Date().toISOString(), cmnt_tx: body.comment });
    });
