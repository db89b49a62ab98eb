import { Component, computed, effect, inject, signal, untracked, viewChild } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import refresh from '@icons/refresh.svg';
import { Api } from '@app/providers/api-service/api';
import { Records } from '@app/providers/records/records';
import { Messages } from '@app/providers/messages';
import { route } from '@app/providers/api-service/route';
import { LoadingOverlay } from '@app/providers/loading-overlay';
import { isFlagSet, sameId } from '@app/providers/compare';
import { DraftForm } from '@app/providers/forms/draft-form';
import { SharedRecord } from '@app/providers/records/shared-record';
import { Loadable } from '@app/providers/loadable';
import { LocationFetchService } from '@app/providers/position/location-fetch.service';
import { Point, pointOf } from '@app/providers/position/point';
import { Screens, openedRecord } from '@app/providers/screens/screens';
import { FormLocation } from '@app/providers/position/form-location';
import { PhotoFieldComponent } from '@app/town/photos/photo-field.component';
import { Photos } from '@app/town/photos/photos';
import { describeValues } from '@app/town/record-form/shared-form';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Values, withCurrentOptions } from '@app/ui/fields/fields';
import { ownerSelection } from '@app/town/svm-choice/owner-selection';
import { SvmChoiceComponent } from '@app/town/svm-choice/svm-choice.component';
import { FieldsComponent } from '@app/ui/fields/fields.component';
import {
  BlackSpotDetail,
  SpotCategory,
  SpotClassification,
  SpotRoad,
  SpotToEdit,
  WardOutline,
} from './black-spots.records';
import {
  FORM_LABELS,
  SPOT_FIELDS,
  LOCATION_KEYS,
  PHOTO_SIDES,
  photosBySide,
  formValuesOf,
  removedPhotosOf,
  createRequestBody,
  storedPhotosOf,
} from './spot-form';
import { parseWardOutline } from './spots';
import { StoredSpots, detailsRoute } from './stored-spots';

addIcons({ refresh });

const NO_LOCATION_MESSAGE = 'Please Turn on GPS to fetch location';

/** The form to add or correct a black spot. */
@Component({
  selector: 'app-add-blackspot',
  imports: [UI_COMPONENTS, PhotoFieldComponent, SvmChoiceComponent],
  templateUrl: './add-blackspot.component.html',
  styles: `
    app-fields {
      padding: 16px 16px 0;
    }
    app-area-map {
      height: min(300px, 38vh);
    }
    p {
      margin: 8px 16px;
    }
    .app-heading:not(.required) {
      display: flex;
      align-items: center;
      justify-content: space-between;
    }
  `,
})
export default class AddBlackspotComponent {
  private readonly api = inject(Api);
  private readonly overlay = inject(LoadingOverlay);
  private readonly locationTracker = inject(LocationFetchService);
  private readonly messages = inject(Messages);
  private readonly records = inject(Records);
  private readonly screens = inject(Screens);
  private readonly storedSpots = inject(StoredSpots);
  private readonly openedSpot = openedRecord<'/BlackSpotMonitoring/add'>();

  protected readonly ownerSelection = ownerSelection();
  protected readonly id = computed(() => this.openedSpot()?.blck_spt_id);
  private readonly svm_id = computed(() => this.openedSpot()?.svm_id ?? this.ownerSelection.owner().svm_id);

  protected readonly details = new Loadable<BlackSpotDetail[]>([]);
  protected readonly showsForm = computed(() =>
    this.id() ? this.details.value().length > 0 : !!this.svm_id(),
  );
  private readonly roads = new Loadable<SpotRoad[]>([]);
  private readonly categories = new Loadable<SpotCategory[]>([]);
  private readonly classifications = new Loadable<SpotClassification[]>([]);
  private readonly outline = new Loadable<WardOutline[]>([]);

  protected readonly fields = SPOT_FIELDS;
  private readonly loadablesByField: Readonly<Record<string, Loadable<unknown>>> = {
    rd_id: this.roads,
    blck_spt_ctgry_id: this.categories,
    blck_spt_clsfctn_id: this.classifications,
  };
  protected readonly loadableOf = (field: string) => this.loadablesByField[field];
  protected readonly optionsByKey = computed(() => {
    const loadedOptions = {
      rd_id: this.roads.value().map(({ rd_id: id, rd_nm: name }) => ({ id, name })),
      blck_spt_ctgry_id: this.categories
        .value()
        .map(({ blck_spt_ctgry_id: id, blck_spt_ctgry_nm: name }) => ({ id, name })),
      blck_spt_clsfctn_id: this.classifications
        .value()
        .map(({ clsfctn_id: id, clsfctn_nm: name }) => ({ id, name })),
    };
    const [spot] = this.details.value();
    if (!spot) return loadedOptions;
    return withCurrentOptions(loadedOptions, {
      rd_id: { id: spot.rd_id, name: spot.rd_nm },
      blck_spt_ctgry_id: { id: spot.blck_spt_ctgry_id, name: spot.blck_spt_ctgry_nm },
    });
  });

  protected readonly formValues = signal<Values>({});
  /** The stored values of the spot to correct. Empty for a new spot. */
  protected readonly storedValues = computed((): Values => {
    const [spot] = this.details.value();
    return spot ? formValuesOf(spot) : {};
  });
  protected readonly photoSides = PHOTO_SIDES;
  /** Addresses of the stored photos that the user has removed. */
  private readonly removedPhotoUrls = signal<readonly string[]>([]);
  /** Whether the user has moved a stored spot to their own location. */
  private readonly isMovedToUser = signal(false);
  private readonly usesUserLocation = computed(() => !this.id() || this.isMovedToUser());
  protected readonly photos = new Photos({
    savesLocation: this.usesUserLocation,
    deleteStoredPhoto: (url) => this.removeStoredPhoto(url),
  });
  private readonly formLocation = new FormLocation(() => (this.usesUserLocation() ? 'following' : undefined));
  private readonly sharedSpot: SharedRecord<BlackSpotDetail> = {
    seenVersion: () => this.details.value().at(0),
    reread: (reader) =>
      this.storedSpots.rereadDetails(
        reader,
        { ...this.openedSpot()!, svm_id: this.svm_id() },
        this.details.value().at(0),
      ),
    whyReadOnly: ({ blck_spt_edt_in }) =>
      isFlagSet(blck_spt_edt_in) ? undefined : "This black spot can't be changed any more.",
    values: formValuesOf,
    valueGroups: [LOCATION_KEYS],
    numericKeys: () => ['lat', 'lng'],
    describe: (keys, values) => describeValues(FORM_LABELS, this.optionsByKey(), keys, values),
  };
  protected readonly draftForm = new DraftForm(
    () => `black spot ${this.id() ?? `of ${this.svm_id()}`}`,
    {
      typed: this.formValues,
      removed: this.removedPhotoUrls,
      photos: this.photos,
      here: this.formLocation,
      moved: this.isMovedToUser,
    },
    {
      draftOwner: this.svm_id,
      arrivalCheck: () => this.storedSpots.arrivalCheckForNewSpot(this.svm_id()),
      sharedRecord: () => (this.id() ? this.sharedSpot : undefined),
      additionalChangedKeys: () => [
        ...this.photos.newPhotos().map((photo) => photo.data().slot!),
        ...(this.isMovedToUser() ? ['lat', 'lng'] : []),
      ],
      // Describes this form in the list of unsent forms.
      describe: (touched) =>
        this.sharedSpot.describe(this.id() ? ['rd_id', 'lnd_mrk', ...touched] : touched, {
          ...this.storedValues(),
          ...this.formValues(),
        }),
    },
  );

  protected readonly spotPoint = computed((): Point | undefined =>
    this.usesUserLocation() ? this.formLocation.location() : pointOf(this.details.value().at(0)),
  );
  /** The town and the secretariat at the user's location, once known. */
  protected readonly userArea = computed(() => {
    const sample = this.locationTracker.recentNamedLocation();
    return sample?.svm_nm ? sample : undefined;
  });
  protected readonly wardOutline = computed(() => parseWardOutline(this.outline.value().at(0)?.poly_fnce_tx));
  protected readonly mapContents = computed(() => [this.spotPoint(), this.wardOutline()]);
  private readonly form = viewChild(FieldsComponent);

  constructor() {
    effect(() => {
      const id = this.id();
      const svm_id = this.svm_id();
      if (id || svm_id) untracked(() => this.load(id, svm_id));
    });
    effect(() => {
      const remainingPhotos = storedPhotosOf(this.details.value().at(0)).filter(
        ({ url }) => !this.removedPhotoUrls().includes(url),
      );
      untracked(() => this.photos.setStoredPhotos(remainingPhotos));
    });
  }

  private async load(id: SpotToEdit['blck_spt_id'], svm_id: SpotToEdit['svm_id']) {
    const failed = 'Error fetching black spot details';
    const detailsLoaded = id && this.api.load(this.details, detailsRoute(id), { failed, messageMs: 4000 });
    const quiet = true;
    this.api.load(this.roads, route`blckspt/blackspot/roads/list/${svm_id}`, { quiet });
    this.api.load(this.categories, 'blckspt/blackspot/category/list', { quiet });
    this.api.load(this.classifications, 'blckspt/blackspot/classification/list', { quiet });
    this.api.load(this.outline, route`blckspt/blackspot/wrdbndry/list/${svm_id}`, { quiet });
    if (!id) return this.details.clear();
    await detailsLoaded;
    if (this.details.value().length && id === this.id()) this.draftForm.fill({ typed: this.storedValues() });
  }

  private async removeStoredPhoto(url: string) {
    const question = 'Are you sure you want to remove the image?';
    const isConfirmed = await this.messages.confirm('Alert', question, 'OK', 'Cancel', true);
    if (isConfirmed) this.removedPhotoUrls.update((urls) => [...urls, url]);
    return !!isConfirmed;
  }

  protected async useCurrentLocation() {
    const question = 'Are you sure you want to update the Blackspot location to the current location?';
    if (this.id() && !(await this.messages.confirm('Alert', question, 'OK'))) return;
    if ((await this.formLocation.setToUserLocation()) && this.id()) this.isMovedToUser.set(true);
  }

  protected async save() {
    const completeValues = this.form()?.complete();
    const photos = await this.photos.prepareToSend();
    if (!photos) return this.formLocation.keepLocation();
    if (!completeValues) return;
    if (photos.length < PHOTO_SIDES.length)
      return this.messages.toast('Please upload all Master Images', 4000);
    if (!this.spotPoint() && !this.usesUserLocation()) return this.messages.toast(NO_LOCATION_MESSAGE, 4000);
    if (!this.spotPoint() && !(await this.formLocation.getRequired(NO_LOCATION_MESSAGE))) return;
    const findCategory = () =>
      this.optionsByKey()['blck_spt_ctgry_id'].find(({ id }) =>
        sameId(id, completeValues['blck_spt_ctgry_id']),
      );
    const categoryList = {
      name: 'The category',
      list: this.categories,
      findValue: findCategory,
      mustBeFound: true,
    };
    if (!(await this.overlay.ensureLoaded(this.draftForm, categoryList))) return;
    const question = 'Confirm the location and Photos submitted are Accurate?';
    if (!(await this.messages.confirm('Alert', question, 'OK'))) return;
    const point = this.usesUserLocation()
      ? await this.formLocation.getRequired(NO_LOCATION_MESSAGE)
      : this.spotPoint();
    if (!point) return;
    const { lat, lng } = point;
    const newValues: Values = { ...completeValues, lat, lng, ...photosBySide(photos) };
    const createBody = (record: Values, latestSpot?: BlackSpotDetail) => {
      const hasSelectedCategory = (it?: SpotCategory | BlackSpotDetail) =>
        sameId(it?.blck_spt_ctgry_id, record['blck_spt_ctgry_id']);
      const { blck_spt_rng: radius } =
        this.categories.value().find(hasSelectedCategory) ??
        (hasSelectedCategory(latestSpot) ? latestSpot! : {});
      return {
        slct_svm_id: this.svm_id(),
        ...createRequestBody(record, { photos, storedSpot: latestSpot, radius }),
        pstn_id: this.ownerSelection.owner().pstn_id,
      };
    };
    const texts = { sender: this.draftForm, showsServerMessage: true, messageMs: 4000 };
    const blck_spt_id = this.id();
    const isSaved = blck_spt_id
      ? await this.records.change({
          ...texts,
          record: this.sharedSpot,
          newValues,
          request: (latestSpot, agreed) => {
            const body = createBody(agreed, latestSpot);
            const isMoved = this.isMovedToUser() && agreed['lat'] === lat && agreed['lng'] === lng;
            const rmvdatchmnts = removedPhotosOf(blck_spt_id, latestSpot, body);
            const change = { ...body, blck_spt_id, rmvdatchmnts, lctn_updt_in: isMoved ? 1 : 0 };
            return ['blckspt/update/blackspot', change];
          },
          onKeepTheirs: () => this.screens.navigateBack('/BlackSpotMonitoring'),
          failed: 'Error updating black spot',
          done: 'Black Spot Updated Successfully.',
        })
      : await this.records.add({
          ...texts,
          parent: 'none',
          request: () => ['blckspt/add/blackspot', createBody(newValues)],
          failed: 'This could not be saved.',
          done: 'Black Spot Added Successfully.',
        });
    if (isSaved) await this.screens.navigateBack('/BlackSpotMonitoring');
  }
}
