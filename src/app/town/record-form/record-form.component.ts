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
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Ask } from '@app/providers/api-service/ask';
import { Looks } from '@app/providers/api-service/looks';
import { Messages } from '@app/providers/api-service/messages';
import { SvmInUse } from '@app/providers/api-service/svm-in-use';
import { Cover } from '@app/providers/cover';
import { Entry } from '@app/providers/entry';
import { Held } from '@app/providers/form-parts';
import { Fix } from '@app/providers/device/position';
import { LocationFetchService } from '@app/providers/location-fetch.service';
import { Loaded } from '@app/providers/loaded';
import { Point, pointOf } from '@app/providers/point';
import { Screens } from '@app/providers/screens';
import { Found, Look, Sent, changesIn, namesAny, sameValue } from '@app/providers/sent';
import { Whereabouts } from '@app/providers/whereabouts';
import { Choices, Option, Values, isNothing, rowsOf } from '@app/ui/fields/fields';
import { localDay } from '@app/ui/days';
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
import { Photos } from '../photos/photos';
import { OptionList, PhotoSlot, RecordForm } from './record-form';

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
  private readonly looks = inject(Looks);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);
  private readonly screens = inject(Screens);
  private readonly followed = inject(LocationFetchService);
  private readonly owner = inject(SvmInUse).owner;

  readonly of = model.required<RecordForm>();
  /** The options that the server lists for its fields. */
  readonly lists = input<Loaded<Choices>>();
  readonly back = input<string>();
  /** It was saved, and the next one can be entered. */
  readonly saved = output();
  /** It may have been saved: no reply came. */
  readonly doubted = output();
  /** Where a photo was taken, as soon as that is known. */
  readonly located = output<Point>();

  protected readonly record = signal<Values>({});
  protected readonly photos: Photos;
  protected readonly position: Whereabouts;
  protected readonly entry: Entry;

  protected readonly about = computed(() => this.of().about?.(this.record()) ?? []);
  private readonly slots = computed(() =>
    (this.of().photos ?? []).filter(({ when }) => !when || when(this.record())),
  );
  protected readonly captions = computed(() => this.slots().map(({ caption }) => caption));
  protected readonly asked = signal(false);
  protected readonly chosenPlace = computed(() => {
    const { lat = '', lng = '' } = this.of().place ?? {};
    return pointOf({ lat: this.record()[lat], lng: this.record()[lng] });
  });
  /** What is said of the photos that it can't be sent without. */
  protected readonly missingPhotos = computed(() => {
    const { album } = this.of();
    const texts = this.slots().map(({ caption, required }) => this.photos.named(caption) || required);
    if (album) texts.push(this.photos.all().length ? undefined : album.required);
    const said = texts.filter((it) => typeof it === 'string');
    return this.asked() ? [...new Set(said)] : [];
  });
  private savedAt = -Infinity;
  /** What the form is for, if that is a day. */
  private day = localDay();
  protected readonly isPlacing = computed(() => this.photos.all().some((photo) => photo.placing()));
  /** Where the map of a place begins that isn't chosen yet. */
  protected readonly near = computed(
    () => this.position.at() ?? (this.position.missing() ? this.of().place?.near : undefined),
  );
  protected readonly places = computed(() =>
    (this.of().places ?? []).flatMap((place) => {
      const at = pointOf({ lat: this.record()[place.lat], lng: this.record()[place.lng] });
      return at ? [{ ...place, at }] : [];
    }),
  );
  /** Where the last photo was taken. */
  protected readonly here = computed(
    () =>
      this.photos
        .all()
        .findLast((photo) => photo.data().at)
        ?.data().at,
  );
  /** The same for each place that the record has: the last photo of it counts. */
  protected readonly spots = computed(() => {
    const spots = new Map<string, { caption: string; at?: Point }>();
    for (const photo of this.photos.all()) {
      const { slot, at } = photo.data();
      const { lat, caption = '' } = this.slots().find((it) => it.caption === slot) ?? {};
      if (lat) spots.set(lat, { caption, at: at ?? spots.get(lat)?.at });
    }
    return [...spots].map(([lat, spot]) => ({ lat, ...spot }));
  });
  protected readonly hasSeveralSpots = computed(
    () => new Set(this.slots().flatMap(({ lat }) => lat ?? [])).size > 1,
  );
  /** By the field that they belong to. */
  private readonly options = signal<Readonly<Record<string, Loaded<readonly Option[]>>>>({});
  protected readonly choices = computed((): Choices => {
    const own = Object.entries(this.options()).map(([field, { value }]) => [field, value()] as const);
    return { ...this.lists()?.value(), ...Object.fromEntries(own) };
  });
  protected readonly listOf = (field: string) => this.options()[field] ?? this.lists();
  private readonly fields = viewChild(FieldsComponent);
  private readonly photoField = viewChild(PhotoFieldComponent, { read: ElementRef<HTMLElement> });
  private readonly placeField = viewChild('place', { read: ElementRef<HTMLElement> });
  private readonly page = viewChild.required(PageComponent);

  constructor() {
    const form = this.of;
    this.photos = new Photos({
      limit: () => (form().photos ? undefined : (form().album?.limit ?? 0)),
      located: () => form().photos?.some(({ lat }) => lat),
      optional: () => !form().album?.required && !form().photos?.some(({ required }) => required),
    });
    this.position = new Whereabouts(() => form().here ?? (form().place && 'once'));
    const day: Held = {
      goesAlong: true,
      held: () => (form().on && this.entry.unsaved() ? this.day : undefined),
      restore: (kept) => void this.moveTo((kept as string | undefined) ?? localDay()),
    };
    const parts = { record: this.record, photos: this.photos, position: this.position, day };
    this.entry = new Entry(() => form().name, parts, {
      stays: () => form().stays,
      of: () => form().svm_id,
      look: () => this.look(),
    });
    onNewDay(
      () => this.moveTo(localDay()),
      () => this.entry.unsaved(),
    );
    effect(() => {
      const { record } = this.of();
      if (record) untracked(() => this.entry.fill({ record }));
    });
    effect(() => {
      const at = this.here();
      if (at) this.located.emit(at);
    });
    effect(() => {
      const [{ follow }, record] = [this.of(), this.record()];
      untracked(() => follow?.(record));
    });
    effect(() => {
      const [{ fields = [], forgets }, record] = [this.of(), this.record()];
      if (!forgets) return;
      const gone = fields.filter((it) => it.when && !it.when(record) && !isNothing(record[it.key]));
      const photos = this.photos.all().filter((it) => !this.captions().includes(it.data().slot ?? ''));
      untracked(() => {
        const empty = Object.fromEntries(gone.map(({ key }) => [key, '']));
        if (gone.length) this.record.update((it) => ({ ...it, ...empty }));
        for (const photo of photos) this.photos.remove(photo);
      });
    });
    const chosen = computed(() => this.record()[form().early ?? '']);
    // Mostly nobody has chosen what the form begins with.
    let isTold = false;
    effect(() => {
      if (isNothing(chosen())) return;
      untracked(() => this.checkEarly(isTold || !!form().isChosen));
      isTold = true;
    });
  }

  ngOnInit() {
    const lists = (this.of().lists ?? []).map((list) => [list.field, this.optionsOf(list)] as const);
    this.options.set(Object.fromEntries(lists));
  }

  private async moveTo(day: string) {
    if (day === this.day) return;
    this.day = day;
    const form = await this.of().on?.(day);
    if (form && day === this.day) this.of.set(form);
  }

  private optionsOf({ field, rte, id, name, in: within, choosesOnly }: OptionList) {
    const options = new Loaded<readonly Option[]>([]);
    const asked = computed(() => (typeof rte === 'string' ? rte : rte(this.record())));
    const load = (list: string) =>
      this.ask.load<readonly Option[], Values & Values[]>(options, list, {
        as: (data) => {
          const rows = within ? (data?.[within] as Values[] | undefined) : data;
          const nameOf = typeof name === 'string' ? (row: Values) => row[name] as string : name;
          return (rows ?? []).map((row) => ({ id: row[id] as string, name: nameOf(row) }));
        },
      });
    let before: string | undefined;
    const follow = (list: string | undefined) => {
      // What was chosen belongs to the list before this one.
      if (before && list !== before) this.record.update((record) => ({ ...record, [field]: '' }));
      before = list;
      if (list) load(list);
      else options.clear();
    };
    effect(
      () => {
        const list = asked();
        untracked(() => follow(list));
      },
      { injector: this.injector },
    );
    if (choosesOnly) effect(() => this.chooseOnly(field, options.value()), { injector: this.injector });
    return options;
  }

  private chooseOnly(field: string, options: readonly Option[]) {
    if (options.length === 1 && isNothing(untracked(this.record)[field]))
      untracked(() => this.entry.fill({ record: { [field]: options[0].id } }));
  }

  private async checkEarly(isTold: boolean) {
    const { early = '', missing } = this.of();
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
    const { incomplete } = this.of();
    const photos = await this.photosTaken();
    if (!photos) return this.position.stay();
    const fields = this.fields();
    const typed = fields ? fields.complete() : this.record();
    this.asked.set(true);
    const isComplete = typed && !this.missingPhotos().length;
    const entered = { ...(typed ?? this.record()), ...photos };
    const agreed = isComplete ? await this.agreed(entered) : { form: this.of(), record: entered };
    if (!agreed) return;
    const { form, record } = agreed;
    const why = await this.cover.before(async () => form.missing?.(record));
    this.messages.toast(why, 4000);
    const [photo] = this.missingPhotos();
    if (!isComplete) this.messages.toast(incomplete ?? (typed && photo), 4000);
    if (typed && photo) this.photoField()?.nativeElement.scrollIntoView({ block: 'center' });
    if (!isComplete || why) return;
    if (this.of().place && !this.chosenPlace())
      return this.placeField()?.nativeElement.scrollIntoView({ block: 'center' });
    if (this.isBlank(typed)) return this.messages.toast(this.nothing(), 4000);
    if (!(await this.mayLackPlaces(record))) return;
    const at = await this.placeOfRecord(tapped);
    if (!at) return;
    const isSampled = at.time && form.named;
    const sample = isSampled ? await this.cover.before(() => this.followed.sampleOf(at as Fix)) : undefined;
    const [rte, body] = form.request(record, { owner: this.owner(), at, sample });
    const { done, says, failed = 'This could not be saved.', unexplained, refusals, alert } = this.of();
    const texts = { done, says, failed, unexplained, refusals, alert, ms: this.of().ms ?? 4000 };
    const unsure = () => this.doubted.emit();
    const { after, missingData: missing } = this.of();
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

  /** Whether the user sends it without a place that a photo should have brought. */
  private async mayLackPlaces(record: Values) {
    const lost = this.spots().filter(({ lat }) => isNothing(record[lat]));
    if (!lost.length) return true;
    const photos = lost.map(({ caption }) => caption).join(', ');
    const why = `Where the photo was taken could not be found: ${photos}. A new photo looks again.`;
    return this.messages.confirm('Send it without its place?', why, 'Send without');
  }

  private async placeOfRecord(tapped: Fix | undefined): Promise<Partial<Fix> | undefined> {
    const { here, nowhere } = this.of();
    if (!here) return {};
    return nowhere ? this.position.required(nowhere, tapped) : this.position.settled(tapped);
  }

  /**
   * The record as it goes out: what the user has changed, over what the server has by now. Undefined when that isn't
   * known, or the user doesn't want to go on.
   */
  private async agreed(entered: Values) {
    const form = this.of();
    if (!form.anew) return { form, record: entered };
    let now: RecordForm | null | undefined;
    const before = form.record ?? {};
    const sent = this.entry.doubt()?.typed?.['record'] as Values | undefined;
    const record = await this.looks.overNow({
      before,
      changes: changesIn(entered, before, sent),
      sent,
      read: async () => (now = await form.anew!()) && (now.record ?? {}),
      said: (keys, theirs) => this.said(keys, theirs),
    });
    // What was typed in fields that no longer belong to it.
    const gone = Object.keys(this.record()).filter((key) => !(key in entered));
    return (
      record && {
        form: now!,
        record: { ...record, ...Object.fromEntries(gone.map((key) => [key, undefined])) },
      }
    );
  }

  /** Values of a record by their names. */
  private said(keys: readonly string[], record: Values): string {
    const { fields = [], photos = [], places = [], album } = this.of();
    const rows = rowsOf(
      fields.filter(({ key }) => keys.includes(key)),
      record,
      this.choices(),
    ).map(([label, value]) => `${label}: ${value ?? '–'}`);
    const others = [
      ...photos.filter(({ photo }) => keys.includes(photo)).map(({ caption }) => caption),
      ...places.filter(({ lat, lng }) => keys.includes(lat) || keys.includes(lng)).map(({ name }) => name),
      ...(album && keys.includes(album.photos) ? [album.label] : []),
    ];
    return [...rows, ...others].join(', ');
  }

  /** How the form finds out whether it has arrived: as a row of its list, or in the record that it changes. */
  private look(): Look | undefined {
    const { anew, listed, look } = this.of();
    if (look) return look(this.looks);
    if (anew) return { find: async (sent) => this.isChanged(sent, await anew()) };
    return listed && this.looks.forNew(() => listed(this.owner()));
  }

  private isChanged({ typed, photos }: Sent, now: RecordForm | null | undefined): Found {
    if (!now) return undefined;
    const record = now.record ?? {};
    const changes = Object.entries((typed?.['record'] ?? {}) as Values);
    // Of a photo that travels inside the record nothing can be told.
    if (!changes.length && !photos.length) return undefined;
    const isThere =
      changes.every(([key, value]) => sameValue(record[key], value)) &&
      photos.every((url) => namesAny(record, [url]));
    return isThere && { data: {} };
  }

  private async goOn(record: Values, id?: number) {
    const { repeats, next, keeps = [] } = this.of();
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
      if (this.entry.unsure()) this.messages.toast(this.of().done, 4000, { outcome: 'success' });
      this.entry.close();
    });
  }

  protected async cancel(done: string) {
    const isUnsure = this.entry.unsure();
    await this.modals.close(undefined, 'cancel');
    if (this.entry.closed() && !isUnsure) this.messages.toast(done, 2000);
  }

  private isBlank(record: Values): boolean {
    const { fields = [], places = [] } = this.of();
    const keys = [...fields.map(({ key }) => key), ...places.map(({ lat }) => lat)];
    return !this.photos.all().length && keys.every((key) => isNothing(record[key]));
  }

  private nothing(): string {
    const photo = (this.of().album || this.captions().length) && 'take a photo';
    const ways = [this.of().fields?.length && 'fill in the fields', photo].filter(Boolean);
    return `Nothing is entered yet: ${ways.join(' or ')}.`;
  }

  /** What the record keeps of them; undefined when one isn't uploaded yet, and the user knows it. */
  private async photosTaken(): Promise<Values | undefined> {
    const { album, photoAs = ({ url }) => url } = this.of();
    const taken = await this.photos.settled(album ? undefined : this.captions());
    if (taken && album) return { [album.photos]: taken.map(photoAs) };
    return taken?.reduce((all, photo) => {
      const slot = this.slots().find(({ caption }) => caption === photo.slot)!;
      return { ...all, [slot.photo]: photoAs(photo), ...this.placeOf(slot, photo.at) };
    }, {});
  }

  /** Where the photo was taken; a pin that the user has moved stays where it is. */
  private placeOf({ lat, lng }: PhotoSlot, at?: Point): Values {
    const before = this.of().record ?? {};
    if (!at || !lat || !lng || this.record()[lat] !== before[lat]) return {};
    return { [lat]: at.lat, [lng]: at.lng };
  }
}
