import { Component, OnInit, computed, inject, input, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { Ask } from '@app/providers/api-service/ask';
import { sameId } from '@app/providers/api-service/same-id';
import { Loaded } from '@app/providers/loaded';
import { pointOf } from '@app/providers/point';
import { Screens, opened } from '@app/providers/screens';
import { RecordView } from '@app/town/record/record';
import { RecordComponent } from '@app/town/record/record.component';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { Values } from '@app/ui/fields/fields';
import { LoadStateComponent } from '@app/ui/load-state/load-state.component';
import { PageComponent } from '@app/ui/page/page.component';
import { TANKS, TERMINALS, WaterAsset, addressOf, formOf } from './assets';
import { WaterTestRowsComponent } from './water-quality-test-list.component';

/** The server has the last word: without a reply nothing speaks against it here. */
const allOf =
  <Row extends object>({ list }: WaterAsset<Row>, ask: Ask) =>
  async () =>
    (await ask.list<Row>(list, { refused: '' })) ?? [];

/** One plant, tank or tap, with the tests of its water. */
@Component({
  selector: 'app-asset-record',
  imports: [RecordComponent, WaterTestRowsComponent],
  template: `
    <app-record [view]="record()" [id]="id()" [first]="tab()" (entered)="entered.set(entered() + 1)">
      <ng-template>
        <app-water-test-rows counted [entityType]="asset().type" [entityId]="id()" [entered]="entered()" />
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
  private readonly ask = inject(Ask);
  private readonly screens = inject(Screens);

  readonly asset = input.required<WaterAsset<Row>>();
  readonly id = input.required<string>();
  /** The tab to begin with, if an address names one. */
  readonly tab = input<string>();

  protected readonly entered = signal(0);
  protected readonly record = computed((): RecordView<Row, Row[]> => {
    const its = this.asset();
    const fed = [TANKS, TERMINALS].find(({ after }) => after === its);
    return {
      heading: its.name,
      back: addressOf(its),
      from: () => its.list,
      find: (rows, id) => rows?.find((row) => sameId(row[its.id], id)),
      none: its.notFound,
      name: its.nameOf,
      tabs: {
        details: {
          name: 'Details',
          map: (row) => ({ at: pointOf(row) }),
          rows: its.about,
          photos: (row) => [{ url: (row as { imageUrl?: string }).imageUrl }],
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
      edit: 'Edit',
      form: (row) => formOf(its, row as Values, allOf(its, this.ask)),
    };
  });
}

/** Adds one; what it hangs on has to be there before. */
@Component({
  selector: 'app-new-asset',
  imports: [IonButton, LoadStateComponent, PageComponent, RecordFormComponent],
  template: `
    @if (form(); as form) {
      <app-record-form [form]="form" [back]="addressOf(asset())" />
    } @else {
      <app-page [heading]="'Add ' + asset().name" [fallback]="addressOf(asset())" (entered)="load()">
        <app-load-state [loaded]="parents" [empty]="asset().before ?? ''">
          <ion-button ifEmpty (click)="addParent()">Add {{ asset().after?.name }}</ion-button>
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
  private readonly from = opened<Values>();

  readonly asset = input.required<WaterAsset<Row>>();
  protected readonly addressOf = addressOf;
  /** What it can hang on; for what hangs on nothing, others of its kind. */
  protected readonly parents = new Loaded<Values[]>([]);
  protected readonly form = computed(() => {
    const its = this.asset();
    const { after } = its;
    const parent = this.from() ?? this.parents.value().at(0);
    if (after && !parent) return undefined;
    const record = after ? { [after.id]: parent![after.id] } : {};
    return formOf(its, record, allOf(its, this.ask), pointOf(parent), !!this.from());
  });

  ngOnInit() {
    const { after, list } = this.asset();
    if (!after) this.ask.load(this.parents, list, { refused: '' });
  }

  protected load() {
    return this.ask.load(this.parents, this.asset().after!.list);
  }

  protected addParent() {
    return this.screens.open(`${addressOf(this.asset().after!)}/new`);
  }
}
