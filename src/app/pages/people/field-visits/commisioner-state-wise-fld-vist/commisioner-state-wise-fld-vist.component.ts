import { Component } from '@angular/core';
import { AreaFigures } from '@app/town/area-figures/area-figures';
import { AreaFiguresComponent } from '@app/town/area-figures/area-figures.component';
import { visitClassesOf, createVisitFigures } from '@app/town/visit-classes';
import { VisitListParams } from '@app/town/screen-params.records';
import { CmsnrVisitItem, CommissionerVisitsParams } from '../field-visits.records';

const isAway = ({ excptn_ky }: CmsnrVisitItem) => Number(excptn_ky) > 0;
/** If the server doesn't say whether a commissioner was away, they don't count as "Not Visited". */
const countedVisitClassesOf = (row: CmsnrVisitItem) =>
  visitClassesOf(row, isAway(row)).filter((it) => it !== 'notVisited' || row.excptn_ky !== undefined);

const byName = (a: CmsnrVisitItem, b: CmsnrVisitItem) =>
  (a.ulb_nm ?? '').localeCompare(b.ulb_nm ?? '', undefined, { sensitivity: 'accent' });

const VISIT_FIGURES: AreaFigures<CmsnrVisitItem, CmsnrVisitItem[]> = {
  heading: 'Field Visits',
  day: { endsToday: true },
  request: ({ day }) => [
    'CmsnrVst/allcmsnrs',
    { post: { date: day }, convert: (rows: CmsnrVisitItem[] | null) => [...(rows ?? [])].sort(byName) },
  ],
  totals: {
    heading: 'Commissioners',
    figures: (rows) =>
      createVisitFigures(rows ?? [], countedVisitClassesOf).map(({ visitClass, label, value }) => ({
        label,
        value: rows && value,
        isWide: visitClass === 'all',
        includes: (row) => countedVisitClassesOf(row).includes(visitClass),
      })),
    initialSelection: (openedRecord) => {
      const { card } = (openedRecord as VisitListParams | undefined) ?? {};
      return openedRecord ? createVisitFigures([])[(card || 1) - 1]?.label : undefined;
    },
  },
  table: () => ({
    heading: 'ULB wise field visit',
    columns: [
      ['ULB', 'ulb_nm'],
      ['Visits', 'visits'],
      ['Leave / Exception', (row) => (isAway(row) && row.dscn_tx !== 'NULL' ? row.dscn_tx : ''), 'words'],
    ],
    screenOf: (data, { day }) => [
      '/app/tabs/commisioners/field/visit/ulb-wise',
      { data, date: day } satisfies CommissionerVisitsParams,
    ],
  }),
};

/** Lists all commissioners with their visits on one day. */
@Component({
  selector: 'app-commisioner-state-wise-fld-vist',
  imports: [AreaFiguresComponent],
  template: '<app-area-figures [settings]="figures" />',
})
export default class CommisionerStateWiseFldVistComponent {
  protected readonly figures = VISIT_FIGURES;
}
