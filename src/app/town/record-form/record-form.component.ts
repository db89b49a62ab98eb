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
import { CurrentSecretariat } from '@app/providers/api-service/current-secretariat';
import { LoadingOverlay } from '@app/providers/loading-overlay';
import { DraftForm } from '@app/providers/forms/draft-form';
import { Fix } from '@app/providers/device/position';
import { LocationFetchService } from '@app/providers/position/location-fetch.service';
import { Point, pointOf } from '@app/providers/position/point';
import { Screens } from '@app/providers/screens/screens';
import { FormLocation } from '@app/providers/position/form-location';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Values, isBlank } from '@app/ui/fields/fields';
import { FieldsComponent } from '@app/ui/fields/fields.component';
import { Modals } from '@app/ui/page/modals';
import { PageComponent } from '@app/ui/page/page.component';
import { PhotoFieldComponent } from '../photos/photo-field.component';
import { FormPhotos } from './form-photos';
import { emptyFormMessage, hasInputForOneDay } from './empty-form';
import { FormDay } from './form-day';
import { FieldOptions } from './field-options';
import { SavableForm, RecordForm } from './record-form';
import { describeValues, sharedRecordOf, omitAddedNulls } from './shared-form';

/** Once the user can see that the form is saved, a second tap on "Save" is ignored for this many milliseconds. */
const IGNORE_TAP_MS = 1300;

/** Shows a `RecordForm` and sends it. Then closes the modal with the saved record, or goes back. */
@Component({
  selector: 'app-record-form',
  imports: [UI_COMPONENTS, PhotoFieldComponent],
  templateUrl: './record-form.component.html',
  styleUrl: './record-form.component.css',
})
export class RecordFormComponent implements OnInit {
  private readonly overlay = inject(LoadingOverlay);
  private readonly hostElement = inject<ElementRef<HTMLElement>>(ElementRef);
  private readonly injector = inject(Injector);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);
  private readonly records = inject(Records);
  private readonly screens = inject(Screens);
  private readonly locationTracker = inject(LocationFetchService);
  private readonly currentOwner = inject(CurrentSecretariat).recordOwner;

  readonly form = model.required<SavableForm>();
  readonly back = input<string>();
  /** Where the back button leads if no screen was open before this one. */
  readonly defaultBack = input<string>();
  /** Returns the address to open once a new record is saved. */
  readonly next = input<(id: string) => string>();
  /** Whether the user can leave a half-filled form, and finish it later that day. */
  readonly keepsDraft = input(false, { transform: booleanAttribute });
  private readonly owner = computed(() => this.form().owner ?? this.currentOwner());
  /** Emits the saved record if the form stays open for another one. */
  readonly saved = output<Values>();
  /** Emits if nobody can tell whether the record is saved. Reload the lists that may show it. */
  readonly saveUnconfirmed = output();
  /** Emits the location of the latest photo. */
  readonly photoLocated = output<Point | undefined>();

  readonly record = signal<Values>({});
  readonly formPhotos = new FormPhotos(this.form, this.record);
  readonly formLocation = new FormLocation(() => this.form().userLocation?.mode);
  private readonly formDay: FormDay = new FormDay(
    this.form,
    () =>
      this.draftForm.hasUnsavedChanges() && hasInputForOneDay(this.form(), this.record(), this.formPhotos),
  );
  readonly draftForm = new DraftForm(
    // A read-only form (without a button) has another name, so that it never restores a draft.
    () => (this.form().submitLabel ? '' : 'done ') + this.form().name,
    { record: this.record, photos: this.formPhotos.photos, position: this.formLocation, day: this.formDay },
    {
      keepsDraft: () => this.keepsDraft() && this.formDay.isToday(),
      draftOwner: () => this.form().owner?.svm_id,
      arrivalCheck: (checks) => {
        const { listWithNewRecord, arrivalCheck } = this.form();
        return (
          arrivalCheck?.() ??
          (listWithNewRecord && checks.forNewRecord(() => listWithNewRecord(this.owner())))
        );
      },
      sharedRecord: () => this.sharedRecord(),
      additionalChangedKeys: () => this.formPhotos.replacedPhotoKeys(),
      describe: (changedKeys) => {
        const [[label, value] = []] = this.about();
        const { subheading, reread, fields = [] } = this.form();
        const recordName = subheading ?? (value && `${label}: ${value}`);
        // If the record has no name, the first field identifies it.
        const firstField = reread && !recordName ? fields.slice(0, 1).map(({ key }) => key) : [];
        const choices = this.fieldOptions()?.optionsByKey() ?? {};
        const enteredText = describeValues(
          this.form(),
          choices,
          [...firstField, ...changedKeys],
          this.record(),
        );
        return [recordName, enteredText, ...this.formPhotos.captionsOfNewPhotos()].filter(Boolean).join(', ');
      },
    },
  );
  private readonly sharedRecord = computed(() => {
    const form = this.form();
    return form.reread && sharedRecordOf(form, () => this.fieldOptions()!.optionsByKey());
  });
  /** Whether the user has tried to send the form. Only then does it report missing photos. */
  readonly showsErrors = signal(false);

  protected readonly about = computed(() => this.form().about?.(this.record()) ?? []);
  protected readonly movablePins = computed(() =>
    (this.form().movablePins ?? []).flatMap((pin) => {
      const point = pointOf({ lat: this.record()[pin.lat], lng: this.record()[pin.lng] });
      return point ? [{ ...pin, point }] : [];
    }),
  );
  protected readonly fieldOptions = signal<FieldOptions | undefined>(undefined);
  private readonly fieldsComponent = viewChild(FieldsComponent);
  private readonly page = viewChild.required(PageComponent);
  private savedAt = -Infinity;
  private pendingSave?: Promise<void>;

  constructor() {
    effect(() => {
      const { record } = this.form();
      if (record) untracked(() => this.draftForm.fill({ record }));
    });
    effect(() => this.photoLocated.emit(this.formPhotos.latestLocation()));
    effect(() => {
      const [{ onChange }, record] = [this.form(), this.record()];
      untracked(() => onChange?.(record));
    });
    effect(() => {
      const [{ fields = [], clearsHiddenValues }, record] = [this.form(), this.record()];
      if (!clearsHiddenValues) return;
      const hidden = fields.filter((it) => it.isVisible && !it.isVisible(record) && !isBlank(record[it.key]));
      const photosNoLongerNeeded = this.formPhotos.photosNoLongerNeeded();
      untracked(() => {
        if (hidden.length) this.setValues(Object.fromEntries(hidden.map(({ key }) => [key, ''])));
        for (const photo of photosNoLongerNeeded) this.formPhotos.photos.remove(photo);
      });
    });
  }

  ngOnInit() {
    const fill = (record: Values) => this.draftForm.fill({ record });
    const createOptions = () =>
      new FieldOptions(this.form().optionLists ?? [], this.record, fill, this.form().currentOptions);
    this.fieldOptions.set(runInInjectionContext(this.injector, createOptions));
  }

  /** Sets values of the record, as if the user had entered them. */
  setValues(values: Values) {
    this.record.update((record) => ({ ...record, ...values }));
  }

  protected movePin({ lat, lng }: { lat: string; lng: string }, point: Point) {
    this.setValues({ [lat]: point.lat, [lng]: point.lng });
  }

  protected save() {
    const isSaved = performance.now() - this.savedAt < IGNORE_TAP_MS && !this.draftForm.hasUnsavedChanges();
    if (isSaved || this.draftForm.isClosed()) return;
    this.pendingSave ??= this.saveOnce().finally(() => (this.pendingSave = undefined));
  }

  private async saveOnce() {
    const tapLocation = this.locationTracker.recentLocation();
    const photoValues = await this.formPhotos.prepareToSend();
    if (!photoValues) return this.formLocation.keepLocation();
    const enteredValues = await this.collectEnteredValues(photoValues);
    if (!enteredValues) return;
    const form = this.form();
    const { texts, afterSave } = form;
    const sendOptions = {
      failed: 'This could not be saved.',
      messageMs: 4000,
      ...texts,
      requiredReplyData: texts?.missingDataText ? (true as const) : undefined,
      sender: this.draftForm,
      keepsFormOpen: !!afterSave,
      onUnconfirmed: () => this.saveUnconfirmed.emit(),
    };
    let sentRecord = enteredValues;
    const buildRequest = (latestForm: RecordForm, values: Values) => {
      sentRecord = values;
      return this.createRequest(latestForm, values, tapLocation);
    };
    const sharedRecord = this.sharedRecord();
    const sent: { data: { insertId?: number } | null } | undefined = sharedRecord
      ? await this.records.change({
          ...sendOptions,
          record: sharedRecord,
          newValues: {
            ...enteredValues,
            ...this.omitHiddenValues(enteredValues),
            ...form.action?.newValues,
          },
          action: form.action,
          onKeepTheirs: (theirRecord) => this.resetOrLeave(theirRecord),
          request: (latestForm, mergedValues) =>
            buildRequest({ ...form, ...latestForm }, omitAddedNulls(mergedValues, latestForm)),
        })
      : await this.records.add({
          ...sendOptions,
          parent: form.parent ?? 'none',
          request: () => buildRequest(form, enteredValues),
        });
    if (!sent) return;
    if (afterSave) {
      this.draftForm.close();
      afterSave(photoValues);
    }
    await this.resetOrLeave(sentRecord, sent.data?.insertId);
  }

  /** Sets the values of hidden fields to undefined, so that the request leaves them out. */
  private omitHiddenValues(enteredValues: Values): Values {
    const keys = Object.keys(this.record()).filter((key) => !(key in enteredValues));
    return Object.fromEntries(keys.map((key) => [key, undefined]));
  }

  /** Returns what the user has entered. If something is missing, tells them and returns undefined. */
  private async collectEnteredValues(photoValues: Values): Promise<Values | undefined> {
    const fieldsComponent = this.fieldsComponent();
    const fieldValues = fieldsComponent ? fieldsComponent.complete() : this.record();
    this.showsErrors.set(true);
    const [missingPhotoText] = this.formPhotos.missingPhotoTexts();
    const enteredValues = { ...(fieldValues ?? this.record()), ...photoValues };
    const { incomplete, missingMessageMs = 4000, hasDismissButton } = this.form().texts ?? {};
    if (!fieldValues || missingPhotoText) {
      const why =
        this.form().findIncompleteReason?.(enteredValues) || (fieldValues ? missingPhotoText : incomplete);
      this.messages.toast(why, missingMessageMs, { hasDismissButton });
      if (fieldValues) this.scrollToFirstError();
      return undefined;
    }
    const emptyMessage = emptyFormMessage(this.form(), fieldValues, this.formPhotos);
    this.messages.toast(emptyMessage, 4000, { hasDismissButton });
    return !emptyMessage &&
      !this.reportIncomplete(this.form(), enteredValues) &&
      (await this.formDay.prepareToSend())
      ? enteredValues
      : undefined;
  }

  private reportIncomplete({ findIncompleteReason, texts }: RecordForm, record: Values) {
    const why = findIncompleteReason?.(record);
    this.messages.toast(why, texts?.missingMessageMs ?? 4000, { hasDismissButton: texts?.hasDismissButton });
    if (why === '') this.scrollToFirstError();
    return why !== undefined;
  }

  /** Does the last checks and returns the request; undefined if it can't be sent. */
  private async createRequest(form: RecordForm, record: Values, tapLocation?: Fix) {
    if (this.reportIncomplete(form, record)) return undefined;
    const requiredList = form.requiredList?.(record);
    if (requiredList && !(await this.overlay.ensureLoaded(this.draftForm, requiredList))) return undefined;
    const why = await this.overlay.waitBeforeSending(
      async () => form.findRefusalReason?.(record),
      this.draftForm,
    );
    if (why) return void this.messages.showAlert('Error', why, 'OK');
    if (!(await this.formPhotos.confirmMissingLocations(record))) return undefined;
    const location = await this.findUserLocation(form, tapLocation);
    if (!location) return undefined;
    const needsNames = location.time && form.userLocation?.needsArea;
    const namedLocation = needsNames
      ? await this.overlay.waitBeforeSending(
          () => this.locationTracker.lookUpPlaceNames(location as Fix),
          this.draftForm,
        )
      : undefined;
    return form.request(record, { owner: this.owner(), location, namedLocation });
  }

  private scrollToFirstError() {
    const read = () =>
      this.hostElement.nativeElement.querySelector('.app-error')?.scrollIntoView({ block: 'center' });
    afterNextRender({ read }, { injector: this.injector });
  }

  private async findUserLocation(
    { userLocation, texts }: RecordForm,
    tapLocation?: Fix,
  ): Promise<Partial<Fix> | undefined> {
    if (!userLocation) return {};
    if (!userLocation.required) return this.formLocation.prepareToSend(tapLocation);
    return this.formLocation.getRequired(userLocation.required, {
      tapLocation,
      ms: texts?.missingMessageMs,
      hasDismissButton: texts?.hasDismissButton,
    });
  }

  private async resetOrLeave(record: Values, id?: number) {
    const { keysKeptForNextRecord } = this.form();
    if (keysKeptForNextRecord) {
      // A slow phone may take longer than `IGNORE_TAP_MS` to show it.
      this.savedAt = Infinity;
      this.messages.whenLastResultShown().finally(() => (this.savedAt = performance.now()));
      this.draftForm.reset();
      this.draftForm.fill({
        record: Object.fromEntries(keysKeptForNextRecord.map((key) => [key, record[key]])),
      });
      this.showsErrors.set(false);
      this.saved.emit(record);
      await this.page().scrollToTop();
    } else if (this.next() && id) {
      await this.screens.open(this.next()!(`${id}`), undefined, { replaceUrl: true });
    } else if (this.back()) {
      await this.screens.navigateBack(this.back()!);
    } else {
      await this.modals.close(record);
    }
  }
}
