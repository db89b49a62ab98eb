import {
  Component,
  booleanAttribute,
  computed,
  effect,
  inject,
  input,
  signal,
  untracked,
} from '@angular/core';
import { addIcons } from '@app/providers/icons';
import add from '@icons/add.svg';
import trash from '@icons/trash.svg';
import { Api } from '@app/providers/api-service/api';
import { Records } from '@app/providers/records/records';
import { route } from '@app/providers/api-service/route';
import { Loadable, removeRows } from '@app/providers/loadable';
import { sameId } from '@app/providers/compare';
import { Screens } from '@app/providers/screens/screens';
import { formatDate } from '@app/providers/days';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { hasNormalValues, isWithinLimits } from './quality';
import { createWaterTestDeletion, createWaterTestListRequest } from './test-form';
import { EntityType, WaterTestRow } from './water.records';

addIcons({ add, trash });

/** The water tests of a plant, tank or terminal, newest first. */
@Component({
  selector: 'app-water-test-rows',
  imports: [UI_COMPONENTS],
  template: `
    <h2 class="app-heading">
      Water Quality Tests
      @if (isOnPlantScreen() || !tests.isEmpty()) {
        <ion-button fill="outline" (click)="add()">
          @if (isOnPlantScreen()) {
            <ion-icon slot="start" name="add" aria-hidden="true" />
          }
          Add Test
        </ion-button>
      }
    </h2>
    <app-load-state [loadable]="tests" [empty]="emptyText()">
      @if (isEmbedded() && !isOnPlantScreen()) {
        <p>Showing {{ sortedTests().length }} tests for {{ entityType() }} {{ entityId() }}</p>
      }
      @if (!isOnPlantScreen()) {
        <ion-button ifEmpty (click)="add()">Add Test</ion-button>
      }
      <div *appVirtualFor="let test of sortedTests(); track 'ws_qlty_rn_id'; height: 95" class="app-beside">
        <button type="button" class="app-row" (click)="edit(test)">
          <span class="head">
            <strong>{{ formatDate(test.qlty_rn_ts, 'dayOfReport') }}</strong>
            <app-status-badge
              [name]="hasNormalValues(test) ? 'Normal' : 'Attention'"
              [tone]="hasNormalValues(test) ? 'success' : 'warning'"
            />
          </span>
          <span class="values">
            <span>
              pH: <b [class.out]="!isWithinLimits(test, 'ph_vl_ct')">{{ test.ph_vl_ct || 0 }}</b>
            </span>
            <span>
              Chlorine:
              <b [class.out]="!isWithinLimits(test, 'chlrn_vl_ct')">{{ test.chlrn_vl_ct || 0 }} ppm</b>
            </span>
          </span>
          @if (test.nts_txt) {
            <span>{{ test.nts_txt }}</span>
          }
          @if (test.img_url_txt; as image) {
            <img appPhoto loading="lazy" alt="" [src]="image" />
          }
        </button>
        <ion-button
          fill="clear"
          color="danger"
          [attr.aria-label]="'Delete the test of ' + formatDate(test.qlty_rn_ts, 'dayOfReport')"
          (click)="delete(test)"
        >
          <ion-icon slot="icon-only" name="trash" aria-hidden="true" />
        </ion-button>
      </div>
    </app-load-state>
  `,
  styles: `
    app-load-state {
      padding-bottom: 88px;
    }
    h2 {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: space-between;
    }
    h2 ion-button {
      flex: none;
    }
    p {
      margin: 8px 16px;
      color: var(--app-ink-soft);
    }
    .values {
      display: flex;
      flex-wrap: wrap;
      gap: 4px 16px;
    }
    .out {
      padding: 2px 8px;
      border: 2px solid var(--ion-color-warning);
      border-radius: 8px;
      color: var(--ion-color-warning);
      background: var(--app-warning-soft);
    }
    img {
      width: 64px;
      height: 64px;
      border-radius: var(--app-radius);
      object-fit: cover;
    }
  `,
})
export class WaterTestRowsComponent {
  private readonly api = inject(Api);
  private readonly records = inject(Records);
  private readonly screens = inject(Screens);

  readonly entityType = input.required<EntityType>();
  readonly entityId = input.required<string>();
  /** Counts the user's visits to the screen. Each visit reloads the tests. */
  readonly visitCount = input.required<number>();
  /** Whether the list is part of the tested asset's screen. */
  readonly isEmbedded = input(false, { transform: booleanAttribute });
  protected readonly isOnPlantScreen = computed(() => this.isEmbedded() && this.entityType() === 'plant');
  protected readonly emptyText = computed(() =>
    this.isOnPlantScreen()
      ? 'No water quality tests found. Use the + button above to add a test.'
      : 'No water quality tests recorded',
  );

  private readonly request = computed(() => createWaterTestListRequest(this.entityId(), this.entityType()));
  protected readonly tests = new Loadable<WaterTestRow[]>([]);
  protected readonly sortedTests = computed(() =>
    this.tests.value().toSorted((a, b) => (b.qlty_rn_ts ?? '').localeCompare(a.qlty_rn_ts ?? '')),
  );
  protected readonly hasNormalValues = hasNormalValues;
  protected readonly isWithinLimits = isWithinLimits;
  protected readonly formatDate = formatDate;

  constructor() {
    effect(() => {
      this.request();
      if (this.visitCount()) untracked(() => this.load());
    });
  }

  private load() {
    const [rte, post] = this.request();
    const testedAsset = { enty_id: this.entityId(), enty_typ_txt: this.entityType() };
    // The server may not say which asset was tested, so add it here.
    const convert = (rows: WaterTestRow[] | null) =>
      (rows ?? []).map((test) => ({ ...test, ...testedAsset }));
    return this.api.load(this.tests, rte, { post, convert });
  }

  protected async delete(test: WaterTestRow) {
    const question = 'Are you sure you want to delete this water quality test?';
    const deleted = await this.records.change(createWaterTestDeletion(test, test, question));
    if (deleted) removeRows(this.tests, ({ ws_qlty_rn_id }) => sameId(ws_qlty_rn_id, test.ws_qlty_rn_id));
    await this.load();
  }

  add() {
    return this.screens.open(
      route`/water-service/water-quality-test/new/${this.entityType()}/${this.entityId()}`,
    );
  }

  protected edit(test: WaterTestRow) {
    return this.screens.open(route`/water-service/water-quality-test/edit/${test.ws_qlty_rn_id}`, test);
  }
}

@Component({
  selector: 'app-water-quality-test-list',
  imports: [UI_COMPONENTS, WaterTestRowsComponent],
  template: `
    <app-page
      heading="Water Quality Tests"
      defaultBack="/water-service"
      (entered)="visitCount.set(visitCount() + 1)"
    >
      <app-water-test-rows
        #rows
        [entityType]="entityType()"
        [entityId]="entityId()"
        [visitCount]="visitCount()"
      />
      <ion-fab slot="fixed" vertical="bottom" horizontal="end">
        <ion-fab-button aria-label="Add" (click)="rows.add()">
          <ion-icon name="add" aria-hidden="true" />
        </ion-fab-button>
      </ion-fab>
    </app-page>
  `,
})
export default class WaterQualityTestListComponent {
  readonly entityType = input.required<EntityType>();
  readonly entityId = input.required<string>();
  protected readonly visitCount = signal(0);
}
