import {
  Component,
  ElementRef,
  Injector,
  OnInit,
  computed,
  effect,
  inject,
  input,
  model,
  output,
  runInInjectionContext,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Ask } from '@app/providers/api-service/ask';
import { Messages } from '@app/providers/messages';
import { SvmInUse } from '@app/providers/api-service/svm-in-use';
import { Cover } from '@app/providers/cover';
import { Entry } from '@app/providers/entry';
import { Held } from '@app/providers/form-parts';
import { Fix } from '@app/providers/device/position';
import { LocationFetchService } from '@app/providers/location-fetch.service';
import { Loaded } from '@app/providers/loaded';
import { Point, pointOf } from '@app/providers/point';
import { Screens } from '@app/providers/screens';
import { Whereabouts } from '@app/providers/whereabouts';
import { Choices, Values, isNothing } from '@app/ui/fields/fields';
import { localDay } from '@app/providers/days';
import { onNewDay } from '@app/ui/shown-day';
import { FieldsComponent } from '@app/ui/fields/fields.component';
import { LabelRowsComponent } from '@app/ui/label-rows/label-rows.component';
import { AreaMapComponent } from '@app/ui/map/area-map.component';
import { PlacePickerComponent } from '@app/ui/map/place-picker.component';
import { PinComponent } from '@app/ui/map/pin.component';
import { Modals } from '@app/ui/page/modals';
import { PhotoStripComponent } from '@app/ui/photo-strip/photo-strip.component';
import { PageComponent } from '@app/ui/page/page.component';
import { FoldComponent } from '@app/ui/fold/fold.component';
import { TemplateDirective } from '@app/ui/template.directive';
import { PhotoFieldComponent } from '../photos/photo-field.component';
import { Agreement } from './agreement';
import { AskedPhotos } from './asked-photos';
import { ListedOptions } from './listed-options';
import { RecordForm } from './record-form';

/** A tap that comes so soon after the last one was saved was meant for that one. */
const SAVED_MS = 1300;

/**
 * Asks for a record with its photos and places, and sends it. Over another screen it hands back what was
 * saved; at an address of its own it leads back.
 */
@Component({
  selector: 'app-record-form',
  imports: [
    AreaMapComponent,
    FieldsComponent,
    FoldComponent,
    IonButton,
    IonFooter,
    LabelRowsComponent,
    PageComponent,
    PhotoFieldComponent,
    PhotoStripComponent,
    PinComponent,
    PlacePickerComponent,
    TemplateDirective,
  ],
  templateUrl: './record-form.component.html',
  styles: `
    /* At an address of its own it stands inside the screen. */
    :host:not(.ion-page) {
      display: contents;
    }
    app-area-map {
      height: 35vh;
      margin-bottom: 8px;
    }
    .place {
      padding: 0 16px 16px;
    }
    .place ion-button {
      margin: 12px 0 0;
    }
    .place .app-error {
      margin: 4px 0;
    }
    p {
      margin: 8px 16px;
    }
    p:not(.app-label, .app-error) {
      color: var(--app-ink-soft);
    }
  `,
})
export class RecordFormComponent implements OnInit {
  private readonly ask = inject(Ask);
  private readonly cover = inject(Cover);
  private readonly injector = inject(Injector);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);
  private readonly screens = inject(Screens);
  private readonly followed = inject(LocationFetchService);
  private readonly inUse = inject(SvmInUse).owner;

  readonly form = model.required<RecordForm>();
  /** The options that the server lists for its fields. */
  readonly lists = input<Loaded<Choices>>();
  readonly back = input<string>();
  private readonly owner = computed(() => this.form().owner ?? this.inUse());
  /** It was saved, and the next one can be entered. */
  readonly saved = output();
  /** It may have been saved: no reply came. */
  readonly doubted = output();
  /** Where a photo was taken, as soon as that is known. */
  readonly located = output<Point>();

  protected readonly record = signal<Values>({});
  protected readonly photos = new AskedPhotos(this.form, this.record);
  protected readonly position = new Whereabouts(() => this.form().here ?? (this.form().place && 'once'));
  protected readonly entry: Entry;

  protected readonly about = computed(() => this.form().about?.(this.record()) ?? []);
  /** Whether the user has tried to send it: from then on it says what is missing. */
  protected readonly asked = signal(false);
  protected readonly chosenPlace = computed(() => {
    const { lat = '', lng = '' } = this.form().place ?? {};
    return pointOf({ lat: this.record()[lat], lng: this.record()[lng] });
  });
  private savedAt = -Infinity;
  /** What the form is for, if that is a day. */
  private day = localDay();
  /** Where the map of a place begins that isn't chosen yet. */
  protected readonly near = computed(
    () => this.position.at() ?? (this.position.missing() ? this.form().place?.near : undefined),
  );
  protected readonly places = computed(() =>
    (this.form().places ?? []).flatMap((place) => {
      const at = pointOf({ lat: this.record()[place.lat], lng: this.record()[place.lng] });
      return at ? [{ ...place, at }] : [];
    }),
  );
  private readonly options = signal<ListedOptions | undefined>(undefined);
  protected readonly choices = computed((): Choices => ({
    ...this.lists()?.value(),
    ...this.options()?.choices(),
  }));
  protected readonly listOf = (field: string) => this.options()?.all[field] ?? this.lists();
  private readonly agreement = new Agreement(this.form, this.record, this.choices, this.owner);
  private readonly fields = viewChild(FieldsComponent);
  private readonly photoField = viewChild(PhotoFieldComponent, { read: ElementRef<HTMLElement> });
  private readonly placeField = viewChild('place', { read: ElementRef<HTMLElement> });
  private readonly page = viewChild.required(PageComponent);

  constructor() {
    const day: Held = {
      goesAlong: true,
      held: () => (this.form().on && this.entry.unsaved() ? this.day : undefined),
      restore: (kept) => void this.moveTo((kept as string | undefined) ?? localDay()),
    };
    const parts = { record: this.record, photos: this.photos.taken, position: this.position, day };
    this.entry = new Entry(() => this.form().name, parts, {
      stays: () => this.form().stays,
      of: () => this.form().owner?.svm_id,
      look: () => this.agreement.look(),
    });
    onNewDay(
      () => this.moveTo(localDay()),
      () => this.entry.unsaved(),
    );
    effect(() => {
      const { record } = this.form();
      if (record) untracked(() => this.entry.fill({ record }));
    });
    effect(() => {
      const at = this.photos.lastPlace();
      if (at) this.located.emit(at);
    });
    effect(() => {
      const [{ follow }, record] = [this.form(), this.record()];
      untracked(() => follow?.(record));
    });
    effect(() => {
      const [{ fields = [], forgets }, record] = [this.form(), this.record()];
      if (!forgets) return;
      const gone = fields.filter((it) => it.when && !it.when(record) && !isNothing(record[it.key]));
      const photos = this.photos.others();
      untracked(() => {
        const empty = Object.fromEntries(gone.map(({ key }) => [key, '']));
        if (gone.length) this.record.update((it) => ({ ...it, ...empty }));
        for (const photo of photos) this.photos.taken.remove(photo);
      });
    });
    const chosen = computed(() => this.record()[this.form().early ?? '']);
    // Mostly nobody has chosen what the form begins with.
    let isTold = false;
    effect(() => {
      if (isNothing(chosen())) return;
      untracked(() => this.checkEarly(isTold || !!this.form().isChosen));
      isTold = true;
    });
  }

  ngOnInit() {
    const fill = (record: Values) => this.entry.fill({ record });
    const listed = () => new ListedOptions(this.form().lists ?? [], this.record, fill);
    this.options.set(runInInjectionContext(this.injector, listed));
  }

  private async moveTo(day: string) {
    if (day === this.day) return;
    this.day = day;
    const form = await this.form().on?.(day);
    if (form && day === this.day) this.form.set(form);
  }

  private async checkEarly(isTold: boolean) {
    const { early = '', missing } = this.form();
    const record = this.record();
    const why = await missing?.(record);
    if (!why || this.record()[early] !== record[early]) return;
    if (isTold) this.messages.toast(why, 4000);
    this.entry.fill({ record: { [early]: '' } });
    this.record.update((it) => ({ ...it, [early]: '' }));
  }

  protected move({ lat, lng }: { lat: string; lng: string }, to: Point) {
    this.record.update((record) => ({ ...record, [lat]: to.lat, [lng]: to.lng }));
  }

  /** Where the user stands now; they may have walked since the form opened. */
  protected async moveHere(place: { lat: string; lng: string }) {
    const at = await this.position.takeAnew();
    if (at) this.move(place, at);
  }

  protected async save() {
    if (performance.now() - this.savedAt < SAVED_MS && !this.entry.unsaved()) return;
    const tapped = this.followed.stillAt();
    const { incomplete } = this.form();
    const photos = await this.photos.settled();
    if (!photos) return this.position.stay();
    const fields = this.fields();
    const typed = fields ? fields.complete() : this.record();
    this.asked.set(true);
    const [photo] = this.photos.missing();
    const isComplete = typed && !photo;
    const entered = { ...(typed ?? this.record()), ...photos };
    const sentBefore = this.entry.doubt()?.typed?.['record'] as Values | undefined;
    const agreed = isComplete
      ? await this.agreement.overNow(entered, sentBefore)
      : { form: this.form(), record: entered };
    if (!agreed) return;
    const { form, record } = agreed;
    const why = await this.cover.before(async () => form.missing?.(record));
    this.messages.toast(why, 4000);
    if (!isComplete) this.messages.toast(incomplete ?? (typed && photo), 4000);
    if (typed && photo) this.photoField()?.nativeElement.scrollIntoView({ block: 'center' });
    if (!isComplete || why) return;
    if (this.form().place && !this.chosenPlace())
      return this.placeField()?.nativeElement.scrollIntoView({ block: 'center' });
    if (this.isBlank(typed)) return this.messages.toast(this.nothing(), 4000);
    if (!(await this.photos.mayLackPlaces(record))) return;
    const at = await this.placeOfRecord(tapped);
    if (!at) return;
    const isSampled = at.time && form.named;
    const sample = isSampled ? await this.cover.before(() => this.followed.sampleOf(at as Fix)) : undefined;
    const [rte, body] = form.request(record, { owner: this.owner(), at, sample });
    const { done, says, failed = 'This could not be saved.', unexplained, refusals, alert } = this.form();
    const texts = { done, says, failed, unexplained, refusals, alert, ms: this.form().ms ?? 4000 };
    const unsure = () => this.doubted.emit();
    const { after, missingData: missing } = this.form();
    const needs = missing ? ({ needs: true, missing } as const) : {};
    const options = { from: this.entry, unsure, more: !!after, ...texts, ...needs };
    const sent = await this.ask.send<{ insertId?: number } | null>(rte, body, options);
    if (!sent) return;
    if (after) {
      this.entry.close();
      after(photos);
    }
    await this.goOn(record, sent.data?.insertId);
  }

  private async placeOfRecord(tapped: Fix | undefined): Promise<Partial<Fix> | undefined> {
    const { here, nowhere } = this.form();
    if (!here) return {};
    return nowhere ? this.position.required(nowhere, tapped) : this.position.settled(tapped);
  }

  private async goOn(record: Values, id?: number) {
    const { repeats, next, keeps = [] } = this.form();
    if (repeats) {
      this.savedAt = performance.now();
      this.entry.begin();
      this.entry.fill({ record: Object.fromEntries(keeps.map((key) => [key, record[key]])) });
      this.asked.set(false);
      this.saved.emit();
      await this.page().toTop();
    } else if (next && id) {
      await this.screens.open(next(`${id}`), undefined, { replaceUrl: true });
    } else if (this.back()) {
      await this.screens.navigateBack(this.back()!);
    } else {
      await this.modals.close(record);
    }
  }

  /** The record shows already what was to be said here. */
  giveUp() {
    if (!this.entry.unsaved()) return;
    untracked(() => {
      if (this.entry.unsure()) this.messages.toast(this.form().done, 4000, { outcome: 'success' });
      this.entry.close();
    });
  }

  protected async cancel(done: string) {
    const isUnsure = this.entry.unsure();
    await this.modals.close(undefined, 'cancel');
    if (this.entry.closed() && !isUnsure) this.messages.toast(done, 2000);
  }

  private isBlank(record: Values): boolean {
    const { fields = [], places = [] } = this.form();
    const keys = [...fields.map(({ key }) => key), ...places.map(({ lat }) => lat)];
    return !this.photos.taken.all().length && keys.every((key) => isNothing(record[key]));
  }

  private nothing(): string {
    const photo = (this.form().album || this.photos.captions().length) && 'take a photo';
    const ways = [this.form().fields?.length && 'fill in the fields', photo].filter(Boolean);
    return `Nothing is entered yet: ${ways.join(' or ')}.`;
  }
}
