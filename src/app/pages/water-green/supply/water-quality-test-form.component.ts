import {
  Component,
  OnInit,
  computed,
  effect,
  inject,
  input,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { addIcons } from '@app/providers/icons';
import trash from '@icons/trash.svg';
import { Api } from '@app/providers/api-service/api';
import { Records } from '@app/providers/records/records';
import { route } from '@app/providers/api-service/route';
import { sameId } from '@app/providers/compare';
import type { FreshReader } from '@app/providers/api-service/fresh-reader';
import type { ParentRecord } from '@app/providers/records/shared-record';
import { Loadable } from '@app/providers/loadable';
import { Screens, openedRecord } from '@app/providers/screens/screens';
import { SavableForm } from '@app/town/record-form/record-form';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { PLANTS, TANKS, TERMINALS, WaterAssetKind } from './assets';
import {
  WATER_TESTS_ROUTE,
  createWaterTestDeletion,
  convertWaterTestRows,
  createWaterTestForm,
  createWaterTestRecordList,
  rereadWaterTest,
} from './test-form';
import { EntityType, WaterTestRow } from './water.records';

addIcons({ trash });

const ASSET_KINDS = { plant: PLANTS, tank: TANKS, terminal: TERMINALS } as unknown as Record<
  EntityType,
  WaterAssetKind
>;

@Component({
  selector: 'app-water-quality-test-form',
  imports: [UI_COMPONENTS, RecordFormComponent],
  template: `
    @if (form(); as form) {
      <app-record-form [form]="form" [defaultBack]="listAddress()">
        @if (test(); as stored) {
          <ion-button end aria-label="Delete" (click)="deleteTest(stored)">
            <ion-icon slot="icon-only" name="trash" aria-hidden="true" />
          </ion-button>
        }
        <ion-button class="app-next" fill="outline" expand="block" (click)="screens.leave()"
          >Cancel</ion-button
        >
      </app-record-form>
    } @else {
      <app-page heading="Edit Water Quality Test" defaultBack="/water-service">
        <app-load-state [loadable]="tests" [visibleRows]="[]" noMatchesText="This test is not known." />
      </app-page>
    }
  `,
})
export default class WaterQualityTestFormComponent implements OnInit {
  private readonly api = inject(Api);
  private readonly records = inject(Records);
  protected readonly screens = inject(Screens);

  readonly testId = input<string>();
  readonly entityType = input<EntityType>('plant');
  readonly entityId = input('');

  private readonly validEntityType = computed(() =>
    this.entityType() in ASSET_KINDS ? this.entityType() : 'plant',
  );
  protected readonly tests = new Loadable<WaterTestRow[]>([]);
  private readonly assets = new Loadable<Record<string, unknown>[]>([]);
  private readonly openedTest = openedRecord<WaterTestRow>();
  /** The test as it is now: `openedTest` may be out of date. */
  private readonly latestTest = signal<WaterTestRow | null | undefined>(undefined);
  protected readonly test = computed(
    () =>
      this.latestTest() ??
      this.openedTest() ??
      this.tests.value().find((it) => sameId(it.ws_qlty_rn_id, this.testId())),
  );
  /** Address of the list with all tests of the same plant, tank or terminal. */
  protected readonly listAddress = computed(() => {
    const { enty_typ_txt = this.validEntityType(), enty_id = this.entityId() } = this.test() ?? {};
    return route`/water-service/water-quality-test/list/${enty_typ_txt}/${enty_id}`;
  });
  private readonly testedAssetType = computed(
    () => this.test()?.enty_typ_txt ?? (this.testId() ? '' : this.validEntityType()),
  );
  protected readonly form = computed((): SavableForm | undefined => {
    const test = this.test();
    if (test) return { ...this.createForm(test), reread: (reader) => this.rereadForm(reader, test) };
    const tested = { entityType: this.validEntityType(), entityId: this.entityId() };
    const parent: ParentRecord = { seenVersion: () => ({}), reread: (reader) => this.rereadAsset(reader) };
    return this.testId()
      ? undefined
      : { ...this.createForm(), listWithNewRecord: () => createWaterTestRecordList(tested), parent };
  });

  private readonly recordForm = viewChild(RecordFormComponent);

  constructor() {
    effect(() => {
      const { list } = ASSET_KINDS[this.testedAssetType() as EntityType] ?? ASSET_KINDS.terminal;
      if (this.testedAssetType()) untracked(() => this.api.load(this.assets, list, { quiet: true }));
    });
  }

  async ngOnInit() {
    const openedTest = this.openedTest();
    if (!this.testId()) return;
    if (openedTest) this.latestTest.set(await rereadWaterTest(this.api.createFreshReader(), openedTest));
    else this.api.load(this.tests, WATER_TESTS_ROUTE, { convert: convertWaterTestRows });
  }

  private createForm(test?: WaterTestRow) {
    const entityType = test?.enty_typ_txt ?? this.validEntityType();
    const entityId = String(test?.enty_id ?? this.entityId());
    const assetKind = ASSET_KINDS[entityType] ?? ASSET_KINDS.terminal;
    const name = () => {
      const asset = this.assets.value().find((row) => sameId(row[assetKind.id], entityId));
      return asset ? assetKind.nameOf(asset) : this.assets.state() === 'loading' ? 'Loading...' : undefined;
    };
    // If the assets could not be loaded, try again when the user types.
    const retryLoading = () => void (this.assets.state() === 'failed' && this.assets.reload?.());
    return { ...createWaterTestForm({ entityType, entityId, name }, test), onChange: retryLoading };
  }

  private async rereadForm(reader: FreshReader, test: WaterTestRow) {
    const latestTest = await rereadWaterTest(reader, test);
    return latestTest && { ...this.createForm(latestTest), whyReadOnly: undefined };
  }

  /** Reads the tested asset again: a colleague may have deleted it. */
  private rereadAsset(reader: FreshReader) {
    const { list, id } = ASSET_KINDS[this.validEntityType()];
    return reader.row<Record<string, unknown>>(list, (row) => sameId(row[id], this.entityId()));
  }

  protected async deleteTest(test: WaterTestRow) {
    const question = 'Are you sure you want to delete this water quality test? This action cannot be undone.';
    if (!(await this.records.change(createWaterTestDeletion(test, this, question)))) return;
    this.recordForm()?.draftForm.close();
    await this.screens.navigateBack(this.listAddress());
  }
}
