import { ASSETS } from '@app/pages/roads/assets/kinds';
import { InfraListRow } from './dashboards.records';
import { Figures } from './drill-down';
import { count, total } from './figures';

/** All, those on municipal roads, those on other roads; by length in km or by number. */
const PARTS = [
  ['tot_lngth', 'tot_ct'],
  ['m_lngth', 'm_ct'],
  ['o_lngth', 'o_ct'],
] as const;

/** Figures of one kind of asset. The last row that has any tells whether they are lengths; without one, the kind does. */
export function assetFigures(rows: readonly InfraListRow[], rte: string, txt: string): Figures<InfraListRow> {
  const last = rows.findLast((row) => row.tot_lngth != null || row.tot_ct != null);
  const kind = ASSETS.find((its) => its.rte === rte);
  const isLength = last ? last.tot_lngth != null : kind?.counted?.unit !== 'pieces';
  const sums = PARTS.map(([length, number]) => total(rows.map((row) => row[length] ?? row[number])));

  const unit = isLength ? 'KMs' : 'Nos';
  const what = isLength ? `Length of ${txt}` : `No.of ${txt}`;
  const after = isLength ? ' (in KM)' : '';
  const captions = [`Total ${what}${after}`]
    .concat(`${what} on Muncipal roads${after}`)
    .concat(`${what} on Other Department roads${after}`);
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
