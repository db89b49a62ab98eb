import { Component, computed, effect, inject, signal, untracked, viewChild } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import refresh from '@icons/refresh.svg';
import { Api } from '@app/providers/api-service/api';
import { Records } from '@app/providers/records/records';
import { Messages } from '@app/providers/messages';
import { route } from '@app/providers/api-service/route';
import { LoadingOverlay } from '@app/providers/loading-overlay';
import { isSet, sameId } from '@app/providers/same';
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
import { BLOCKS } from '@app/ui/blocks';
import { Values, withCurrentOptions } from '@app/ui/fields/fields';
import { ownerHere } from '@app/town/svm-choice/owner-here';
import { SvmChoiceComponent } from '@app/town/svm-choice/svm-choice.component';
import { FieldsComponent } from '@app/ui/fields/fields.component';
import {
  BlackSpotDetail,
  SpotCategory,
  SpotClass,
  SpotRoad,
  SpotToEdit,
  WardOutline,
} from './black-spots.records';
import {
  ASKED,
  FIELDS,
  PLACED,
  SIDES,
  photosBySide,
  recordOf,
  removedOf,
  requestOf,
  storedPhotosOf,
} from './registration';
import { parseWardOutline } from './spots';
import { StoredSpots, detailsOf } from './stored-spots';

addIcons({ refresh });

const NO_LOCATION = 'Please Turn on GPS to fetch location';

/** The form to add or correct a black spot. */
@Component({
  selector: 'app-add-blackspot',
  imports: [BLOCKS, PhotoFieldComponent, SvmChoiceComponent],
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
  private readonly followed = inject(LocationFetchService);
  private readonly messages = inject(Messages);
  private readonly records = inject(Records);
  private readonly screens = inject(Screens);
  private readonly spots = inject(StoredSpots);
  private readonly openedWith = openedRecord<'/BlackSpotMonitoring/add'>();

  protected readonly whose = ownerHere();
  protected readonly id = computed(() => this.openedWith()?.blck_spt_id);
  private readonly svm_id = computed(() => this.openedWith()?.svm_id ?? this.whose.owner().svm_id);

  protected readonly stored = new Loadable<BlackSpotDetail[]>([]);
  protected readonly isOpen = computed(() => (this.id() ? this.stored.value().length > 0 : !!this.svm_id()));
  private readonly roads = new Loadable<SpotRoad[]>([]);
  private readonly categories = new Loadable<SpotCategory[]>([]);
  private readonly classes = new Loadable<SpotClass[]>([]);
  private readonly outline = new Loadable<WardOutline[]>([]);

  protected readonly fields = FIELDS;
  private readonly lists: Readonly<Record<string, Loadable<unknown>>> = {
    rd_id: this.roads,
    blck_spt_ctgry_id: this.categories,
    blck_spt_clsfctn_id: this.classes,
  };
  protected readonly listOf = (field: string) => this.lists[field];
  protected readonly choices = computed(() => {
    const listed = {
      rd_id: this.roads.value().map(({ rd_id: id, rd_nm: name }) => ({ id, name })),
      blck_spt_ctgry_id: this.categories
        .value()
        .map(({ blck_spt_ctgry_id: id, blck_spt_ctgry_nm: name }) => ({ id, name })),
      blck_spt_clsfctn_id: this.classes.value().map(({ clsfctn_id: id, clsfctn_nm: name }) => ({ id, name })),
    };
    const [spot] = this.stored.value();
    if (!spot) return listed;
    return withCurrentOptions(listed, {
      rd_id: { id: spot.rd_id, name: spot.rd_nm },
      blck_spt_ctgry_id: { id: spot.blck_spt_ctgry_id, name: spot.blck_spt_ctgry_nm },
    });
  });

  protected readonly typed = signal<Values>({});
  /** The stored values of the spot to correct. Empty for a new spot. */
  protected readonly before = computed((): Values => {
    const [spot] = this.stored.value();
    return spot ? recordOf(spot) : {};
  });
  protected readonly sides = SIDES;
  /** Addresses of the stored photos that the user has removed. */
  private readonly removed = signal<readonly string[]>([]);
  /** Whether the user has moved a stored spot to their own location. */
  private readonly moved = signal(false);
  private readonly isAtUser = computed(() => !this.id() || this.moved());
  protected readonly photos = new Photos({ located: this.isAtUser, drop: (url) => this.drop(url) });
  private readonly here = new FormLocation(() => (this.isAtUser() ? 'following' : undefined));
  private readonly spot: SharedRecord<BlackSpotDetail> = {
    seenVersion: () => this.stored.value().at(0),
    read: (reader) =>
      this.spots.corrected(
        reader,
        { ...this.openedWith()!, svm_id: this.svm_id() },
        this.stored.value().at(0),
      ),
    whyReadOnly: ({ blck_spt_edt_in }) =>
      isSet(blck_spt_edt_in) ? undefined : "This black spot can't be changed any more.",
    values: recordOf,
    valueGroups: [PLACED],
    numericKeys: () => ['lat', 'lng'],
    describe: (keys, values) => describeValues(ASKED, this.choices(), keys, values),
  };
  protected readonly draftForm = new DraftForm(
    () => `black spot ${this.id() ?? `of ${this.svm_id()}`}`,
    { typed: this.typed, removed: this.removed, photos: this.photos, here: this.here, moved: this.moved },
    {
      whose: this.svm_id,
      arrivalCheck: () => this.spots.arrivalCheckForNew(this.svm_id()),
      shared: () => (this.id() ? this.spot : undefined),
      replaced: () => [
        ...this.photos.added().map((photo) => photo.data().slot!),
        ...(this.moved() ? ['lat', 'lng'] : []),
      ],
      // Describes this form in the list of unsent forms.
      describe: (touched) =>
        this.spot.describe(this.id() ? ['rd_id', 'lnd_mrk', ...touched] : touched, {
          ...this.before(),
          ...this.typed(),
        }),
    },
  );

  protected readonly place = computed((): Point | undefined =>
    this.isAtUser() ? this.here.at() : pointOf(this.stored.value().at(0)),
  );
  /** The town and the secretariat at the user's location, once known. */
  protected readonly around = computed(() => {
    const here = this.followed.here();
    return here?.svm_nm ? here : undefined;
  });
  protected readonly ward = computed(() => parseWardOutline(this.outline.value().at(0)?.poly_fnce_tx));
  protected readonly drawn = computed(() => [this.place(), this.ward()]);
  private readonly form = viewChild(FieldsComponent);

  constructor() {
    effect(() => {
      const id = this.id();
      const svm_id = this.svm_id();
      if (id || svm_id) untracked(() => this.load(id, svm_id));
    });
    effect(() => {
      const stored = storedPhotosOf(this.stored.value().at(0)).filter(
        ({ url }) => !this.removed().includes(url),
      );
      untracked(() => this.photos.start(stored));
    });
  }

  private async load(id: SpotToEdit['blck_spt_id'], svm_id: SpotToEdit['svm_id']) {
    const failed = 'Error fetching black spot details';
    const stored = id && this.api.load(this.stored, detailsOf(id), { failed, ms: 4000 });
    const quiet = true;
    this.api.load(this.roads, route`blckspt/blackspot/roads/list/${svm_id}`, { quiet });
    this.api.load(this.categories, 'blckspt/blackspot/category/list', { quiet });
    this.api.load(this.classes, 'blckspt/blackspot/classification/list', { quiet });
    this.api.load(this.outline, route`blckspt/blackspot/wrdbndry/list/${svm_id}`, { quiet });
    if (!id) return this.stored.clear();
    await stored;
    if (this.stored.value().length && id === this.id()) this.draftForm.fill({ typed: this.before() });
  }

  private async drop(url: string) {
    const question = 'Are you sure you want to remove the image?';
    const sure = await this.messages.confirm('Alert', question, 'OK', 'Cancel', true);
    if (sure) this.removed.update((urls) => [...urls, url]);
    return !!sure;
  }

  protected async locate() {
    const question = 'Are you sure you want to update the Blackspot location to the current location?';
    if (this.id() && !(await this.messages.confirm('Alert', question, 'OK'))) return;
    if ((await this.here.takeAnew()) && this.id()) this.moved.set(true);
  }

  protected async save() {
    const typed = this.form()?.complete();
    const photos = await this.photos.readyToSend();
    if (!photos) return this.here.stay();
    if (!typed) return;
    if (photos.length < SIDES.length) return this.messages.toast('Please upload all Master Images', 4000);
    if (!this.place() && !this.isAtUser()) return this.messages.toast(NO_LOCATION, 4000);
    if (!this.place() && !(await this.here.required(NO_LOCATION))) return;
    const category = () =>
      this.choices()['blck_spt_ctgry_id'].find(({ id }) => sameId(id, typed['blck_spt_ctgry_id']));
    const needed = { name: 'The category', list: this.categories, its: category, isChosen: true };
    if (!(await this.overlay.ensureLoaded(this.draftForm, needed))) return;
    const question = 'Confirm the location and Photos submitted are Accurate?';
    if (!(await this.messages.confirm('Alert', question, 'OK'))) return;
    const place = this.isAtUser() ? await this.here.required(NO_LOCATION) : this.place();
    if (!place) return;
    const { lat, lng } = place;
    const entered: Values = { ...typed, lat, lng, ...photosBySide(photos) };
    const bodyOf = (record: Values, stored?: BlackSpotDetail) => {
      const isChosen = (it?: SpotCategory | BlackSpotDetail) =>
        sameId(it?.blck_spt_ctgry_id, record['blck_spt_ctgry_id']);
      const { blck_spt_rng: range } =
        this.categories.value().find(isChosen) ?? (isChosen(stored) ? stored! : {});
      return {
        slct_svm_id: this.svm_id(),
        ...requestOf(record, { photos, its: stored, range }),
        pstn_id: this.whose.owner().pstn_id,
      };
    };
    const texts = { sender: this.draftForm, showsServerMessage: true, ms: 4000 };
    const blck_spt_id = this.id();
    const sent = blck_spt_id
      ? await this.records.change({
          ...texts,
          record: this.spot,
          newValues: entered,
          request: (now, agreed) => {
            const body = bodyOf(agreed, now);
            const isMoved = this.moved() && agreed['lat'] === lat && agreed['lng'] === lng;
            const rmvdatchmnts = removedOf(blck_spt_id, now, body);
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
          request: () => ['blckspt/add/blackspot', bodyOf(entered)],
          failed: 'This could not be saved.',
          done: 'Black Spot Added Successfully.',
        });
    if (sent) await this.screens.navigateBack('/BlackSpotMonitoring');
  }
}
