import { Component, afterNextRender, inject } from '@angular/core';
import { Session } from '@app/providers/api-service/session';
import { Screens } from '@app/providers/screens/screens';
import { Town } from '@app/town/area-figures/area.records';
import { RoadArea } from '@app/pages/roads/roads.records';
import { PotholeDataCard, PotholeDataRow } from './dashboards.records';
import { DrillDownSettings } from './drill-down';
import { DrillDownComponent } from './drill-down.component';
import { POTHOLE_LABELS, figuresOf } from './figures';

/** The server's reply: the totals, a row for each town or secretariat, and a list of towns. */
type PotholeReply = readonly [PotholeDataCard[]?, PotholeDataRow[]?, Town[]?];

const SETTINGS: DrillDownSettings<PotholeDataRow, PotholeReply> = {
  heading: 'Potholes/Road Repair Works Data (RRWs)',
  rte: 'wrkMnt/roads/data',
  filterLabel: 'Show only data with Potholes/RRWs',
  isSortable: true,
  convert: (sets) => {
    const [sums, rows, towns] = sets ?? [];
    const sum = sums?.[0];
    return {
      card: sum && {
        title: 'Potholes/\u200bRRWs',
        pictureName: 'pothole',
        figures: figuresOf(POTHOLE_LABELS, sum),
      },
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
  secretariatAddress: '/potholes/PotholesDetails',
};

/** Figures of potholes by town. Users with a secretariat get its pothole survey instead. */
@Component({
  selector: 'app-potholes-data',
  imports: [DrillDownComponent],
  template: `<app-drill-down [settings]="settings" />`,
})
export default class PotholesDataComponent {
  protected readonly settings = SETTINGS;

  constructor() {
    const screens = inject(Screens);
    const { ulb_id, ulb_nm, svm_id, svm_nm } = inject(Session).workplace() ?? {};
    if (!svm_id) return;
    const area: RoadArea = { ulb: { ulb_id, ulb_nm }, svm: { svm_id, svm_nm } };
    afterNextRender(() => screens.open(SETTINGS.secretariatAddress, area));
  }
}
