import { reverseDate } from '@app/providers/days';
import { Component, computed, effect, inject, signal, untracked } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Messages } from '@app/providers/messages';
import { isRole } from '@app/providers/roles';
import { sameId } from '@app/providers/compare';
import { Session } from '@app/providers/api-service/session';
import { Loadable } from '@app/providers/loadable';
import { openedRecord } from '@app/providers/screens/screens';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Modals } from '@app/ui/page/modals';
import { onNewDay } from '@app/ui/shown-day';
import { DayCardsComponent } from './day-cards.component';
import { PlantDay, PlantRecord, UlbWaste, WasteType } from './plants.records';
import { WeighingComponent } from './weighing.component';

const ALL_OPTION = { id: '', name: 'All' };

/** Shows how much waste a plant has received and processed each day. */
@Component({
  selector: 'app-waste-processing',
  imports: [UI_COMPONENTS, DayCardsComponent],
  template: `
    <app-page back="/app/tabs/wasteprocessing/selectplant" [heading]="plant()?.plnt_nm ?? 'Waste processing'">
      @if (plant()) {
        <div class="choices">
          @if (ulbs.value().length || ulbs.state() !== 'ready') {
            <app-choice
              required
              label="Select ULB"
              [options]="ulbOptions()"
              [loadable]="ulbs"
              [value]="selectedUlbId()"
              (valueChange)="selectedUlbId.set($event); load()"
            />
          }
          <app-choice
            asRadioButtons
            label="Waste type"
            [options]="wasteTypeOptions()"
            [loadable]="wasteTypes"
            [value]="selectedTypeId()"
            (valueChange)="selectedTypeId.set($event); load()"
          />
        </div>
        <app-load-state [loadable]="days">
          <app-day-cards
            [days]="days.value()"
            [plant]="plant()"
            [canEnterWeights]="isOperator()"
            (opened)="enterWeights($event)"
          />
        </app-load-state>
      } @else {
        <app-empty-state text="Choose a plant from the list." />
      }
    </app-page>
  `,
  styles: `
    .choices {
      display: grid;
      gap: 12px;
      padding: 16px;
    }
  `,
})
export default class WasteProcessingComponent {
  private readonly api = inject(Api);
  private readonly modals = inject(Modals);
  private readonly messages = inject(Messages);
  private readonly role = inject(Session).role;

  protected readonly plant = openedRecord<'/app/tabs/wasteprocessing'>();
  protected readonly days = new Loadable<PlantDay[]>([]);
  protected readonly ulbs = new Loadable<UlbWaste[]>([]);
  protected readonly wasteTypes = new Loadable<WasteType[]>([]);
  protected readonly selectedUlbId = signal<number | string>('');
  protected readonly selectedTypeId = signal<number | string>('');

  protected readonly isOperator = computed(() => isRole('plantOperator', this.role()));
  protected readonly ulbOptions = computed(() => [
    ...(this.ulbs.value().length === 1 ? [] : [ALL_OPTION]),
    ...this.ulbs.value().map(({ ulb_id, ulb_nm }) => ({ id: ulb_id, name: ulb_nm })),
  ]);
  protected readonly wasteTypeOptions = computed(() => [
    ALL_OPTION,
    ...this.wasteTypes
      .value()
      .map(({ wste_typ_id, wste_typ_nm }) => ({ id: wste_typ_id, name: wste_typ_nm })),
  ]);

  constructor() {
    effect(() => {
      const plant = this.plant();
      if (plant) untracked(() => this.open(plant));
    });
    onNewDay(() => this.plant() && this.load());
  }

  protected load() {
    const post = {
      plnt_id: this.plant()!.plnt_id,
      ulb_id: this.selectedUlbId(),
      wste_typ_id: this.selectedTypeId() || undefined,
    };
    return this.api.load(this.days, 'admin/app/wasteprocessing/details', { post, messageMs: 4000 });
  }

  protected async enterWeights({ frmtd_dt }: PlantDay) {
    const plant = this.plant()!;
    const ulb = this.ulbs.value().find(({ ulb_id }) => sameId(ulb_id, this.selectedUlbId()));
    if (!ulb) {
      this.messages.toast('Please select ULB.You can not submit data for all ULBs at once', 4000, {
        hasDismissButton: true,
      });
      return;
    }
    const inputs = { plant, ulbs: [ulb], selectedDate: reverseDate(frmtd_dt), wasteTypes: this.wasteTypes };
    const isSaved = await this.modals.open(WeighingComponent, inputs);
    // Show all kinds of waste: the chosen one might hide the weights that were just saved.
    if (isSaved) this.selectedTypeId.set('');
    await this.load();
  }

  private async open({ plnt_id, ulb_id }: PlantRecord) {
    this.selectedUlbId.set(ulb_id ?? '');
    this.selectedTypeId.set('');
    const post = { plnt_id };
    this.load();
    const ulbsLoaded = this.api.load(this.ulbs, 'admin/app/wasteprocessing/ulbLst', {
      post,
      messageMs: 4000,
    });
    this.api.load(this.wasteTypes, 'admin/app/wasteprocessing/typelist', { post, messageMs: 4000 });
    await ulbsLoaded;
    const ulbs = this.ulbs.value();
    if (this.ulbs.state() !== 'ready' || ulbs.some((it) => sameId(it.ulb_id, this.selectedUlbId()))) return;
    if (!ulbs.length)
      return this.messages.toast('No ULBs are attached to this Processing plant', 4000, {
        hasDismissButton: true,
      });
    const previousUlbId = this.selectedUlbId();
    this.selectedUlbId.set(ulbs.length === 1 ? ulbs[0].ulb_id : '');
    if (this.selectedUlbId() !== previousUlbId) await this.load();
  }
}
