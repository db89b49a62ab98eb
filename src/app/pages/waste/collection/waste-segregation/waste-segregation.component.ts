import { Component, computed, inject, input, viewChild } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import addCircle from '@icons/add-circle.svg';
import { Session } from '@app/providers/api-service/session';
import { CurrentSecretariat } from '@app/providers/api-service/current-secretariat';
import { AreaFigures } from '@app/town/area-figures/area-figures';
import { AreaFiguresComponent } from '@app/town/area-figures/area-figures.component';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Modals } from '@app/ui/page/modals';
import { WasteSegregationEntry, WasteSegregationRow } from '../collection.records';
import { AddSegregationComponent } from './add-segregation.component';
import { SegregationConfig, addOrReplaceEntry } from './segregation';

addIcons({ addCircle });

/** Numbers of households with collected and segregated waste, by town, secretariat or day. */
@Component({
  selector: 'app-waste-segregation',
  imports: [UI_COMPONENTS, AreaFiguresComponent],
  template: `
    <app-area-figures #area [settings]="areaFigures()">
      @if (canAdd()) {
        <ion-button end aria-label="Add" [disabled]="!area.tableData()" (click)="add()">
          <ion-icon slot="icon-only" name="add-circle" aria-hidden="true" />
        </ion-button>
      }
    </app-area-figures>
  `,
})
export default class WasteSegregationComponent {
  private readonly modals = inject(Modals);
  private readonly session = inject(Session);
  private readonly svm = inject(CurrentSecretariat);

  readonly segregationConfig = input.required<SegregationConfig>();
  protected readonly areaFigures = computed(() => this.createAreaFigures(this.segregationConfig()));
  private readonly area = viewChild.required<AreaFiguresComponent<WasteSegregationRow>>('area');

  protected readonly canAdd = computed(() => this.segregationConfig().canAddDay(this.session.role()));
  private lastEntry?: WasteSegregationEntry;

  protected async add() {
    const lastEntry = this.segregationConfig().startsWithLastCounts && this.lastEntry;
    const newEntry = await this.modals.open<AddSegregationComponent, WasteSegregationEntry>(
      AddSegregationComponent,
      {
        segregationConfig: this.segregationConfig(),
        ulb_id: this.area().currentArea().ulb_id,
        seenRows: this.area().tableData(),
        lastEntry,
      },
    );
    if (newEntry) {
      this.lastEntry = newEntry;
      // Show the new counts at once: reloading the list may be slow.
      this.area()
        .loadable()
        .value.update((rows = []) => addOrReplaceEntry(rows, newEntry));
    }
    this.area().load();
  }

  private createAreaFigures({
    heading,
    firstColumnHeadings,
    countHeadings,
    rowKind,
    townNameIn,
    listRequest,
  }: SegregationConfig) {
    const [total, collected, segregated] = countHeadings;
    const areaFigures: AreaFigures<WasteSegregationRow> = {
      heading,
      startArea: (record) => ({ ulb_id: record?.clnts?.[0]?.ulb_id ?? 0 }),
      state: { ulb_id: '' },
      request: ({ area }) => {
        const [rte, post] = listRequest(area.ulb_id, this.svm.id());
        return [rte, { post }];
      },
      table: ({ ulb_id, clctn_dt: town }) => {
        const kind = rowKind(ulb_id, this.session.workplace()?.svm_id);
        return {
          title: townNameIn === 'heading' ? town : undefined,
          parentName: townNameIn === 'line' && town ? `ULB : ${town}` : undefined,
          resetLabel: 'Reset',
          numberHeading: 'S.No',
          columns: [
            [firstColumnHeadings[kind], kind === 'svms' ? 'svm_nm' : 'clctn_dt'],
            [total, 'tot_hshlds_ct'],
            [collected, 'clctd_hshlds_ct'],
            [segregated, 'sgrtd_hshlds_ct'],
          ],
          areaOf: kind === 'ulbs' ? ({ ulb_id, clctn_dt }) => ({ ulb_id, clctn_dt }) : undefined,
        };
      },
    };
    return areaFigures;
  }
}
