import { Component, computed, inject } from '@angular/core';
import { Session } from '@app/providers/api-service/session';
import { openedRecord } from '@app/providers/screens/screens';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { createAssetFigures } from './assets';
import { InfraListRow } from './dashboards.records';
import { DrillDownSettings } from './drill-down';
import { DrillDownComponent } from './drill-down.component';

/** Figures of one kind of asset, by town and secretariat. */
@Component({
  selector: 'app-dashboard',
  imports: [UI_COMPONENTS, DrillDownComponent],
  template: `
    @if (settings(); as settings) {
      <app-drill-down [settings]="settings" />
    } @else {
      <app-page heading="Roads and Assets" back="/kostelvimrodi">
        <app-empty-state text="Choose a kind of asset first." />
      </app-page>
    }
  `,
})
export default class DashboardComponent {
  private readonly workplace = inject(Session).workplace;
  private readonly selectedAssetKind = openedRecord<'/kostelvimrodi/dashboard'>();

  protected readonly settings = computed((): DrillDownSettings<InfraListRow, InfraListRow[]> | undefined => {
    const { rte, txt = '' } = this.selectedAssetKind() ?? {};
    return rte === undefined
      ? undefined
      : {
          heading: txt,
          rte: 'wrkMnt/app/infra/list',
          requestValues: { svm_id: this.workplace()?.svm_id, rte },
          townsRoute: 'admin/ulbLst',
          filterLabel: `Show only data with ${txt}`,
          isSortable: true,
          convert: (rows) => createAssetFigures(rows ?? [], rte, txt),
          secretariatAddress: `/kostelvimrodi/${rte}`,
        };
  });
}
