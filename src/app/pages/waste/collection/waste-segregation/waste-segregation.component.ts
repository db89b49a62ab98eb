import { Component, computed, inject, input, viewChild } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import addCircle from '@icons/add-circle.svg';
import { Session } from '@app/providers/api-service/session';
import { CurrentSecretariat } from '@app/providers/api-service/svm-in-use';
import { AreaFigures } from '@app/town/area-figures/area-figures';
import { AreaFiguresComponent } from '@app/town/area-figures/area-figures.component';
import { BLOCKS } from '@app/ui/blocks';
import { Modals } from '@app/ui/page/modals';
import { WasteSegregationEntry, WasteSegregationRow } from '../collection.records';
import { AddSegregationComponent } from './add-segregation.component';
import { Segregation, withEntry } from './segregation';

addIcons({ addCircle });

/** Numbers of households with collected and segregated waste, by town, secretariat or day. */
@Component({
  selector: 'app-waste-segregation',
  imports: [BLOCKS, AreaFiguresComponent],
  template: `
    <app-area-figures #area [settings]="figures()">
      @if (mayAdd()) {
        <ion-button end aria-label="Add" [disabled]="!area.shown()" (click)="add()">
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

  readonly segregation = input.required<Segregation>();
  protected readonly figures = computed(() => this.figuresOf(this.segregation()));
  private readonly area = viewChild.required<AreaFiguresComponent<WasteSegregationRow>>('area');

  protected readonly mayAdd = computed(() => this.segregation().enteredBy(this.session.role()));
  private lastEntry?: WasteSegregationEntry;

  protected async add() {
    const before = this.segregation().again && this.lastEntry;
    const sent = await this.modals.open<AddSegregationComponent, WasteSegregationEntry>(
      AddSegregationComponent,
      {
        segregation: this.segregation(),
        ulb_id: this.area().place().ulb_id,
        listed: this.area().shown(),
        before,
      },
    );
    if (sent) {
      this.lastEntry = sent;
      // Show the new counts at once: reloading the list may be slow.
      this.area()
        .loaded()
        .value.update((rows = []) => withEntry(rows, sent));
    }
    this.area().load();
  }

  private figuresOf({ heading, names, figures, rows, townAs, list }: Segregation) {
    const [total, collected, segregated] = figures;
    const settings: AreaFigures<WasteSegregationRow> = {
      heading,
      startArea: (record) => ({ ulb_id: record?.clnts?.[0]?.ulb_id ?? 0 }),
      state: { ulb_id: '' },
      request: ({ area }) => {
        const [rte, post] = list(area.ulb_id, this.svm.id());
        return [rte, { post }];
      },
      level: ({ ulb_id, clctn_dt: town }) => {
        const kind = rows(ulb_id, this.session.workplace()?.svm_id);
        return {
          title: townAs === 'heading' ? town : undefined,
          parentName: townAs === 'line' && town ? `ULB : ${town}` : undefined,
          resetLabel: 'Reset',
          number: 'S.No',
          columns: [
            [names[kind], kind === 'svms' ? 'svm_nm' : 'clctn_dt'],
            [total, 'tot_hshlds_ct'],
            [collected, 'clctd_hshlds_ct'],
            [segregated, 'sgrtd_hshlds_ct'],
          ],
          areaOf: kind === 'ulbs' ? ({ ulb_id, clctn_dt }) => ({ ulb_id, clctn_dt }) : undefined,
        };
      },
    };
    return settings;
  }
}
