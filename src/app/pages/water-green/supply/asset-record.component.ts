import { Component, OnInit, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import refresh from '@icons/refresh.svg';
import { Api } from '@app/providers/api-service/api';
import { sameId } from '@app/providers/same';
import { Loadable } from '@app/providers/loadable';
import { Messages } from '@app/providers/messages';
import { pointOf } from '@app/providers/position/point';
import { Screens, openedRecord } from '@app/providers/screens/screens';
import { BLOCKS } from '@app/ui/blocks';
import { Values } from '@app/ui/fields/fields';
import { Modals } from '@app/ui/page/modals';
import { AssetFormComponent } from './asset-form.component';
import { TANKS, TERMINALS, WaterAsset, addressOf } from './assets';
import { WaterTestRowsComponent } from './water-quality-test-list.component';

addIcons({ refresh });

const TABS = { details: 'Details', 'water-quality': 'Water Quality' };

/** The screen of a plant, tank or terminal, with its water tests. */
@Component({
  selector: 'app-asset-record',
  imports: [BLOCKS, WaterTestRowsComponent],
  template: `
    <app-page [heading]="'Edit ' + asset().name" [defaultBack]="addressOf(asset())" (entered)="enter()">
      <ion-button end aria-label="Refresh" (click)="load()">
        <ion-icon slot="icon-only" name="refresh" aria-hidden="true" />
      </ion-button>
      <app-load-state [loadable]="record" [empty]="asset().notFound">
        @if (record.value(); as its) {
          <header class="app-subject">
            <h2>{{ asset().nameOf(its) }}</h2>
            <app-status-badge name="View Mode" as="plain" />
          </header>
          <app-segments [labels]="tabs" [(value)]="shown" />
          @if (shown() === 'details') {
            <app-label-rows [rows]="asset().about(its)" />
            @if (pointOf(its); as at) {
              <app-area-map [centre]="at" [subject]="its">
                <app-pin [at]="at" [text]="asset().nameOf(its)" />
              </app-area-map>
            }
            @if (photo(); as url) {
              <app-photo-strip [photos]="[{ url }]" />
            } @else {
              <app-empty-state text="No image selected" />
            }
            @if (fed(); as fed) {
              <ion-button class="app-next" fill="outline" expand="block" (click)="add(fed, its)">
                Add {{ fed.name }}
              </ion-button>
            }
          } @else {
            <app-water-test-rows
              embedded
              [entityType]="asset().type"
              [entityId]="id()"
              [entered]="entered()"
            />
          }
        }
      </app-load-state>
      @if (record.value() && shown() === 'details') {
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

  readonly asset = input.required<WaterAsset<Row>>();
  readonly id = input.required<string>();
  readonly tab = input<string>();

  protected readonly record = new Loadable<Row | null>(null);
  protected readonly photo = computed(() => (this.record.value() as { imageUrl?: string } | null)?.imageUrl);
  protected readonly tabs = TABS;
  protected readonly shown = linkedSignal(() =>
    this.tab() === 'water-quality' ? 'water-quality' : 'details',
  );
  protected readonly entered = signal(0);
  /** The kind of asset that this one feeds, such as tanks. */
  protected readonly fed = computed(() => [TANKS, TERMINALS].find(({ after }) => after === this.asset()));

  protected readonly addressOf = addressOf;
  protected readonly pointOf = pointOf;

  protected enter() {
    this.entered.update((times) => times + 1);
    return this.load();
  }

  protected load() {
    const { list, id } = this.asset();
    return this.api.load<Row | null, Row[]>(this.record, list, {
      convert: (rows) => rows?.find((row) => sameId(row[id], this.id())) ?? null,
    });
  }

  protected async edit() {
    this.messages.toast('Edit mode enabled', 2000, { outcome: 'news' });
    const opened = { asset: this.asset(), record: this.record.value() as Values };
    const saved: Partial<Row> | undefined = await this.modals.open(AssetFormComponent<Row>, opened);
    if (!saved) return;
    this.record.value.update((its) => its && { ...its, ...saved });
    await this.load();
  }

  protected add(fed: WaterAsset<never>, to: Row) {
    return this.screens.open(`${addressOf(fed)}/new`, to);
  }
}

/** The screen to add an asset. Tanks need a plant: if there is none, the user adds a plant first. */
@Component({
  selector: 'app-new-asset',
  imports: [BLOCKS, AssetFormComponent],
  template: `
    @if (record(); as record) {
      <app-asset-form
        [asset]="asset()"
        [record]="record"
        [known]="from() || !asset().after ? undefined : parents.value()"
        [near]="pointOf(parent())"
        [isChosen]="!!from()"
        [back]="addressOf(asset())"
      />
    } @else {
      <app-page [heading]="'Add ' + asset().name" [defaultBack]="addressOf(asset())" (entered)="load()">
        <app-load-state [loadable]="isFed() ? parents : feeders" [empty]="lacks().before ?? ''">
          <ion-button ifEmpty (click)="addFirst()">Add {{ lacks().after?.name }}</ion-button>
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
  protected readonly from = openedRecord<Values>();

  readonly asset = input.required<WaterAsset<Row>>();
  protected readonly addressOf = addressOf;
  protected readonly parents = new Loadable<Values[]>([]);
  protected readonly feeders = new Loadable<Values[]>([]);
  protected readonly isFed = computed(
    () => !this.asset().after?.after || !this.feeders.isEmpty() || this.feeders.state() === 'failed',
  );
  protected readonly lacks = computed(() => (this.isFed() ? this.asset() : this.asset().after!));
  protected readonly parent = computed(() => this.from() ?? this.parents.value().at(0));
  protected readonly record = computed((): Values | undefined => {
    const { after } = this.asset();
    const parent = this.parent();
    if (!after) return {};
    return parent && (this.from() || this.isFed()) ? { [after.id]: parent[after.id] } : undefined;
  });
  protected readonly pointOf = pointOf;

  ngOnInit() {
    const { after, list } = this.asset();
    if (!after) this.api.load(this.parents, list, { quiet: true });
  }

  protected load() {
    const { list, after } = this.asset().after!;
    this.api.load(this.parents, list);
    if (after) this.api.load(this.feeders, after.list, { quiet: true });
  }

  protected addFirst() {
    return this.screens.open(`${addressOf(this.lacks().after!)}/new`);
  }
}
