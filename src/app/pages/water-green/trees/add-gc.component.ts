import { Component, computed, inject, linkedSignal, signal, viewChild } from '@angular/core';
import { IonToggle } from '@ionic/angular/ion-toggle';
import { addIcons } from '@app/providers/icons';
import alertCircle from '@icons/alert-circle.svg';
import cameraOutline from '@icons/camera-outline.svg';
import checkmarkCircle from '@icons/checkmark-circle.svg';
import closeCircle from '@icons/close-circle.svg';
import { Api } from '@app/providers/api-service/api';
import { ArrivalChecks } from '@app/providers/records/arrival-checks';
import { Records } from '@app/providers/records/records';
import { SharedRecord } from '@app/providers/records/shared-record';
import { Messages } from '@app/providers/messages';
import { isSet, sameId } from '@app/providers/same';
import { LoadingOverlay } from '@app/providers/loading-overlay';
import { DraftForm } from '@app/providers/forms/draft-form';
import { Loadable } from '@app/providers/loadable';
import { LocationFetchService } from '@app/providers/position/location-fetch.service';
import { Point, distance, pointOf } from '@app/providers/position/point';
import { Screens, rememberedChoice, openedRecord } from '@app/providers/screens/screens';
import { ArrivalCheck } from '@app/providers/records/sent-request';
import { FormLocation } from '@app/providers/position/form-location';
import { PhotoFieldComponent } from '@app/town/photos/photo-field.component';
import { Photos } from '@app/town/photos/photos';
import { ownerHere } from '@app/town/svm-choice/owner-here';
import { BLOCKS } from '@app/ui/blocks';
import { Figure } from '@app/ui/figure-cards/figure-cards.component';
import { listedRow } from '@app/ui/listed-row';
import { PageComponent } from '@app/ui/page/page.component';
import { RoadCommentsComponent } from './road-comments.component';
import { GcRoad, GcTreePoint, RoadKey, SideEntry, TreePointPost } from './trees.records';
import { ADVICE, NOTHING, adviceAt, colourAt, errorOf, isAt, roadsOf, sidesOf, targetOf } from './walk';

addIcons({ alertCircle, cameraOutline, checkmarkCircle, closeCircle });

const POINTS = 'rivo/greenCoverage/trees/list';
const GPS = 'Please Turn on GPS to fetch location';
const NOT_LOADED = 'Failed to get green coverage data';
const SAVED = 'Green coverage data added successfully';
/** Milliseconds that messages about saving stay visible. */
const SAVED_MS = 3000;
const END = 2;

/**
 * The walk along a road: every few metres, the user records what is on each side.
 * docs/sending.md explains how a point is saved.
 */
@Component({
  selector: 'app-add-gc',
  imports: [BLOCKS, PhotoFieldComponent, RoadCommentsComponent],
  templateUrl: './add-gc.component.html',
  styleUrl: './add-gc.component.css',
})
export default class AddGcComponent {
  private readonly api = inject(Api);
  private readonly overlay = inject(LoadingOverlay);
  private readonly followed = inject(LocationFetchService);
  private readonly arrivalChecks = inject(ArrivalChecks);
  private readonly messages = inject(Messages);
  private readonly records = inject(Records);
  private readonly screens = inject(Screens);

  private readonly opened = openedRecord<'/green-coverage/add'>();
  private readonly owner = ownerHere().owner;
  private readonly roads = new Loadable<GcRoad[]>([]);
  protected readonly road = listedRow<GcRoad | undefined>(
    () => this.roads,
    ({ rd_id }) => sameId(rd_id, this.opened()?.rd_id),
    this.opened,
  );
  private readonly sharedRoad: SharedRecord<GcRoad> = {
    seenVersion: this.road,
    read: (reader) =>
      reader.row<GcRoad>(roadsOf(this.key().svm_id), ({ rd_id }) => sameId(rd_id, this.key().rd_id)),
    values: ({ mdn_in }) => ({ median: isSet(mdn_in) ? 1 : 0 }),
    describe: (_, { median }) => (median ? 'a median' : 'no median'),
  };
  protected readonly key = computed((): RoadKey => ({
    rd_id: this.road()!.rd_id,
    svm_id: this.owner().svm_id,
  }));
  protected readonly points = new Loadable<GcTreePoint[]>([]);
  /** Points saved since `points` was loaded. */
  private readonly savedPoints = rememberedChoice<readonly GcTreePoint[]>(() => []);
  private readonly allPoints = computed(() => [...this.savedPoints(), ...this.points.value()]);
  protected readonly isKnown = computed(() => this.points.isKnown() || this.savedPoints().length > 0);
  /** All points with a location, newest first. */
  protected readonly places = computed(() =>
    this.allPoints().flatMap((point) => {
      const at = pointOf(point);
      return at ? [{ at, point }] : [];
    }),
  );
  protected readonly way = computed(() => this.places().map(({ at }) => at));
  protected readonly gaps = computed(() =>
    this.places()
      .slice(1)
      .map(({ at, point }, i) => {
        const next = this.way()[i];
        return { point, ends: [at, next] as const, text: `${distance(at, next).toFixed(2)} m` };
      }),
  );

  protected readonly here = this.followed.at;
  protected readonly follows = signal(true);
  protected readonly away = computed(() => {
    const [last] = this.way();
    const here = this.here();
    return last && here && distance(last, here);
  });
  protected readonly advice = computed(() =>
    this.isKnown() ? adviceAt(this.away(), this.here()?.accuracy) : 'unknown',
  );
  protected readonly says = computed(() =>
    this.followed.refusal() ? 'Allow the location or switch it on' : ADVICE[this.advice()],
  );
  /** The line from the user to the last point. */
  protected readonly back = computed(() => {
    const [last] = this.way();
    const here = this.here();
    const away = this.away();
    if (!here || away === undefined) return undefined;
    const ends: [Point, Point] = [here, last];
    return { ends, colour: colourAt(away), text: `${away.toFixed(2)} m` };
  });

  /** The user's latest choice for "The road has a median". */
  private readonly medianSwitch = linkedSignal<unknown, boolean | undefined>({
    source: computed(() => this.opened()?.rd_id),
    computation: () => undefined,
  });
  protected readonly hasMedian = computed(() => this.medianSwitch() ?? isSet(this.road()?.mdn_in));
  private readonly hasMedianTarget = linkedSignal(() => this.hasMedian());
  protected readonly sides = computed(() => sidesOf(this.hasMedian()));
  protected readonly slots = computed(() => this.sides().map(({ name }) => name));
  protected readonly figures = computed((): Figure[] => {
    const road = this.road();
    if (!road) return [];
    const target = targetOf(road, this.hasMedianTarget());
    const counted = this.isKnown() ? this.allPoints() : undefined;
    const open = counted && (target > 0 ? target - counted.length : 0);
    const metres = Number(((road.rd_lngth_ct || 0) * 1000).toFixed(2));
    return [
      ...(metres > 0 ? [{ label: 'Length of Road', value: `${metres} mtrs`, isWide: true }] : []),
      { label: 'Target Trees', value: target },
      { label: 'Planted', value: counted?.filter((it) => isSet(it.tree_in)).length, tone: 'success' },
      { label: 'Surveyed', value: counted?.length },
      { label: 'Not surveyed', value: open },
    ];
  });

  protected readonly isSet = isSet;
  protected readonly kinds = [
    { value: 1, name: 'Tree', tone: 'success' },
    { value: 2, name: 'No tree', tone: 'danger' },
    { value: 3, name: 'Not feasible', tone: 'warning' },
  ] as const;
  protected readonly icons: Readonly<Record<number, readonly [string, string]>> = {
    1: ['checkmark-circle', 'success'],
    2: ['close-circle', 'danger'],
    3: ['alert-circle', 'warning'],
  };
  protected readonly marks = [
    { value: 1, name: 'Start of the road' },
    { value: END, name: 'End of the road' },
  ];
  protected readonly chosen = signal(NOTHING);
  /** 1: the road starts here, 2: it ends here, 0: neither. */
  protected readonly mark = signal(0);
  protected readonly remarks = signal('');
  protected readonly photos = new Photos({ limit: 3, optional: () => true });
  private readonly place = new FormLocation('following');
  protected readonly draftForm = new DraftForm(
    () => `tree point on road ${this.road()?.rd_id}`,
    {
      place: this.place,
      chosen: this.chosen,
      mark: this.mark,
      remarks: this.remarks,
      photos: this.photos,
    },
    {
      whose: () => this.owner().svm_id,
      arrivalCheck: () => this.arrivalCheck,
      describe: () => [this.road()?.rd_nm, this.remarks()].filter(Boolean).join(', '),
    },
  );
  private readonly arrivalCheck: ArrivalCheck = {
    ...this.arrivalChecks.forNew<GcTreePoint>(() => ({
      rte: POINTS,
      post: this.key(),
      idOf: ({ cvrge_id }) => cvrge_id,
      nameOf: ({ tree_tx, i_ts_grid }) => [tree_tx, i_ts_grid].filter(Boolean).join(', '),
      isSimilar: (point, { body }) => isAt(point, body),
    })),
    existingIds: async () => this.points.value().map(({ cvrge_id }) => cvrge_id),
  };
  private savedAt = 0;
  private readonly page = viewChild.required(PageComponent);

  protected enter() {
    if (!this.road()) return this.screens.navigateRoot('/green-coverage');
    return this.loadAll();
  }

  private loadAll() {
    return Promise.all([this.loadRoad(), this.load()]);
  }

  protected async load() {
    await this.api.load(this.points, POINTS, { post: this.key(), failed: NOT_LOADED, ms: 4000 });
    if (this.points.state() !== 'ready') return;
    this.savedPoints.set([]);
    const [latest] = this.points.value();
    if (latest) this.hasMedianTarget.set(isSet(latest.mdn_in));
  }

  private async loadRoad() {
    const before = this.medianSwitch();
    await this.api.load(this.roads, roadsOf(this.key().svm_id), { failed: NOT_LOADED, ms: 4000 });
    if (this.roads.state() === 'ready' && this.medianSwitch() === before) this.medianSwitch.set(undefined);
  }

  protected open(point: GcTreePoint) {
    return this.screens.open('/green-coverage/details', { ...point, road: this.key() });
  }

  protected choose(side: SideEntry['side'], value: number) {
    this.chosen.update((all) => ({ ...all, [side]: value }));
  }

  /** Marks the start or end of the road. */
  protected setMark(value: number, { detail: taps }: MouseEvent) {
    this.mark.update((mark) => (mark === value && taps < 2 ? 0 : value));
  }

  protected async switchMedian(on: boolean, toggle: Pick<IonToggle, 'checked'>) {
    if (on === this.hasMedian()) return;
    const before = this.medianSwitch();
    const { rd_id, svm_id } = this.key();
    this.medianSwitch.set(on);
    const median = on ? 1 : 0;
    let changed: unknown;
    try {
      changed = await this.records.change({
        sender: this.medianSwitch,
        record: this.sharedRoad,
        newValues: { median },
        request: () => ['rivo/median/update', { rd_id, svm_id, median }],
        failed: 'Failed to update median',
        ms: 4000,
      });
    } finally {
      if (!changed) {
        this.medianSwitch.set(before);
        // Move the toggle back: Angular doesn't notice a change that fails immediately.
        toggle.checked = this.hasMedian();
      }
    }
    if (!changed) return;
    // Without this, the app would later mistake the change for a colleague's.
    this.road.update((road) => road && { ...road, mdn_in: median });
    if (!on) {
      this.choose('center', 0);
      const photo = this.photos.named('Center');
      if (photo) this.photos.remove(photo);
    }
    this.messages.clear();
    await this.load();
  }

  protected async save() {
    const isSecondTap = !this.draftForm.unsaved() && Date.now() - this.savedAt < SAVED_MS;
    if (isSecondTap) return;
    // Use the location of the tap on "Save": the user may walk on while photos are uploaded.
    const tapped = this.followed.stillAt();
    if (this.photos.busy() && !(await this.photos.readyToSend(this.slots()))) return;
    const isRead = () =>
      (this.isKnown() || this.points.isRefused()) &&
      (this.medianSwitch() !== undefined || this.roads.state() !== 'loading');
    if (!isRead()) await this.overlay.beforeSending(() => this.loadAll(), this.draftForm);
    if (!isRead()) return this.place.stay();
    const entries = this.entriesOf((name) => this.photos.named(name)?.data().image);
    // The first point must be the start or end of the road.
    const error = errorOf(entries, this.isKnown() && !this.allPoints().length, this.mark());
    if (error) return this.messages.toast(error, SAVED_MS, { dismiss: true });
    const at = await this.place.required(GPS, { tapped, ms: SAVED_MS, dismiss: true });
    if (!at) return;
    const photos = await this.photos.readyToSend(this.slots());
    if (!photos) return;
    const post: TreePointPost = {
      rd_id: this.road()!.rd_id,
      lat: at.lat,
      lng: at.lng,
      ...this.owner(),
      isStartEnd: this.mark() || null,
      submissionDataArray: this.entriesOf((name) => photos.find(({ slot }) => slot === name)?.url),
      median: this.hasMedian() ? 1 : 0,
      remarks: this.remarks() || (this.savedAt ? '' : undefined),
      acknwlgsts_in: this.mark() === END ? 1 : null,
    };
    const saved = await this.records.add({
      sender: this.draftForm,
      parent: 'none',
      request: () => ['rivo/greenCoverage/add', post],
      done: SAVED,
      dismiss: true,
      ms: SAVED_MS,
      failed: 'Error adding green coverage data',
      failedWithoutReason: 'Failed to add green coverage data',
    });
    if (!saved) return this.draftForm.unsure() ? this.load() : undefined;
    this.savedAt = Date.now();
    this.draftForm.reset();
    const tree_in = Math.min(...post.submissionDataArray.map(({ value }) => value));
    const point = { cvrge_id: -this.savedAt, rd_nm: this.road()!.rd_nm, tree_in, lat: at.lat, lng: at.lng };
    this.savedPoints.update((all) => [point, ...all]);
    this.page().toTop();
    await this.load();
  }

  private entriesOf(photo: (name: string) => string | undefined): SideEntry[] {
    return this.sides().map(({ side, name, drctn_in }) => ({
      drctn_in,
      value: this.chosen()[side],
      img_url_tx: photo(name) ?? null,
      side,
    }));
  }
}
