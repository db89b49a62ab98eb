import { Component, computed, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonToggle } from '@ionic/angular/ion-toggle';
import { addIcons } from '@app/providers/icons';
import alertCircle from '@icons/alert-circle.svg';
import cameraOutline from '@icons/camera-outline.svg';
import checkmarkCircle from '@icons/checkmark-circle.svg';
import closeCircle from '@icons/close-circle.svg';
import { Ask } from '@app/providers/api-service/ask';
import { Messages } from '@app/providers/api-service/messages';
import { SvmInUse } from '@app/providers/api-service/svm-in-use';
import { Cover } from '@app/providers/cover';
import { Entry } from '@app/providers/entry';
import { Loaded } from '@app/providers/loaded';
import { LocationFetchService } from '@app/providers/location-fetch.service';
import { Point, distance, pointOf } from '@app/providers/point';
import { Screens, opened } from '@app/providers/screens';
import { Whereabouts } from '@app/providers/whereabouts';
import { PhotoFieldComponent } from '@app/town/photos/photo-field.component';
import { Photos } from '@app/town/photos/photos';
import { Figure, FigureCardsComponent } from '@app/ui/figure-cards/figure-cards.component';
import { AreaMapComponent } from '@app/ui/map/area-map.component';
import { LabelComponent } from '@app/ui/map/label.component';
import { LineComponent } from '@app/ui/map/line.component';
import { PinComponent } from '@app/ui/map/pin.component';
import { PageComponent } from '@app/ui/page/page.component';
import { PagedDirective } from '@app/ui/paged-list/paged-list.component';
import { TextAreaComponent } from '@app/ui/text-area/text-area.component';
import { RoadCommentsComponent } from './road-comments.component';
import { GcTreePoint, SideEntry, TreePointPost } from './trees.records';
import { ADVICE, NOTHING, SentPoint, adviceAt, colourAt, faultOf, isAmong, sidesOf, targetOf } from './walk';

addIcons({ alertCircle, cameraOutline, checkmarkCircle, closeCircle });

const GPS = 'Please Turn on GPS to fetch location';
const SAVED = 'Green coverage data added successfully';
/** As long as the message stands that a point is saved. */
const SAVED_MS = 3000;
const END = 2;

/** The walk along a road: how far the last point is, what stands on each side here, and what was recorded. */
@Component({
  selector: 'app-add-gc',
  imports: [
    AreaMapComponent,
    FigureCardsComponent,
    IonButton,
    IonFooter,
    IonIcon,
    IonToggle,
    LabelComponent,
    LineComponent,
    PageComponent,
    PagedDirective,
    PhotoFieldComponent,
    PinComponent,
    RoadCommentsComponent,
    TextAreaComponent,
  ],
  templateUrl: './add-gc.component.html',
  styleUrl: './add-gc.component.css',
})
export class AddGcComponent {
  private readonly ask = inject(Ask);
  private readonly cover = inject(Cover);
  private readonly followed = inject(LocationFetchService);
  private readonly messages = inject(Messages);
  private readonly svm = inject(SvmInUse);
  protected readonly screens = inject(Screens);

  protected readonly road = opened<'/green-coverage/add'>();
  protected readonly points = new Loaded<GcTreePoint[]>([]);
  /** The latest first. */
  protected readonly places = computed(() =>
    this.points.value().flatMap((point) => {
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
  protected readonly advice = computed(() => adviceAt(this.away(), this.here()?.accuracy));
  protected readonly says = computed(() =>
    this.followed.isRefused() ? 'Your phone gives no position' : ADVICE[this.advice()],
  );
  /** Back to the last point. */
  protected readonly back = computed(() => {
    const [last] = this.way();
    const here = this.here();
    const away = this.away();
    if (!here || away === undefined) return undefined;
    const ends: [Point, Point] = [here, last];
    return { ends, colour: colourAt(away), text: `${away.toFixed(2)} m` };
  });

  private readonly switched = signal<{ road?: number; on: boolean } | undefined>(undefined);
  protected readonly hasMedian = computed(() => {
    const switched = this.switched();
    return switched && switched.road === this.road()?.rd_id ? switched.on : this.road()?.mdn_in === 1;
  });
  protected readonly sides = computed(() => sidesOf(this.hasMedian()));
  protected readonly slots = computed(() => this.sides().map(({ name }) => name));
  protected readonly figures = computed((): Figure[] => {
    const road = this.road();
    if (!road) return [];
    const target = targetOf(road, this.hasMedian());
    const surveyed = this.points.value().length;
    return [
      { label: 'Target Trees', value: target },
      {
        label: 'Planted',
        value: this.points.value().filter((it) => it.tree_in === 1).length,
        tone: 'success',
      },
      { label: 'Surveyed', value: surveyed },
      { label: 'Not surveyed', value: target > 0 ? target - surveyed : 0 },
    ];
  });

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
  /** Whether the road starts or ends here; 0 for neither. */
  protected readonly mark = signal(0);
  protected readonly remarks = signal('');
  protected readonly photos = new Photos({ limit: 3 });
  private readonly place = new Whereabouts('following');
  protected readonly entry = new Entry(() => `tree point on road ${this.road()?.rd_id}`, {
    place: this.place,
    chosen: this.chosen,
    mark: this.mark,
    remarks: this.remarks,
    photos: this.photos,
  });
  /** Another value as soon as anything of it changes. */
  private readonly entered = computed(() => [
    this.chosen(),
    this.mark(),
    this.remarks(),
    this.photos.all(),
    this.hasMedian(),
  ]);
  /** The point that was sent without a reply. */
  private lost?: SentPoint & { entered: unknown };
  private savedAt = 0;

  ionViewWillEnter() {
    if (!this.road()) return this.screens.navigateRoot('/green-coverage');
    return this.load();
  }

  private async load() {
    const post = { rd_id: this.road()?.rd_id, svm_id: this.svm.id() };
    // After a lost reply the user reads that they should look first.
    const failed = this.lost ? '' : 'Failed to get green coverage data';
    await this.ask.load(this.points, 'rivo/greenCoverage/trees/list', { post, failed, ms: 4000 });
    if (!this.hasArrived() || this.lost?.entered !== this.entered()) return;
    this.messages.toast(SAVED, SAVED_MS, { outcome: 'success' });
    this.beginNext();
  }

  private hasArrived() {
    return !!this.lost && isAmong(this.points.value(), this.lost);
  }

  private beginNext() {
    this.lost = undefined;
    this.savedAt = Date.now();
    this.entry.close();
    this.entry.begin();
  }

  /** After a lost reply: whether what stands here now is still to be saved. */
  private async isOpen(): Promise<boolean> {
    await this.cover.over(() => this.load());
    if (!this.entry.unsaved()) return false;
    if (!this.hasArrived()) return true;
    const isAnother = await this.messages.confirm(
      'This point is saved already',
      'Save what you have changed since as another point?',
      'Save',
      'Discard',
    );
    if (isAnother) this.entry.answered();
    else if (isAnother === false) this.beginNext();
    return !!isAnother;
  }

  protected choose(side: SideEntry['side'], value: number) {
    this.chosen.update((all) => ({ ...all, [side]: value }));
  }

  /** A tap on the one that is set takes it back; the second of a quick double tap doesn't. */
  protected setMark(value: number, { detail: taps }: MouseEvent) {
    this.mark.update((mark) => (mark === value && taps < 2 ? 0 : value));
  }

  protected async switchMedian(on: boolean) {
    if (on === this.hasMedian()) return;
    const rd_id = this.road()?.rd_id;
    this.switched.set({ road: rd_id, on });
    if (!on) {
      this.choose('center', 0);
      const photo = this.photos.named('Center');
      if (photo) this.photos.remove(photo);
    }
    const body = { rd_id, svm_id: this.svm.id(), median: on ? 1 : 0 };
    const failed = 'Failed to update median';
    if (!(await this.ask.send('rivo/median/update', body, { from: body, failed, ms: 4000 }))) return;
    this.messages.clear();
    await this.load();
  }

  protected async save() {
    const isSecondTap = !this.entry.unsaved() && Date.now() - this.savedAt < SAVED_MS;
    if (isSecondTap) return;
    // The point is where the walker taps, however long a photo takes, or a reply that never comes.
    const tapped = this.followed.stillAt();
    if (this.photos.busy() && !(await this.photos.settled(this.slots()))) return;
    const entries = this.entriesOf((name) => this.photos.named(name)?.data().image);
    const fault = faultOf(entries, !this.points.value().length, this.mark());
    if (fault) return this.messages.toast(fault, 3000, { dismiss: true });
    if (this.entry.unsure() && !(await this.isOpen())) return;
    const at = await this.place.required(GPS, tapped);
    if (!at) return;
    const photos = await this.photos.settled(this.slots());
    if (!photos) return;
    const post: TreePointPost = {
      rd_id: this.road()!.rd_id,
      lat: at.lat,
      lng: at.lng,
      ...this.svm.owner(),
      isStartEnd: this.mark() || null,
      submissionDataArray: this.entriesOf((name) => photos.find(({ slot }) => slot === name)?.url),
      median: this.hasMedian() ? 1 : 0,
      remarks: this.remarks(),
      acknwlgsts_in: this.mark() === END ? 1 : null,
    };
    const sent = { at, before: this.points.value(), entered: this.entered() };
    const saved = await this.ask.send('rivo/greenCoverage/add', post, {
      from: this.entry,
      done: SAVED,
      ms: SAVED_MS,
      failed: 'Error adding green coverage data',
      unexplained: 'Failed to add green coverage data',
      unsure: () => {
        this.lost = sent;
        return this.load();
      },
    });
    if (!saved) return;
    this.beginNext();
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
