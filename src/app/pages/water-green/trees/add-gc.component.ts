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
import { isFlagSet, sameId } from '@app/providers/compare';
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
import { ownerSelection } from '@app/town/svm-choice/owner-selection';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Figure } from '@app/ui/figure-cards/figure-cards.component';
import { latestRow } from '@app/ui/latest-row';
import { PageComponent } from '@app/ui/page/page.component';
import { RoadCommentsComponent } from './road-comments.component';
import { GcRoad, GcTreePoint, RoadKey, SideEntry, TreePointPost } from './trees.records';
import {
  ADVICE_TEXTS,
  NOTHING_SELECTED,
  adviceFor,
  lineColour,
  findFormError,
  isSamePoint,
  roadsRoute,
  sidesOf,
  targetTreesOf,
} from './walk';

addIcons({ alertCircle, cameraOutline, checkmarkCircle, closeCircle });

const POINTS_ROUTE = 'rivo/greenCoverage/trees/list';
const GPS_MESSAGE = 'Please Turn on GPS to fetch location';
const NOT_LOADED_MESSAGE = 'Failed to get green coverage data';
const SAVED_MESSAGE = 'Green coverage data added successfully';
/** Milliseconds that messages about saving stay visible. */
const SAVE_MESSAGE_MS = 3000;
const END_OF_ROAD = 2;

/**
 * The walk along a road: every few metres, the user records what is on each side.
 * docs/sending.md explains how a point is saved.
 */
@Component({
  selector: 'app-add-gc',
  imports: [UI_COMPONENTS, PhotoFieldComponent, RoadCommentsComponent],
  templateUrl: './add-gc.component.html',
  styleUrl: './add-gc.component.css',
})
export default class AddGcComponent {
  private readonly api = inject(Api);
  private readonly overlay = inject(LoadingOverlay);
  private readonly locationTracker = inject(LocationFetchService);
  private readonly arrivalChecks = inject(ArrivalChecks);
  private readonly messages = inject(Messages);
  private readonly records = inject(Records);
  private readonly screens = inject(Screens);

  private readonly openedRoad = openedRecord<'/green-coverage/add'>();
  private readonly owner = ownerSelection().owner;
  private readonly roads = new Loadable<GcRoad[]>([]);
  protected readonly road = latestRow<GcRoad | undefined>(
    () => this.roads,
    ({ rd_id }) => sameId(rd_id, this.openedRoad()?.rd_id),
    this.openedRoad,
  );
  private readonly sharedRoad: SharedRecord<GcRoad> = {
    seenVersion: this.road,
    reread: (reader) =>
      reader.row<GcRoad>(roadsRoute(this.roadKey().svm_id), ({ rd_id }) =>
        sameId(rd_id, this.roadKey().rd_id),
      ),
    values: ({ mdn_in }) => ({ median: isFlagSet(mdn_in) ? 1 : 0 }),
    describe: (_, { median }) => (median ? 'a median' : 'no median'),
  };
  protected readonly roadKey = computed((): RoadKey => ({
    rd_id: this.road()!.rd_id,
    svm_id: this.owner().svm_id,
  }));
  protected readonly points = new Loadable<GcTreePoint[]>([]);
  /** Points saved since `points` was loaded. */
  private readonly savedPoints = rememberedChoice<readonly GcTreePoint[]>(() => []);
  private readonly allPoints = computed(() => [...this.savedPoints(), ...this.points.value()]);
  protected readonly isPointListKnown = computed(
    () => this.points.isKnown() || this.savedPoints().length > 0,
  );
  /** All points with a location, newest first. */
  protected readonly locatedPoints = computed(() =>
    this.allPoints().flatMap((point) => {
      const mapPoint = pointOf(point);
      return mapPoint ? [{ mapPoint, point }] : [];
    }),
  );
  protected readonly path = computed(() => this.locatedPoints().map(({ mapPoint }) => mapPoint));
  protected readonly distanceLabels = computed(() =>
    this.locatedPoints()
      .slice(1)
      .map(({ mapPoint, point }, i) => {
        const next = this.path()[i];
        return { point, ends: [mapPoint, next] as const, text: `${distance(mapPoint, next).toFixed(2)} m` };
      }),
  );

  protected readonly userLocation = this.locationTracker.latestLocation;
  protected readonly followsUser = signal(true);
  protected readonly distanceToLastPoint = computed(() => {
    const [last] = this.path();
    const user = this.userLocation();
    return last && user && distance(last, user);
  });
  protected readonly advice = computed(() =>
    this.isPointListKnown()
      ? adviceFor(this.distanceToLastPoint(), this.userLocation()?.accuracy)
      : 'unknown',
  );
  protected readonly adviceText = computed(() =>
    this.locationTracker.refusal() ? 'Allow the location or switch it on' : ADVICE_TEXTS[this.advice()],
  );
  /** The line from the user to the last point. */
  protected readonly lineToLastPoint = computed(() => {
    const [last] = this.path();
    const user = this.userLocation();
    const metres = this.distanceToLastPoint();
    if (!user || metres === undefined) return undefined;
    const ends: [Point, Point] = [user, last];
    return { ends, colour: lineColour(metres), text: `${metres.toFixed(2)} m` };
  });

  /** The user's latest choice for "The road has a median". */
  private readonly medianSwitch = linkedSignal<unknown, boolean | undefined>({
    source: computed(() => this.openedRoad()?.rd_id),
    computation: () => undefined,
  });
  protected readonly hasMedian = computed(() => this.medianSwitch() ?? isFlagSet(this.road()?.mdn_in));
  private readonly usesMedianTarget = linkedSignal(() => this.hasMedian());
  protected readonly sides = computed(() => sidesOf(this.hasMedian()));
  protected readonly photoSlots = computed(() => this.sides().map(({ name }) => name));
  protected readonly figures = computed((): Figure[] => {
    const road = this.road();
    if (!road) return [];
    const target = targetTreesOf(road, this.usesMedianTarget());
    const points = this.isPointListKnown() ? this.allPoints() : undefined;
    const open = points && (target > 0 ? target - points.length : 0);
    const metres = Number(((road.rd_lngth_ct || 0) * 1000).toFixed(2));
    return [
      ...(metres > 0 ? [{ label: 'Length of Road', value: `${metres} mtrs`, isWide: true }] : []),
      { label: 'Target Trees', value: target },
      { label: 'Planted', value: points?.filter((it) => isFlagSet(it.tree_in)).length, tone: 'success' },
      { label: 'Surveyed', value: points?.length },
      { label: 'Not surveyed', value: open },
    ];
  });

  protected readonly isFlagSet = isFlagSet;
  protected readonly sideOptions = [
    { value: 1, name: 'Tree', tone: 'success' },
    { value: 2, name: 'No tree', tone: 'danger' },
    { value: 3, name: 'Not feasible', tone: 'warning' },
  ] as const;
  protected readonly treeIcons: Readonly<Record<number, readonly [string, string]>> = {
    1: ['checkmark-circle', 'success'],
    2: ['close-circle', 'danger'],
    3: ['alert-circle', 'warning'],
  };
  protected readonly startEndOptions = [
    { value: 1, name: 'Start of the road' },
    { value: END_OF_ROAD, name: 'End of the road' },
  ];
  protected readonly sideSelection = signal(NOTHING_SELECTED);
  /** 1: the road starts here, 2: it ends here, 0: neither. */
  protected readonly startOrEndMark = signal(0);
  protected readonly remarks = signal('');
  protected readonly photos = new Photos({ limit: 3, isOptional: () => true });
  private readonly formLocation = new FormLocation('following');
  protected readonly draftForm = new DraftForm(
    () => `tree point on road ${this.road()?.rd_id}`,
    {
      place: this.formLocation,
      chosen: this.sideSelection,
      mark: this.startOrEndMark,
      remarks: this.remarks,
      photos: this.photos,
    },
    {
      draftOwner: () => this.owner().svm_id,
      arrivalCheck: () => this.arrivalCheck,
      describe: () => [this.road()?.rd_nm, this.remarks()].filter(Boolean).join(', '),
    },
  );
  private readonly arrivalCheck: ArrivalCheck = {
    ...this.arrivalChecks.forNewRecord<GcTreePoint>(() => ({
      rte: POINTS_ROUTE,
      post: this.roadKey(),
      idOf: ({ cvrge_id }) => cvrge_id,
      nameOf: ({ tree_tx, i_ts_grid }) => [tree_tx, i_ts_grid].filter(Boolean).join(', '),
      isSimilar: (point, { body }) => isSamePoint(point, body),
    })),
    existingIds: async () => this.points.value().map(({ cvrge_id }) => cvrge_id),
  };
  private savedAt = 0;
  private readonly page = viewChild.required(PageComponent);

  protected loadAllOrLeave() {
    if (!this.road()) return this.screens.navigateRoot('/green-coverage');
    return this.loadAll();
  }

  private loadAll() {
    return Promise.all([this.loadRoad(), this.load()]);
  }

  protected async load() {
    await this.api.load(this.points, POINTS_ROUTE, {
      post: this.roadKey(),
      failed: NOT_LOADED_MESSAGE,
      messageMs: 4000,
    });
    if (this.points.state() !== 'ready') return;
    this.savedPoints.set([]);
    const [latest] = this.points.value();
    if (latest) this.usesMedianTarget.set(isFlagSet(latest.mdn_in));
  }

  private async loadRoad() {
    const before = this.medianSwitch();
    await this.api.load(this.roads, roadsRoute(this.roadKey().svm_id), {
      failed: NOT_LOADED_MESSAGE,
      messageMs: 4000,
    });
    if (this.roads.state() === 'ready' && this.medianSwitch() === before) this.medianSwitch.set(undefined);
  }

  protected open(point: GcTreePoint) {
    return this.screens.open('/green-coverage/details', { ...point, road: this.roadKey() });
  }

  protected selectForSide(side: SideEntry['side'], value: number) {
    this.sideSelection.update((all) => ({ ...all, [side]: value }));
  }

  /** Marks the start or end of the road. */
  protected toggleStartOrEnd(value: number, { detail: taps }: MouseEvent) {
    this.startOrEndMark.update((mark) => (mark === value && taps < 2 ? 0 : value));
  }

  protected async switchMedian(hasMedian: boolean, toggle: Pick<IonToggle, 'checked'>) {
    if (hasMedian === this.hasMedian()) return;
    const before = this.medianSwitch();
    const { rd_id, svm_id } = this.roadKey();
    this.medianSwitch.set(hasMedian);
    const median = hasMedian ? 1 : 0;
    let changed: unknown;
    try {
      changed = await this.records.change({
        sender: this.medianSwitch,
        record: this.sharedRoad,
        newValues: { median },
        request: () => ['rivo/median/update', { rd_id, svm_id, median }],
        failed: 'Failed to update median',
        messageMs: 4000,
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
    if (!hasMedian) {
      this.selectForSide('center', 0);
      const photo = this.photos.findBySlot('Center');
      if (photo) this.photos.remove(photo);
    }
    this.messages.closeToast();
    await this.load();
  }

  protected async save() {
    const isSecondTap = !this.draftForm.hasUnsavedChanges() && Date.now() - this.savedAt < SAVE_MESSAGE_MS;
    if (isSecondTap) return;
    // Use the location of the tap on "Save": the user may walk on while photos are uploaded.
    const locationAtTap = this.locationTracker.recentLocation();
    if (this.photos.isBusy() && !(await this.photos.prepareToSend(this.photoSlots()))) return;
    const isRead = () =>
      (this.isPointListKnown() || this.points.isRefused()) &&
      (this.medianSwitch() !== undefined || this.roads.state() !== 'loading');
    if (!isRead()) await this.overlay.waitBeforeSending(() => this.loadAll(), this.draftForm);
    if (!isRead()) return this.formLocation.keepLocation();
    const entries = this.createSideEntries((name) => this.photos.findBySlot(name)?.data().image);
    // The first point must be the start or end of the road.
    const error = findFormError(
      entries,
      this.isPointListKnown() && !this.allPoints().length,
      this.startOrEndMark(),
    );
    if (error) return this.messages.toast(error, SAVE_MESSAGE_MS, { hasDismissButton: true });
    const location = await this.formLocation.getRequired(GPS_MESSAGE, {
      tapLocation: locationAtTap,
      ms: SAVE_MESSAGE_MS,
      hasDismissButton: true,
    });
    if (!location) return;
    const photos = await this.photos.prepareToSend(this.photoSlots());
    if (!photos) return;
    const post: TreePointPost = {
      rd_id: this.road()!.rd_id,
      lat: location.lat,
      lng: location.lng,
      ...this.owner(),
      isStartEnd: this.startOrEndMark() || null,
      submissionDataArray: this.createSideEntries((name) => photos.find(({ slot }) => slot === name)?.url),
      median: this.hasMedian() ? 1 : 0,
      remarks: this.remarks() || (this.savedAt ? '' : undefined),
      acknwlgsts_in: this.startOrEndMark() === END_OF_ROAD ? 1 : null,
    };
    const saved = await this.records.add({
      sender: this.draftForm,
      parent: 'none',
      request: () => ['rivo/greenCoverage/add', post],
      done: SAVED_MESSAGE,
      hasDismissButton: true,
      messageMs: SAVE_MESSAGE_MS,
      failed: 'Error adding green coverage data',
      failedWithoutReason: 'Failed to add green coverage data',
    });
    if (!saved) return this.draftForm.isUnconfirmed() ? this.load() : undefined;
    this.savedAt = Date.now();
    this.draftForm.reset();
    const tree_in = Math.min(...post.submissionDataArray.map(({ value }) => value));
    const point = {
      cvrge_id: -this.savedAt,
      rd_nm: this.road()!.rd_nm,
      tree_in,
      lat: location.lat,
      lng: location.lng,
    };
    this.savedPoints.update((all) => [point, ...all]);
    this.page().scrollToTop();
    await this.load();
  }

  private createSideEntries(photo: (name: string) => string | undefined): SideEntry[] {
    return this.sides().map(({ side, name, drctn_in }) => ({
      drctn_in,
      value: this.sideSelection()[side],
      img_url_tx: photo(name) ?? null,
      side,
    }));
  }
}
