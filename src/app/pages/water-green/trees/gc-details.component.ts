import { Component, computed, inject, linkedSignal } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import checkmarkCircle from '@icons/checkmark-circle.svg';
import closeCircle from '@icons/close-circle.svg';
import { Api } from '@app/providers/api-service/api';
import { Records } from '@app/providers/records/records';
import { SharedRecord } from '@app/providers/records/shared-record';
import { Messages } from '@app/providers/messages';
import { isFlagSet, sameId } from '@app/providers/compare';
import { DraftForm } from '@app/providers/forms/draft-form';
import { Loadable } from '@app/providers/loadable';
import { LocationFetchService } from '@app/providers/position/location-fetch.service';
import { pointOf } from '@app/providers/position/point';
import { Screens, openedRecord } from '@app/providers/screens/screens';
import { FormLocation } from '@app/providers/position/form-location';
import { PhotoFieldComponent } from '@app/town/photos/photo-field.component';
import { Photos } from '@app/town/photos/photos';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { GcTreePoint } from './trees.records';

addIcons({ checkmarkCircle, closeCircle });

const POINTS_ROUTE = 'rivo/greenCoverage/trees/list';
const TREE_ICON = { name: 'checkmark-circle', color: 'success' };
const NO_TREE_ICON = { name: 'close-circle', color: 'danger' };

/** A point along a road. If it has no tree yet, the user can add one. */
@Component({
  selector: 'app-gc-details',
  imports: [UI_COMPONENTS, PhotoFieldComponent],
  template: `
    <app-page heading="Tree Details" back="/green-coverage/add" [draftForm]="draftForm" (entered)="load()">
      @if (point(); as point) {
        @if (hasNoTree()) {
          <ion-button
            class="app-next"
            expand="block"
            [fill]="showsPhotoField() ? 'outline' : 'solid'"
            [attr.aria-expanded]="showsPhotoField()"
            (click)="showsPhotoField.set(!showsPhotoField())"
            >Add Plant</ion-button
          >
          @if (showsPhotoField()) {
            <h2 class="app-heading">Plant Photo</h2>
            <app-photo-field [photos]="photos" [buttonTexts]="{ take: 'Tap to Add Photo', change: '' }" />
            @if (hasPhoto()) {
              <ion-button class="app-next" expand="block" (click)="submit()">Submit Update</ion-button>
            }
          }
        }
        <div class="map">
          <app-area-map [maxZoom]="20" [subject]="point.cvrge_id" [walker]="userLocation()" [zoom]="20">
            @if (mapPoint(); as treePoint) {
              <app-pin
                picture="assets/img/tree.png"
                [point]="treePoint"
                [size]="30"
                [text]="(point.rd_nm ?? '–') + '\\nTree Status: ' + (point.tree_tx ?? '')"
              />
              @if (userLocation(); as walker) {
                <app-line [points]="[walker, treePoint]" />
                <app-pin text="Your current location" [point]="walker" [size]="30" />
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
  private readonly locationTracker = inject(LocationFetchService);
  private readonly messages = inject(Messages);
  private readonly records = inject(Records);
  private readonly screens = inject(Screens);

  private readonly openedPoint = openedRecord<'/green-coverage/details'>();
  private readonly points = new Loadable<GcTreePoint[]>([]);
  private readonly isOpenedPoint = ({ cvrge_id }: GcTreePoint) =>
    sameId(cvrge_id, this.openedPoint()?.cvrge_id);
  /** A reload must not hide the field that contains the new photo. */
  protected readonly point = linkedSignal<GcTreePoint | undefined, GcTreePoint | undefined>({
    source: () => this.points.value().find(this.isOpenedPoint) ?? this.openedPoint(),
    computation: (latest, before) =>
      this.hasPhoto() && before?.value && this.isOpenedPoint(before.value) ? before.value : latest,
  });
  protected readonly hasNoTree = computed(() => sameId(this.point()?.tree_in, 2));
  protected readonly mapPoint = computed(() => pointOf(this.point()));
  protected readonly userLocation = this.locationTracker.latestLocation;
  protected readonly rows = computed((): LabelRow[] => {
    const point = this.point();
    if (!point) return [];
    return [
      ['Road Name', point.rd_nm],
      ['Status', point.tree_tx, isFlagSet(point.tree_in) ? TREE_ICON : NO_TREE_ICON],
      ['Added On', point.i_ts_grid],
      ...(point.u_ts_grid ? [['Updated On', point.u_ts_grid] as const] : []),
      ['Position', this.mapPoint() && `${point.lat}, ${point.lng}`],
    ];
  });

  protected readonly photos = new Photos({ limit: 1 });
  protected readonly hasPhoto = computed(() => this.photos.all().length > 0);
  /** Whether the photo field is open. */
  protected readonly showsPhotoField = linkedSignal<boolean, boolean>({
    source: this.hasPhoto,
    computation: (hasPhoto, before) => hasPhoto || !!before?.value,
  });
  private readonly formLocation = new FormLocation(() => (this.hasNoTree() ? 'following' : undefined));
  private readonly sharedPoint: SharedRecord<GcTreePoint> = {
    seenVersion: this.point,
    reread: (reader) => reader.row(POINTS_ROUTE, this.isOpenedPoint, { post: this.openedPoint()?.road }),
    values: ({ tree_in, img_url_tx }) => ({ tree_in, photos: img_url_tx }),
    valueGroups: [['tree_in', 'photos']],
    describe: () => 'A colleague has planted a tree here. Your photo and place would replace theirs.',
  };
  protected readonly draftForm = new DraftForm(
    // Drafts from before the tree was planted aren't restored.
    () => `${this.hasNoTree() ? '' : 'done '}plant at ${this.point()?.cvrge_id}`,
    { photos: this.photos, here: this.formLocation },
    { draftOwner: () => this.openedPoint()?.road?.svm_id, sharedRecord: () => this.sharedPoint },
  );

  protected load() {
    const post = this.openedPoint()?.road;
    return post && this.api.load(this.points, POINTS_ROUTE, { post, quiet: true });
  }

  protected async submit() {
    const photos = await this.photos.prepareToSend();
    if (!photos) return this.formLocation.keepLocation();
    if (!photos.length) return this.messages.toast('Please add a photo first', 4000);
    const location = await this.formLocation.getRequired('Please check your location');
    if (!location) return;
    const [{ url }] = photos;
    const saved = await this.records.change({
      sender: this.draftForm,
      record: this.sharedPoint,
      newValues: { tree_in: 1, photos: url },
      action: { heading: 'Save it anyway?', confirmLabel: 'Save mine' },
      request: ({ cvrge_id }) => [
        'rivo/greenCoverage/trees/update',
        { cvrge_id, imge_url_tx: url, lat: location.lat, lng: location.lng },
      ],
      done: 'Tree updated successfully',
      failed: 'Error updating tree',
      failedWithoutReason: 'Failed to update tree',
      messageMs: 4000,
    });
    if (saved) await this.screens.navigateBack('/green-coverage/add');
  }
}
