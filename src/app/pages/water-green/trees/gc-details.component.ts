import { Component, computed, inject, linkedSignal } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import checkmarkCircle from '@icons/checkmark-circle.svg';
import closeCircle from '@icons/close-circle.svg';
import { Api } from '@app/providers/api-service/api';
import { Records } from '@app/providers/records/records';
import { SharedRecord } from '@app/providers/records/shared-record';
import { Messages } from '@app/providers/messages';
import { isSet, sameId } from '@app/providers/same';
import { DraftForm } from '@app/providers/forms/draft-form';
import { Loadable } from '@app/providers/loadable';
import { LocationFetchService } from '@app/providers/position/location-fetch.service';
import { pointOf } from '@app/providers/position/point';
import { Screens, openedRecord } from '@app/providers/screens/screens';
import { FormLocation } from '@app/providers/position/form-location';
import { PhotoFieldComponent } from '@app/town/photos/photo-field.component';
import { Photos } from '@app/town/photos/photos';
import { BLOCKS } from '@app/ui/blocks';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { GcTreePoint } from './trees.records';

addIcons({ checkmarkCircle, closeCircle });

const POINTS = 'rivo/greenCoverage/trees/list';
const WITH_TREE = { name: 'checkmark-circle', color: 'success' };
const WITHOUT_TREE = { name: 'close-circle', color: 'danger' };

/** A point along a road. If it has no tree yet, the user can add one. */
@Component({
  selector: 'app-gc-details',
  imports: [BLOCKS, PhotoFieldComponent],
  template: `
    <app-page heading="Tree Details" back="/green-coverage/add" [draftForm]="draftForm" (entered)="load()">
      @if (point(); as point) {
        @if (isBare()) {
          <ion-button
            class="app-next"
            expand="block"
            [fill]="adds() ? 'outline' : 'solid'"
            [attr.aria-expanded]="adds()"
            (click)="adds.set(!adds())"
            >Add Plant</ion-button
          >
          @if (adds()) {
            <h2 class="app-heading">Plant Photo</h2>
            <app-photo-field [photos]="photos" [words]="{ take: 'Tap to Add Photo', change: '' }" />
            @if (hasPhoto()) {
              <ion-button class="app-next" expand="block" (click)="submit()">Submit Update</ion-button>
            }
          }
        }
        <div class="map">
          <app-area-map [nearest]="20" [subject]="point.cvrge_id" [walker]="walker()" [zoom]="20">
            @if (at(); as at) {
              <app-pin
                picture="assets/img/tree.png"
                [at]="at"
                [size]="30"
                [text]="(point.rd_nm ?? '–') + '\\nTree Status: ' + (point.tree_tx ?? '')"
              />
              @if (walker(); as walker) {
                <app-line [through]="[walker, at]" />
                <app-pin text="Your current location" [at]="walker" [size]="30" />
              }
            }
          </app-area-map>
        </div>
        <h2 class="app-heading">Tree Information</h2>
        <app-label-rows [rows]="rows()" />
        @if (point.img_url_tx; as url) {
          <app-photo-strip [photos]="[{ url }]" />
        }
      } @else {
        <app-empty-state text="Tree data not available." />
      }
    </app-page>
  `,
  styles: `
    .map {
      height: min(280px, 38vh);
    }
  `,
})
export default class GcDetailsComponent {
  private readonly api = inject(Api);
  private readonly followed = inject(LocationFetchService);
  private readonly messages = inject(Messages);
  private readonly records = inject(Records);
  private readonly screens = inject(Screens);

  private readonly opened = openedRecord<'/green-coverage/details'>();
  private readonly points = new Loadable<GcTreePoint[]>([]);
  private readonly isIt = ({ cvrge_id }: GcTreePoint) => sameId(cvrge_id, this.opened()?.cvrge_id);
  /** A reload must not hide the field that contains the new photo. */
  protected readonly point = linkedSignal<GcTreePoint | undefined, GcTreePoint | undefined>({
    source: () => this.points.value().find(this.isIt) ?? this.opened(),
    computation: (now, before) =>
      this.hasPhoto() && before?.value && this.isIt(before.value) ? before.value : now,
  });
  protected readonly isBare = computed(() => sameId(this.point()?.tree_in, 2));
  protected readonly at = computed(() => pointOf(this.point()));
  protected readonly walker = this.followed.at;
  protected readonly rows = computed((): LabelRow[] => {
    const point = this.point();
    if (!point) return [];
    return [
      ['Road Name', point.rd_nm],
      ['Status', point.tree_tx, isSet(point.tree_in) ? WITH_TREE : WITHOUT_TREE],
      ['Added On', point.i_ts_grid],
      ...(point.u_ts_grid ? [['Updated On', point.u_ts_grid] as const] : []),
      ['Position', this.at() && `${point.lat}, ${point.lng}`],
    ];
  });

  protected readonly photos = new Photos({ limit: 1 });
  protected readonly hasPhoto = computed(() => this.photos.all().length > 0);
  /** Whether the photo field is open. */
  protected readonly adds = linkedSignal<boolean, boolean>({
    source: this.hasPhoto,
    computation: (hasPhoto, before) => hasPhoto || !!before?.value,
  });
  private readonly here = new FormLocation(() => (this.isBare() ? 'following' : undefined));
  private readonly tree: SharedRecord<GcTreePoint> = {
    seenVersion: this.point,
    read: (reader) => reader.row(POINTS, this.isIt, { post: this.opened()?.road }),
    values: ({ tree_in, img_url_tx }) => ({ tree_in, photos: img_url_tx }),
    valueGroups: [['tree_in', 'photos']],
    describe: () => 'A colleague has planted a tree here. Your photo and place would replace theirs.',
  };
  protected readonly draftForm = new DraftForm(
    // Drafts from before the tree was planted aren't restored.
    () => `${this.isBare() ? '' : 'done '}plant at ${this.point()?.cvrge_id}`,
    { photos: this.photos, here: this.here },
    { whose: () => this.opened()?.road?.svm_id, shared: () => this.tree },
  );

  protected load() {
    const post = this.opened()?.road;
    return post && this.api.load(this.points, POINTS, { post, quiet: true });
  }

  protected async submit() {
    const photos = await this.photos.readyToSend();
    if (!photos) return this.here.stay();
    if (!photos.length) return this.messages.toast('Please add a photo first', 4000);
    const at = await this.here.required('Please check your location');
    if (!at) return;
    const [{ url }] = photos;
    const saved = await this.records.change({
      sender: this.draftForm,
      record: this.tree,
      newValues: { tree_in: 1, photos: url },
      action: { header: 'Save it anyway?', confirmLabel: 'Save mine' },
      request: ({ cvrge_id }) => [
        'rivo/greenCoverage/trees/update',
        { cvrge_id, imge_url_tx: url, lat: at.lat, lng: at.lng },
      ],
      done: 'Tree updated successfully',
      failed: 'Error updating tree',
      failedWithoutReason: 'Failed to update tree',
      ms: 4000,
    });
    if (saved) await this.screens.navigateBack('/green-coverage/add');
  }
}
