import { Component, OnInit, computed, inject, input, signal } from '@angular/core';
import { Ask } from '@app/providers/api-service/ask';
import { sameId } from '@app/providers/same';
import { Loaded } from '@app/providers/loaded';
import { Messages } from '@app/providers/messages';
import { pointOf } from '@app/providers/position/point';
import { Screens, opened } from '@app/providers/screens/screens';
import { RecordView } from '@app/town/record/record';
import { RecordComponent } from '@app/town/record/record.component';
import { BLOCKS } from '@app/ui/blocks';
import { Values } from '@app/ui/fields/fields';
import { Modals } from '@app/ui/page/modals';
import { AssetFormComponent } from './asset-form.component';
import { TANKS, TERMINALS, WaterAsset, addressOf, formOf } from './assets';
import { WaterTestRowsComponent } from './water-quality-test-list.component';

/** One plant, tank or tap, with the tests of its water. */
@Component({
  selector: 'app-asset-record',
  imports: [RecordComponent, WaterTestRowsComponent],
  template: `
    <app-record [view]="record()" [id]="id()" [first]="tab()" (entered)="entered.set(entered() + 1)">
      <ng-template>
        <app-water-test-rows
          [counted]="asset().type !== 'plant'"
          [empty]="noTests()"
          [entityType]="asset().type"
          [entityId]="id()"
          [entered]="entered()"
        />
      </ng-template>
    </app-record>
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class AssetRecordComponent<Row extends object> {
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);
  private readonly screens = inject(Screens);

  readonly asset = input.required<WaterAsset<Row>>();
  readonly id = input.required<string>();
  /** The tab to begin with, if an address names one. */
  readonly tab = input<string>();

  protected readonly entered = signal(0);
  protected readonly noTests = computed(() =>
    this.asset().type === 'plant'
      ? 'No water quality tests found. Use the button below to add a test.'
      : 'No water quality tests recorded',
  );
  protected readonly record = computed((): RecordView<Row, Row[]> => {
    const its = this.asset();
    const fed = [TANKS, TERMINALS].find(({ after }) => after === its);
    return {
      heading: `Edit ${its.name}`,
      back: addressOf(its),
      from: () => its.list,
      find: (rows, id) => rows?.find((row) => sameId(row[its.id], id)),
      none: its.notFound,
      name: its.nameOf,
      status: () => ['View Mode', 'plain'],
      tabs: {
        details: {
          name: 'Details',
          map: (row) => ({ at: pointOf(row) }),
          rows: its.about,
          photos: (row) => [{ url: (row as { imageUrl?: string }).imageUrl }],
          noPhotos: 'No image selected',
        },
        'water-quality': { name: 'Water Quality', alone: true },
      },
      steps: (row) =>
        fed
          ? [
              {
                name: `Add ${fed.name}`,
                go: async () => void this.screens.open(`${addressOf(fed)}/new`, row),
              },
            ]
          : [],
      edit: {
        name: 'Edit',
        form: (row) => formOf(its, row as Values).name,
        go: async (row) => {
          this.messages.toast('Edit mode enabled', 2000, { outcome: 'news' });
          return this.modals.open(AssetFormComponent<Row>, { asset: its, record: row as Values });
        },
      },
    };
  });
}

/** Adds one; what it hangs on has to be there before. */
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
      <app-page [heading]="'Add ' + asset().name" [fallback]="addressOf(asset())" (entered)="load()">
        <app-load-state [loaded]="isFed() ? parents : feeders" [empty]="lacks().before ?? ''">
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
  private readonly ask = inject(Ask);
  private readonly screens = inject(Screens);
  /** The plant or tank that it was opened from. */
  protected readonly from = opened<Values>();

  readonly asset = input.required<WaterAsset<Row>>();
  protected readonly addressOf = addressOf;
  /** What it can hang on; for what hangs on nothing, others of its kind. */
  protected readonly parents = new Loaded<Values[]>([]);
  /** What feeds those. */
  protected readonly feeders = new Loaded<Values[]>([]);
  protected readonly isFed = computed(
    () => !this.asset().after?.after || !this.feeders.isEmpty() || this.feeders.state() === 'failed',
  );
  /** The kind that lacks what has to be there before it. */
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
    if (!after) this.ask.load(this.parents, list, { quiet: true });
  }

  protected load() {
    const { list, after } = this.asset().after!;
    this.ask.load(this.parents, list);
    if (after) this.ask.load(this.feeders, after.list, { quiet: true });
  }

  protected addFirst() {
    return this.screens.open(`${addressOf(this.lacks().after!)}/new`);
  }
}
