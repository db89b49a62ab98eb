import { Component, OnInit, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import refresh from '@icons/refresh.svg';
import { Api } from '@app/providers/api-service/api';
import { sameId } from '@app/providers/compare';
import { Loadable } from '@app/providers/loadable';
import { Messages } from '@app/providers/messages';
import { pointOf } from '@app/providers/position/point';
import { Screens, openedRecord } from '@app/providers/screens/screens';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Values } from '@app/ui/fields/fields';
import { Modals } from '@app/ui/page/modals';
import { AssetFormComponent } from './asset-form.component';
import { TANKS, TERMINALS, WaterAssetKind, addressOf } from './assets';
import { WaterTestRowsComponent } from './water-quality-test-list.component';

addIcons({ refresh });

const TAB_LABELS = { details: 'Details', 'water-quality': 'Water Quality' };

/** The screen of a plant, tank or terminal, with its water tests. */
@Component({
  selector: 'app-asset-record',
  imports: [UI_COMPONENTS, WaterTestRowsComponent],
  template: `
    <app-page
      [heading]="'Edit ' + assetKind().name"
      [defaultBack]="addressOf(assetKind())"
      (entered)="countVisitAndLoad()"
    >
      <ion-button end aria-label="Refresh" (click)="load()">
        <ion-icon slot="icon-only" name="refresh" aria-hidden="true" />
      </ion-button>
      <app-load-state [loadable]="record" [empty]="assetKind().notFoundText">
        @if (record.value(); as row) {
          <header class="app-subject">
            <h2>{{ assetKind().nameOf(row) }}</h2>
            <app-status-badge name="View Mode" tone="plain" />
          </header>
          <app-segments [labels]="tabLabels" [(value)]="selectedTab" />
          @if (selectedTab() === 'details') {
            <app-label-rows [rows]="assetKind().detailRows(row)" />
            @if (pointOf(row); as point) {
              <app-area-map [centre]="point" [subject]="row">
                <app-pin [point]="point" [text]="assetKind().nameOf(row)" />
              </app-area-map>
            }
            @if (photo(); as url) {
              <app-photo-strip [photos]="[{ url }]" />
            } @else {
              <app-empty-state text="No image selected" />
            }
            @if (fedAssetKind(); as fed) {
              <ion-button class="app-next" fill="outline" expand="block" (click)="addFedAsset(fed, row)">
                Add {{ fed.name }}
              </ion-button>
            }
          } @else {
            <app-water-test-rows
              isEmbedded
              [entityType]="assetKind().type"
              [entityId]="id()"
              [visitCount]="visitCount()"
            />
          }
        }
      </app-load-state>
      @if (record.value() && selectedTab() === 'details') {
        <ion-footer>
          <ion-button class="app-next" expand="block" (click)="edit()">Edit</ion-button>
        </ion-footer>
      }
    </app-page>
  `,
  styles: `
    :host {
      display: contents;
    }
    app-area-map {
      height: 35vh;
    }
  `,
})
export class AssetRecordComponent<Row extends object> {
  private readonly api = inject(Api);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);
  private readonly screens = inject(Screens);

  readonly assetKind = input.required<WaterAssetKind<Row>>();
  readonly id = input.required<string>();
  readonly tab = input<string>();

  protected readonly record = new Loadable<Row | null>(null);
  protected readonly photo = computed(() => (this.record.value() as { imageUrl?: string } | null)?.imageUrl);
  protected readonly tabLabels = TAB_LABELS;
  protected readonly selectedTab = linkedSignal(() =>
    this.tab() === 'water-quality' ? 'water-quality' : 'details',
  );
  protected readonly visitCount = signal(0);
  /** The kind of asset that this one feeds, such as tanks. */
  protected readonly fedAssetKind = computed(() =>
    [TANKS, TERMINALS].find(({ feederKind }) => feederKind === this.assetKind()),
  );

  protected readonly addressOf = addressOf;
  protected readonly pointOf = pointOf;

  protected countVisitAndLoad() {
    this.visitCount.update((times) => times + 1);
    return this.load();
  }

  protected load() {
    const { list, id } = this.assetKind();
    return this.api.load<Row | null, Row[]>(this.record, list, {
      convert: (rows) => rows?.find((row) => sameId(row[id], this.id())) ?? null,
    });
  }

  protected async edit() {
    this.messages.toast('Edit mode enabled', 2000, { outcome: 'news' });
    const inputs = { assetKind: this.assetKind(), record: this.record.value() as Values };
    const saved: Partial<Row> | undefined = await this.modals.open(AssetFormComponent<Row>, inputs);
    if (!saved) return;
    this.record.value.update((its) => its && { ...its, ...saved });
    await this.load();
  }

  protected addFedAsset(fedAssetKind: WaterAssetKind<never>, feeder: Row) {
    return this.screens.open(`${addressOf(fedAssetKind)}/new`, feeder);
  }
}

/** The screen to add an asset. Tanks need a plant: if there is none, the user adds a plant first. */
@Component({
  selector: 'app-new-asset',
  imports: [UI_COMPONENTS, AssetFormComponent],
  template: `
    @if (record(); as record) {
      <app-asset-form
        [assetKind]="assetKind()"
        [record]="record"
        [feeders]="openedFeeder() || !assetKind().feederKind ? undefined : feeders.value()"
        [fallbackMapCentre]="pointOf(feeder())"
        [isOpenedFromFeeder]="!!openedFeeder()"
        [back]="addressOf(assetKind())"
      />
    } @else {
      <app-page
        [heading]="'Add ' + assetKind().name"
        [defaultBack]="addressOf(assetKind())"
        (entered)="load()"
      >
        <app-load-state
          [loadable]="hasNeededPlants() ? feeders : plants"
          [empty]="kindWithoutFeeder().missingFeederText ?? ''"
        >
          <ion-button ifEmpty (click)="addMissingFeeder()"
            >Add {{ kindWithoutFeeder().feederKind?.name }}</ion-button
          >
        </app-load-state>
      </app-page>
    }
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class NewAssetComponent<Row extends object> implements OnInit {
  private readonly api = inject(Api);
  private readonly screens = inject(Screens);
  /** The plant or tank whose screen the user came from. */
  protected readonly openedFeeder = openedRecord<Values>();

  readonly assetKind = input.required<WaterAssetKind<Row>>();
  protected readonly addressOf = addressOf;
  /** The plants or tanks that can feed the new asset. For a new plant: the other plants, so that the map starts there. */
  protected readonly feeders = new Loadable<Values[]>([]);
  /** Only loaded for a new terminal: without a plant, there can't be a tank that feeds it. */
  protected readonly plants = new Loadable<Values[]>([]);
  protected readonly hasNeededPlants = computed(
    () =>
      !this.assetKind().feederKind?.feederKind || !this.plants.isEmpty() || this.plants.state() === 'failed',
  );
  protected readonly kindWithoutFeeder = computed(() =>
    this.hasNeededPlants() ? this.assetKind() : this.assetKind().feederKind!,
  );
  protected readonly feeder = computed(() => this.openedFeeder() ?? this.feeders.value().at(0));
  protected readonly record = computed((): Values | undefined => {
    const { feederKind } = this.assetKind();
    const feeder = this.feeder();
    if (!feederKind) return {};
    return feeder && (this.openedFeeder() || this.hasNeededPlants())
      ? { [feederKind.id]: feeder[feederKind.id] }
      : undefined;
  });
  protected readonly pointOf = pointOf;

  ngOnInit() {
    const { feederKind, list } = this.assetKind();
    if (!feederKind) this.api.load(this.feeders, list, { quiet: true });
  }

  protected load() {
    const { list, feederKind } = this.assetKind().feederKind!;
    this.api.load(this.feeders, list);
    if (feederKind) this.api.load(this.plants, feederKind.list, { quiet: true });
  }

  protected addMissingFeeder() {
    return this.screens.open(`${addressOf(this.kindWithoutFeeder().feederKind!)}/new`);
  }
}
