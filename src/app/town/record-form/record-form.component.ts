import {
  Component,
  ElementRef,
  Injector,
  OnInit,
  afterNextRender,
  booleanAttribute,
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
import { Records } from '@app/providers/records/records';
import { Messages } from '@app/providers/messages';
import { CurrentSecretariat } from '@app/providers/api-service/svm-in-use';
import { LoadingOverlay } from '@app/providers/loading-overlay';
import { DraftForm } from '@app/providers/forms/draft-form';
import { Fix } from '@app/providers/device/position';
import { LocationFetchService } from '@app/providers/position/location-fetch.service';
import { Point, pointOf } from '@app/providers/position/point';
import { Screens } from '@app/providers/screens/screens';
import { FormLocation } from '@app/providers/position/form-location';
import { BLOCKS } from '@app/ui/blocks';
import { Values, isNothing } from '@app/ui/fields/fields';
import { FieldsComponent } from '@app/ui/fields/fields.component';
import { Modals } from '@app/ui/page/modals';
import { PageComponent } from '@app/ui/page/page.component';
import { PhotoFieldComponent } from '../photos/photo-field.component';
import { FormPhotos } from './form-photos';
import { emptyFormMessage, isForOneDay } from './empty-form';
import { FormDay } from './form-day';
import { ListedOptions } from './listed-options';
import { SavableForm, RecordForm } from './record-form';
import { describeValues, sharedRecordOf, withoutLacking } from './shared-form';

/** Once the user can see that the form is saved, a second tap on "Save" is ignored for this many milliseconds. */
const IGNORE_TAP_MS = 1300;

/** Shows a `RecordForm` and sends it. Then closes the modal with the saved record, or goes back. */
@Component({
  selector: 'app-record-form',
  imports: [BLOCKS, PhotoFieldComponent],
  templateUrl: './record-form.component.html',
  styleUrl: './record-form.component.css',
})
export class RecordFormComponent implements OnInit {
  private readonly overlay = inject(LoadingOverlay);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef);
  private readonly injector = inject(Injector);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);
  private readonly records = inject(Records);
  private readonly screens = inject(Screens);
  private readonly followed = inject(LocationFetchService);
  private readonly ownerInUse = inject(CurrentSecretariat).owner;

  readonly form = model.required<SavableForm>();
  readonly back = input<string>();
  /** Where the back button leads if no screen was open before this one. */
  readonly defaultBack = input<string>();
  /** Returns the address to open once a new record is saved. */
  readonly next = input<(id: string) => string>();
  /** Whether the user can leave a half-filled form, and finish it later that day. */
  readonly stays = input(false, { transform: booleanAttribute });
  private readonly owner = computed(() => this.form().owner ?? this.ownerInUse());
  /** Emits the saved record if the form stays open for another one. */
  readonly saved = output<Values>();
  /** Emits if nobody can tell whether the record is saved. Reload the lists that may show it. */
  readonly unconfirmed = output();
  /** Emits the location of the latest photo. */
  readonly located = output<Point | undefined>();

  readonly record = signal<Values>({});
  readonly photos = new FormPhotos(this.form, this.record);
  readonly position = new FormLocation(() => this.form().userLocation?.mode);
  private readonly day: FormDay = new FormDay(
    this.form,
    () => this.draftForm.unsaved() && isForOneDay(this.form(), this.record(), this.photos),
  );
  readonly draftForm = new DraftForm(
    // A read-only form (without a button) has another name, so that it never restores a draft.
    () => (this.form().submitLabel ? '' : 'done ') + this.form().name,
    { record: this.record, photos: this.photos.taken, position: this.position, day: this.day },
    {
      stays: () => this.stays() && this.day.isToday(),
      whose: () => this.form().owner?.svm_id,
      arrivalCheck: (checks) => {
        const { recordList, arrivalCheck } = this.form();
        return arrivalCheck?.() ?? (recordList && checks.forNew(() => recordList(this.owner())));
      },
      shared: () => this.shared(),
      replaced: () => this.photos.replaced(),
      describe: (touched) => {
        const [[label, value] = []] = this.about();
        const { subheading, reread, fields = [] } = this.form();
        const recordName = subheading ?? (value && `${label}: ${value}`);
        // If the record has no name, the first field identifies it.
        const firstField = reread && !recordName ? fields.slice(0, 1).map(({ key }) => key) : [];
        const choices = this.options()?.choices() ?? {};
        const enteredText = describeValues(this.form(), choices, [...firstField, ...touched], this.record());
        return [recordName, enteredText, ...this.photos.names()].filter(Boolean).join(', ');
      },
    },
  );
  private readonly shared = computed(() => {
    const form = this.form();
    return form.reread && sharedRecordOf(form, () => this.options()!.choices());
  });
  /** Whether the user has tried to send the form. Only then does it report missing photos. */
  readonly asked = signal(false);

  protected readonly about = computed(() => this.form().about?.(this.record()) ?? []);
  protected readonly places = computed(() =>
    (this.form().movablePins ?? []).flatMap((place) => {
      const at = pointOf({ lat: this.record()[place.lat], lng: this.record()[place.lng] });
      return at ? [{ ...place, at }] : [];
    }),
  );
  protected readonly options = signal<ListedOptions | undefined>(undefined);
  private readonly fields = viewChild(FieldsComponent);
  private readonly page = viewChild.required(PageComponent);
  private savedAt = -Infinity;
  private saving?: Promise<void>;

  constructor() {
    effect(() => {
      const { record } = this.form();
      if (record) untracked(() => this.draftForm.fill({ record }));
    });
    effect(() => this.located.emit(this.photos.lastPlace()));
    effect(() => {
      const [{ onChange }, record] = [this.form(), this.record()];
      untracked(() => onChange?.(record));
    });
    effect(() => {
      const [{ fields = [], clearsHiddenValues }, record] = [this.form(), this.record()];
      if (!clearsHiddenValues) return;
      const hidden = fields.filter(
        (it) => it.isVisible && !it.isVisible(record) && !isNothing(record[it.key]),
      );
      const photos = this.photos.others();
      untracked(() => {
        if (hidden.length) this.put(Object.fromEntries(hidden.map(({ key }) => [key, ''])));
        for (const photo of photos) this.photos.taken.remove(photo);
      });
    });
  }

  ngOnInit() {
    const fill = (record: Values) => this.draftForm.fill({ record });
    const listed = () =>
      new ListedOptions(this.form().optionLists ?? [], this.record, fill, this.form().currentOptions);
    this.options.set(runInInjectionContext(this.injector, listed));
  }

  /** Sets values of the record, as if the user had entered them. */
  put(values: Values) {
    this.record.update((record) => ({ ...record, ...values }));
  }

  protected move({ lat, lng }: { lat: string; lng: string }, to: Point) {
    this.put({ [lat]: to.lat, [lng]: to.lng });
  }

  protected save() {
    const isSaved = performance.now() - this.savedAt < IGNORE_TAP_MS && !this.draftForm.unsaved();
    if (isSaved || this.draftForm.closed()) return;
    this.saving ??= this.saveOnce().finally(() => (this.saving = undefined));
  }

  private async saveOnce() {
    const tappedAt = this.followed.stillAt();
    const photos = await this.photos.readyToSend();
    if (!photos) return this.position.stay();
    const entered = await this.complete(photos);
    if (!entered) return;
    const form = this.form();
    const { texts, afterSave } = form;
    const sendOptions = {
      failed: 'This could not be saved.',
      ms: 4000,
      ...texts,
      expectedReply: texts?.noReplyData ? (true as const) : undefined,
      sender: this.draftForm,
      keepsFormOpen: !!afterSave,
      onUnconfirmed: () => this.unconfirmed.emit(),
    };
    let sentRecord = entered;
    const prepare = (latestForm: RecordForm, values: Values) => {
      sentRecord = values;
      return this.prepare(latestForm, values, tappedAt);
    };
    const shared = this.shared();
    const sent: { data: { insertId?: number } | null } | undefined = shared
      ? await this.records.change({
          ...sendOptions,
          record: shared,
          newValues: { ...entered, ...this.hiddenValues(entered), ...form.action?.newValues },
          action: form.action,
          onKeepTheirs: (theirs) => this.goOn(theirs),
          request: (now, agreed) => prepare({ ...form, ...now }, withoutLacking(agreed, now)),
        })
      : await this.records.add({
          ...sendOptions,
          parent: form.parent ?? 'none',
          request: () => prepare(form, entered),
        });
    if (!sent) return;
    if (afterSave) {
      this.draftForm.close();
      afterSave(photos);
    }
    await this.goOn(sentRecord, sent.data?.insertId);
  }

  /** Sets the values of hidden fields to undefined, so that the request leaves them out. */
  private hiddenValues(entered: Values): Values {
    const keys = Object.keys(this.record()).filter((key) => !(key in entered));
    return Object.fromEntries(keys.map((key) => [key, undefined]));
  }

  /** Returns what the user has entered. If something is missing, tells them and returns undefined. */
  private async complete(photos: Values): Promise<Values | undefined> {
    const fields = this.fields();
    const typed = fields ? fields.complete() : this.record();
    this.asked.set(true);
    const [photo] = this.photos.missing();
    const entered = { ...(typed ?? this.record()), ...photos };
    const { incomplete, missingMs = 4000, dismiss } = this.form().texts ?? {};
    if (!typed || photo) {
      const why = this.form().whyIncomplete?.(entered) || (typed ? photo : incomplete);
      this.messages.toast(why, missingMs, { dismiss });
      if (typed) this.showMissing();
      return undefined;
    }
    const blank = emptyFormMessage(this.form(), typed, this.photos);
    this.messages.toast(blank, 4000, { dismiss });
    return !blank && !this.isMissing(this.form(), entered) && (await this.day.readyToSend())
      ? entered
      : undefined;
  }

  private isMissing({ whyIncomplete, texts }: RecordForm, record: Values) {
    const why = whyIncomplete?.(record);
    this.messages.toast(why, texts?.missingMs ?? 4000, { dismiss: texts?.dismiss });
    if (why === '') this.showMissing();
    return why !== undefined;
  }

  /** Does the last checks and returns the request; undefined if it can't be sent. */
  private async prepare(form: RecordForm, record: Values, tappedAt?: Fix) {
    if (this.isMissing(form, record)) return undefined;
    const needed = form.requiredList?.(record);
    if (needed && !(await this.overlay.ensureLoaded(this.draftForm, needed))) return undefined;
    const why = await this.overlay.beforeSending(async () => form.whyRefused?.(record), this.draftForm);
    if (why) return void this.messages.tell('Error', why, 'OK');
    if (!(await this.photos.mayLackPlaces(record))) return undefined;
    const at = await this.locationFor(form, tappedAt);
    if (!at) return undefined;
    const isSampled = at.time && form.userLocation?.needsArea;
    const sample = isSampled
      ? await this.overlay.beforeSending(() => this.followed.sampleOf(at as Fix), this.draftForm)
      : undefined;
    return form.request(record, { owner: this.owner(), location: at, locationSample: sample });
  }

  private showMissing() {
    const read = () =>
      this.host.nativeElement.querySelector('.app-error')?.scrollIntoView({ block: 'center' });
    afterNextRender({ read }, { injector: this.injector });
  }

  private async locationFor(
    { userLocation, texts }: RecordForm,
    tappedAt?: Fix,
  ): Promise<Partial<Fix> | undefined> {
    if (!userLocation) return {};
    if (!userLocation.required) return this.position.readyToSend(tappedAt);
    return this.position.required(userLocation.required, {
      tapped: tappedAt,
      ms: texts?.missingMs,
      dismiss: texts?.dismiss,
    });
  }

  private async goOn(record: Values, id?: number) {
    const { valuesKeptForNext } = this.form();
    if (valuesKeptForNext) {
      // A slow phone may take longer than `IGNORE_TAP_MS` to show it.
      this.savedAt = Infinity;
      this.messages.shown().finally(() => (this.savedAt = performance.now()));
      this.draftForm.reset();
      this.draftForm.fill({ record: Object.fromEntries(valuesKeptForNext.map((key) => [key, record[key]])) });
      this.asked.set(false);
      this.saved.emit(record);
      await this.page().toTop();
    } else if (this.next() && id) {
      await this.screens.open(this.next()!(`${id}`), undefined, { replaceUrl: true });
    } else if (this.back()) {
      await this.screens.navigateBack(this.back()!);
    } else {
      await this.modals.close(record);
    }
  }
}
