import { Component, OnInit, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Ask } from '@app/providers/api-service/ask';
import { sameId } from '@app/providers/api-service/same-id';
import { Loaded } from '@app/providers/loaded';
import { pointOf } from '@app/providers/point';
import { Screens } from '@app/providers/screens';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { EmptyStateComponent } from '@app/ui/empty-state/empty-state.component';
import { LabelRowsComponent } from '@app/ui/label-rows/label-rows.component';
import { LoadStateComponent } from '@app/ui/load-state/load-state.component';
import { PointMapComponent } from '@app/ui/map/point-map.component';
import { Modals } from '@app/ui/page/modals';
import { PageComponent } from '@app/ui/page/page.component';
import { PhotoStripComponent } from '@app/ui/photo-strip/photo-strip.component';
import { SegmentsComponent } from '@app/ui/segments/segments.component';
import { WaterAsset, formOf } from './assets';
import { WaterTestRowsComponent } from './water-quality-test-list.component';

/** One plant, tank or tap: what is known of it, where it stands, its tests; "Edit" changes it. */
@Component({
  selector: 'app-asset-record',
  imports: [
    EmptyStateComponent,
    IonButton,
    IonFooter,
    LabelRowsComponent,
    LoadStateComponent,
    PageComponent,
    PhotoStripComponent,
    PointMapComponent,
    SegmentsComponent,
    WaterTestRowsComponent,
  ],
  template: `
    <app-page
      [heading]="row() ? of().nameOf(row()!) : of().name"
      [back]="'/water-service/' + of().path"
      (entered)="load()"
    >
      <app-segments [of]="{ details: 'Details', 'water-quality': 'Water Quality' }" [(value)]="activeTab" />
      @if (activeTab() === 'details') {
        <app-load-state [of]="rows">
          @if (row(); as its) {
            <app-label-rows [rows]="of().about(its)" />
            <app-photo-strip [photos]="[{ url: photo() }]" />
            @if (place(); as at) {
              <div class="map"><app-point-map [at]="at" [text]="of().nameOf(its)" /></div>
            }
          } @else {
            <app-empty-state [text]="of().name + ' not found'" />
          }
        </app-load-state>
      } @else {
        <app-water-test-rows [entityType]="of().type" [entityId]="id()" [entered]="entered()" />
      }
      @if (row() && activeTab() === 'details') {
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
    .map {
      height: 40vh;
    }
  `,
})
export class AssetRecordComponent<Row extends object> {
  private readonly ask = inject(Ask);
  private readonly modals = inject(Modals);

  readonly of = input.required<WaterAsset<Row>>();
  readonly id = input.required<string>();
  /** The tab to begin with, if an address names one. */
  readonly tab = input<string>();

  protected readonly activeTab = linkedSignal<'details' | 'water-quality'>(() =>
    this.tab() === 'water-quality' ? 'water-quality' : 'details',
  );
  protected readonly entered = signal(0);
  protected readonly rows = new Loaded<Row[]>([]);
  protected readonly row = computed(() =>
    this.rows.value().find((row) => sameId(row[this.of().id], this.id())),
  );
  protected readonly place = computed(() => pointOf(this.row()));
  protected readonly photo = computed(() => (this.row() as { imageUrl?: string } | undefined)?.imageUrl);

  protected load() {
    this.entered.update((times) => times + 1);
    return this.ask.load(this.rows, this.of().list);
  }

  protected async edit() {
    await this.modals.open(RecordFormComponent, { of: formOf(this.of(), this.rows.value(), this.row()!) });
    await this.load();
  }
}

/** Adds one; what it hangs on has to be there before. */
@Component({
  selector: 'app-new-asset',
  imports: [EmptyStateComponent, IonButton, PageComponent, RecordFormComponent],
  template: `
    @if (before(); as before) {
      <app-page [heading]="'Add ' + of().name" [back]="'/water-service/' + of().path">
        <app-empty-state [text]="before.text">
          <ion-button (click)="screens.open(before.address)">Add {{ before.name }}</ion-button>
        </app-empty-state>
      </app-page>
    } @else {
      <app-record-form [of]="form()" [back]="'/water-service/' + of().path" />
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
  protected readonly screens = inject(Screens);

  readonly of = input.required<WaterAsset<Row>>();
  private readonly rows = new Loaded<Row[]>([]);
  private readonly parents = new Loaded<object[]>([]);
  protected readonly form = computed(() => formOf(this.of(), this.rows.value()));
  protected readonly before = computed(() => {
    const { after } = this.of();
    if (!after || this.parents.state() !== 'ready' || this.parents.value().length) return undefined;
    const article = /^[AEIO]/.test(after.name) ? 'an' : 'a';
    return {
      name: after.name,
      address: `/water-service/${after.path}/new`,
      text: `You need to create ${article} ${after.name.toLowerCase()} first`,
    };
  });

  ngOnInit() {
    const { after, list } = this.of();
    this.ask.load(this.rows, list);
    if (after) this.ask.load(this.parents, after.list);
  }
}
