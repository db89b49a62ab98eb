import { ASSET_KINDS } from '@app/pages/roads/assets/kinds';
import { InfraListRow } from './dashboards.records';
import { DrillDownFigures } from './drill-down';
import { formatCount, sumAndRound } from './figures';

/** Keys of lengths and counts: on all roads, municipal roads, other roads. */
const FIGURE_KEYS = [
  ['tot_lngth', 'tot_ct'],
  ['m_lngth', 'm_ct'],
  ['o_lngth', 'o_ct'],
] as const;

/** Returns the figures of one kind of asset: lengths in km, or numbers. */
export function createAssetFigures(
  rows: readonly InfraListRow[],
  rte: string,
  txt: string,
): DrillDownFigures<InfraListRow> {
  const lastKnown = rows.findLast((row) => row.tot_lngth != null || row.tot_ct != null);
  const kind = ASSET_KINDS.find((it) => it.rte === rte);
  const isLength = lastKnown ? lastKnown.tot_lngth != null : kind?.totalCard?.unit !== 'pieces';
  const sums = FIGURE_KEYS.map(([length, number]) =>
    sumAndRound(rows.map((row) => row[length] ?? row[number])),
  );

  const unit = isLength ? 'KMs' : 'Nos';
  const figureName = isLength ? `Length of ${txt}` : `No.of ${txt}`;
  const suffix = isLength ? ' (in KM)' : '';
  const captions = [`Total ${figureName}${suffix}`]
    .concat(`${figureName} on Muncipal roads${suffix}`)
    .concat(`${figureName} on Other Department roads${suffix}`);
  const labels = [
    isLength ? 'Total Length' : 'Total Count',
    'On municipal roads',
    'On other Department roads',
  ];
  return {
    rows,
    card: {
      title: txt,
      pictureName: rte,
      figures: labels.map((label, i) => ({ label, value: `${sums[i]} ${unit}` })),
    },
    columns: captions.map((caption, i) => {
      const [length, number] = FIGURE_KEYS[i];
      return [
        caption,
        (row) => {
          if (!isLength) return formatCount(row[number]);
          return row[length] == null ? 0 : Number(row[length]).toFixed(2);
        },
      ];
    }),
  };
}
