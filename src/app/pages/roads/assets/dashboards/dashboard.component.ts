import { Component, computed, inject } from '@angular/core';
import { Session } from '@app/providers/api-service/session';
import { openedRecord } from '@app/providers/screens/screens';
import { BLOCKS } from '@app/ui/blocks';
import { assetFigures } from './assets';
import { InfraListRow } from './dashboards.records';
import { DrillDown } from './drill-down';
import { DrillDownComponent } from './drill-down.component';

/** Figures of one kind of asset, by town and secretariat. */
@Component({
  selector: 'app-dashboard',
  imports: [BLOCKS, DrillDownComponent],
  template: `
    @if (drill(); as drill) {
      <app-drill-down [levels]="drill" />
    } @else {
      <app-page heading="Roads and Assets" back="/kostelvimrodi">
        <app-empty-state text="Choose a kind of asset first." />
      </app-page>
    }
  `,
})
export default class DashboardComponent {
  private readonly workplace = inject(Session).workplace;
  private readonly opened = openedRecord<'/kostelvimrodi/dashboard'>();

  protected readonly drill = computed((): DrillDown<InfraListRow, InfraListRow[]> | undefined => {
    const { rte, txt = '' } = this.opened() ?? {};
    return rte === undefined
      ? undefined
      : {
          heading: txt,
          rte: 'wrkMnt/app/infra/list',
          asks: { svm_id: this.workplace()?.svm_id, rte },
          towns: 'admin/ulbLst',
          having: `Show only data with ${txt}`,
          sorts: true,
          read: (rows) => assetFigures(rows ?? [], rte, txt),
          opens: `/kostelvimrodi/${rte}`,
        };
  });
}
