import { Component, computed, effect, inject, input, signal, untracked } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { Ask } from '@app/providers/api-service/ask';
import { route } from '@app/providers/api-service/route';
import { Loaded } from '@app/providers/loaded';
import { Screens } from '@app/providers/screens';
import { writtenDay } from '@app/ui/written-day';
import { LoadStateComponent } from '@app/ui/load-state/load-state.component';
import { PageComponent } from '@app/ui/page/page.component';
import { StatusBadgeComponent } from '@app/ui/status-badge/status-badge.component';
import { isNormal } from './quality';
import { EntityType, WaterTestRow } from './water.records';

/** The tests of one plant, tank or tap, the latest first. What is out of bounds stands out. */
@Component({
  selector: 'app-water-test-rows',
  imports: [IonButton, LoadStateComponent, StatusBadgeComponent],
  template: `
    <app-load-state [of]="tests" empty="No water quality tests recorded">
      @for (test of shown(); track test.ws_qlty_rn_id) {
        <button type="button" class="app-row" (click)="edit(test)">
          <span class="head">
            <strong>{{ writtenDay(test.qlty_rn_ts, 'dd/MM/yyyy') }}</strong>
            <app-status-badge
              [name]="isNormal(test) ? 'Normal' : 'Attention'"
              [as]="isNormal(test) ? 'success' : 'danger'"
            />
          </span>
          <span
            >pH <b>{{ test.ph_vl_ct ?? 0 }}</b>, chlorine <b>{{ test.chlrn_vl_ct ?? 0 }}</b> ppm</span
          >
          @if (test.nts_txt) {
            <span>{{ test.nts_txt }}</span>
          }
        </button>
      }
    </app-load-state>
    <ion-button class="app-next" expand="block" (click)="add()">Add Test</ion-button>
  `,
})
export class WaterTestRowsComponent {
  private readonly ask = inject(Ask);
  private readonly screens = inject(Screens);

  readonly entityType = input.required<EntityType>();
  readonly entityId = input.required<string>();
  /** How often its screen has come into sight. */
  readonly entered = input.required<number>();

  protected readonly tests = new Loaded<WaterTestRow[]>([]);
  protected readonly shown = computed(() =>
    this.tests.value().toSorted((a, b) => (b.qlty_rn_ts ?? '').localeCompare(a.qlty_rn_ts ?? '')),
  );
  protected readonly isNormal = isNormal;
  protected readonly writtenDay = writtenDay;

  constructor() {
    effect(() => {
      const post = { entityId: this.entityId(), entityType: this.entityType() };
      if (!this.entered()) return;
      untracked(() => this.ask.load(this.tests, 'water-service/getWaterQualityTestsByEntity', { post }));
    });
  }

  protected add() {
    return this.screens.open(
      route`/water-service/water-quality-test/new/${this.entityType()}/${this.entityId()}`,
    );
  }

  protected edit({ ws_qlty_rn_id }: WaterTestRow) {
    return this.screens.open(route`/water-service/water-quality-test/edit/${ws_qlty_rn_id}`);
  }
}

/** The same as a screen of its own. */
@Component({
  selector: 'app-water-quality-test-list',
  imports: [PageComponent, WaterTestRowsComponent],
  template: `
    <app-page heading="Water Quality Tests" back="/water-service" (entered)="entered.set(entered() + 1)">
      <app-water-test-rows [entityType]="entityType()" [entityId]="entityId()" [entered]="entered()" />
    </app-page>
  `,
})
export class WaterQualityTestListComponent {
  readonly entityType = input.required<EntityType>();
  readonly entityId = input.required<string>();
  protected readonly entered = signal(0);
}
