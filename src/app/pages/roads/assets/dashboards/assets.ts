import { ASSETS } from '@app/pages/roads/assets/kinds';
import { InfraListRow } from './dashboards.records';
import { Figures } from './drill-down';
import { count, total } from './figures';

/** Keys of lengths and counts: on all roads, municipal roads, other roads. */
const PARTS = [
  ['tot_lngth', 'tot_ct'],
  ['m_lngth', 'm_ct'],
  ['o_lngth', 'o_ct'],
] as const;

/** Returns the figures of one kind of asset: lengths in km, or numbers. */
export function assetFigures(rows: readonly InfraListRow[], rte: string, txt: string): Figures<InfraListRow> {
  const lastKnown = rows.findLast((row) => row.tot_lngth != null || row.tot_ct != null);
  const kind = ASSETS.find((it) => it.rte === rte);
  const isLength = lastKnown ? lastKnown.tot_lngth != null : kind?.counted?.unit !== 'pieces';
  const sums = PARTS.map(([length, number]) => total(rows.map((row) => row[length] ?? row[number])));

  const unit = isLength ? 'KMs' : 'Nos';
  const counted = isLength ? `Length of ${txt}` : `No.of ${txt}`;
  const suffix = isLength ? ' (in KM)' : '';
  const captions = [`Total ${counted}${suffix}`]
    .concat(`${counted} on Muncipal roads${suffix}`)
    .concat(`${counted} on Other Department roads${suffix}`);
  const labels = [
    isLength ? 'Total Length' : 'Total Count',
    'On municipal roads',
    'On other Department roads',
  ];
  return {
    rows,
    card: {
      title: txt,
      picture: rte,
      figures: labels.map((label, i) => ({ label, value: `${sums[i]} ${unit}` })),
    },
    columns: captions.map((caption, i) => {
      const [length, number] = PARTS[i];
      return [
        caption,
        (row) => {
          if (!isLength) return count(row[number]);
          return row[length] == null ? 0 : Number(row[length]).toFixed(2);
        },
      ];
    }),
  };
}
