import { Component, afterNextRender, inject } from '@angular/core';
import { Session } from '@app/providers/api-service/session';
import { Screens } from '@app/providers/screens/screens';
import { Town } from '@app/town/area-figures/area.records';
import { RoadsOf } from '@app/pages/roads/roads.records';
import { PotholeDataCard, PotholeDataRow } from './dashboards.records';
import { DrillDown } from './drill-down';
import { DrillDownComponent } from './drill-down.component';
import { POTHOLES, figuresOf } from './figures';

/** The server's reply: the totals, a row for each town or secretariat, and a list of towns. */
type PotholeSets = readonly [PotholeDataCard[]?, PotholeDataRow[]?, Town[]?];

const DRILL: DrillDown<PotholeDataRow, PotholeSets> = {
  heading: 'Potholes/Road Repair Works Data (RRWs)',
  rte: 'wrkMnt/roads/data',
  having: 'Show only data with Potholes/RRWs',
  sorts: true,
  read: (sets) => {
    const [sums, rows, towns] = sets ?? [];
    const sum = sums?.[0];
    return {
      card: sum && { title: 'Potholes/\u200bRRWs', picture: 'pothole', figures: figuresOf(POTHOLES, sum) },
      rows: rows ?? [],
      towns: towns ?? [],
      columns: [
        ['Total Roads', 'rd_ct'],
        ['Total Potholes/RRWs', 'pthle_ct'],
        ['Completed', 'completed'],
        ['Pending', 'pending'],
      ],
    };
  },
  opens: '/potholes/PotholesDetails',
};

/** Figures of potholes by town. Users with a secretariat get its pothole survey instead. */
@Component({
  selector: 'app-potholes-data',
  imports: [DrillDownComponent],
  template: `<app-drill-down [levels]="drill" />`,
})
export default class PotholesDataComponent {
  protected readonly drill = DRILL;

  constructor() {
    const screens = inject(Screens);
    const { ulb_id, ulb_nm, svm_id, svm_nm } = inject(Session).workplace() ?? {};
    if (!svm_id) return;
    const survey: RoadsOf = { ulb: { ulb_id, ulb_nm }, svm: { svm_id, svm_nm } };
    afterNextRender(() => screens.open(DRILL.opens, survey));
  }
}
