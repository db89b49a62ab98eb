import {
  Component,
  computed,
  effect,
  inject,
  input,
  linkedSignal,
  signal,
  untracked,
  viewChild,
  viewChildren,
} from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Messages } from '@app/providers/messages';
import { Records } from '@app/providers/records/records';
import { route } from '@app/providers/api-service/route';
import { DraftForm } from '@app/providers/forms/draft-form';
import type { SentRequest } from '@app/providers/records/sent-request';
import { SharedRecord } from '@app/providers/records/shared-record';
import { Loadable } from '@app/providers/loadable';
import { Screens } from '@app/providers/screens/screens';
import { FormLocation } from '@app/providers/position/form-location';
import { PhotoFieldComponent } from '@app/town/photos/photo-field.component';
import { Photos } from '@app/town/photos/photos';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { OptionsByKey, Field, MAX, Values, numericFieldKeys, toLabelRows } from '@app/ui/fields/fields';
import { FieldsComponent } from '@app/ui/fields/fields.component';
import { AssessmentReply, assessmentRoute, unwrapAssessment, rereadAssessment } from './assessments';
import { Assessment, AssessmentRow } from './assessments.records';
import {
  OptionLists,
  VALUE_GROUPS,
  FormValues,
  createNewAssessment,
  matchStoredOwnersToForm,
  findChanges,
  clearMissingOptions,
  updateDependentFields,
  markRemovedAsNull,
  toFormValues,
  toMergeValues,
  assignSentOwnerKeys,
  fromMergeValues,
} from './form-values';
import { ownersIn, describeOwnerChanges, restoreAadhaarNumbers } from './owners';
import { OwnersComponent } from './owners.component';

const ADDRESS_FIELDS: readonly Field[] = [
  { key: 'asmnt_nu', label: 'Assessment Number' },
  { key: 'asmnt_usg_id', label: 'Usage Type', kind: 'choice', required: 'Usage type is required' },
  { key: 'asmnt_wrd_id', label: 'Ward', kind: 'choice', required: 'Ward is required' },
  { key: 'asmnt_blck_id', label: 'Block', kind: 'choice', required: 'Block is required' },
  { key: 'asmnt_lclty_id', label: 'Locality', kind: 'choice', required: 'Locality is required' },
  { key: 'asmnt_admn_wrd_id', label: 'Admin Ward', kind: 'choice', required: 'Admin Ward is required' },
  { key: 'adrs_txt', label: 'Address', kind: 'lines', required: 'Address is required' },
  { key: 'hs_nu', label: 'House Number', required: 'House number is required' },
  {
    key: 'flr_ct',
    label: 'Floor Count',
    kind: 'count',
    max: MAX.floors,
    required: 'Floor count is required',
  },
];
const SIZE_FIELDS: readonly Field[] = [
  { key: 'site_extnt_ct', label: 'Site Extent (sq.m)', kind: 'number', required: 'Site extent is required' },
  { key: 'plnth_ara_ct', label: 'Plinth Area (sq.m)', kind: 'number', required: 'Plinth area is required' },
];

const ASSESSMENT_FIELDS = [...ADDRESS_FIELDS, ...SIZE_FIELDS];

const toOptionLists = (data: OptionLists[keyof OptionLists][] | null): OptionLists | null => {
  if (!Array.isArray(data) || data.length < 5) return null;
  const [usage, wrd_lst, blck_lst, lclty_lst, admn_wrd_lst] = data.map((list) => list ?? []);
  return { usage, wrd_lst, blck_lst, lclty_lst, admn_wrd_lst };
};

const NO_CHANGES_MESSAGE = 'No changes to update';
const LOCATION_DENIED_MESSAGE = 'Not saved: allow the location or switch it on, then save again.';
const LOCATION_NOT_FOUND_MESSAGE = 'Not saved: your location was not found. Save again, outside if you can.';

/** The form for adding or changing a property. */
@Component({
  selector: 'app-add-assessment',
  imports: [UI_COMPONENTS, OwnersComponent, PhotoFieldComponent],
  template: `
    <app-page
      [heading]="id() ? 'Edit Assessment' : 'Add Assessment'"
      [subheading]="id() ? 'Update property assessment details' : 'Create new property assessment'"
      [defaultBack]="back()"
      [draftForm]="draftForm"
      (entered)="load()"
    >
      <app-load-state [loadable]="optionLists" retryLabel="Retry" empty="Invalid form fields data structure">
        <ion-button ifEmpty (click)="load()">Retry</ion-button>
        @if (optionLists.value()?.usage?.length === 0) {
          <app-empty-state text="Form fields data is empty or not properly loaded. Please retry.">
            <ion-button (click)="load()">Reload Data</ion-button>
          </app-empty-state>
        }
        <app-load-state [loadable]="assessment" retryLabel="Retry" empty="This property is not on record.">
          @if (assessment.value()) {
            <app-fields
              [fields]="addressFields"
              [optionsByKey]="optionsByKey()"
              [storedValues]="storedValues().record"
              [values]="record()"
              (valuesChange)="updateFields($event)"
            />
            <h2 class="app-heading">Property Images</h2>
            <app-photo-field [photos]="photos" />
            <app-fields
              [fields]="sizeFields"
              [storedValues]="storedValues().record"
              [values]="record()"
              (valuesChange)="updateFields($event)"
            />
            <h2 class="app-heading">Owners</h2>
            <app-owners
              [storedRecord]="storedValues().record"
              [record]="record()"
              (recordChange)="updateOwners($event)"
            />
          }
        </app-load-state>
      </app-load-state>
      @if (optionLists.value() && assessment.value()) {
        <ion-footer>
          @if (id() && !changes() && !draftForm.isUnconfirmed()) {
            <p>No changes detected</p>
          }
          <ion-button class="app-next" expand="block" (click)="save()">
            {{ id() ? 'Update Assessment' : 'Save Assessment' }}
          </ion-button>
        </ion-footer>
      }
    </app-page>
  `,
  styles: `
    ion-footer p {
      text-align: center;
      color: var(--app-ink-soft);
    }
  `,
})
export default class AddAssessmentComponent {
  private readonly api = inject(Api);
  private readonly messages = inject(Messages);
  private readonly records = inject(Records);
  private readonly screens = inject(Screens);

  readonly id = input<string>();
  protected readonly back = computed(() =>
    this.id() ? route`/assessments/details/${this.id()}` : '/assessments',
  );

  protected readonly optionLists = new Loadable<OptionLists | null>(null);
  protected readonly assessment = new Loadable<Assessment | null>(null);
  private readonly loadedValues = computed(() => toFormValues(this.assessment.value() ?? {}));
  /** The last save without a reply. Stays after it is confirmed, or owners would appear twice until the form closes. */
  private readonly lastSentRequest = linkedSignal<SentRequest | undefined, SentRequest | undefined>({
    source: () => this.draftForm.unconfirmedRequest(),
    computation: (unconfirmed, last) => unconfirmed ?? last?.value,
  });
  protected readonly storedValues = computed(() =>
    assignSentOwnerKeys(this.loadedValues(), this.lastSentRequest()),
  );

  protected readonly draftRecord = signal<Values>({});
  protected readonly record = computed(() => {
    const [optionLists, { record: storedRecord }] = [this.optionLists.value(), this.storedValues()];
    const record = restoreAadhaarNumbers(this.draftRecord(), storedRecord);
    return optionLists ? clearMissingOptions(record, optionLists, storedRecord) : record;
  });
  /** Addresses of stored photos that the user has removed. */
  private readonly removedPhotos = signal<readonly string[]>([]);
  protected readonly photos = new Photos({
    isOptional: () => true,
    deleteStoredPhoto: async (url) => {
      this.removedPhotos.update((all) => [...all, url]);
      return true;
    },
  });
  /** Only a new property gets the user's location: stored ones can be edited from anywhere. */
  private readonly formLocation = new FormLocation(() => (this.id() ? undefined : 'once'));
  private readonly sharedAssessment: SharedRecord<FormValues> = {
    seenVersion: () => (this.assessment.value() ? this.storedValues() : undefined),
    reread: async (reader, sent) => {
      const stored = await rereadAssessment(reader, this.id()!);
      const known = { ...this.draftForm.seenRecord.values(), ...this.record() };
      const now = stored && assignSentOwnerKeys(toFormValues(stored, sent?.changedValues), sent);
      return (
        now && matchStoredOwnersToForm(now, known, { ...sent?.changedValues, ...sent?.valuesOfEarlierTries })
      );
    },
    values: toMergeValues,
    valueGroups: VALUE_GROUPS,
    numericKeys: () => ['lat', 'lng', ...numericFieldKeys(ASSESSMENT_FIELDS)],
    describe: (keys, values) => {
      const fields = ASSESSMENT_FIELDS.filter(({ key }) => keys.includes(key));
      const rows = toLabelRows(fields, values, this.optionsByKey()).map(
        ([label, value]) => `${label}: ${value || '–'}`,
      );
      return [...rows, ...describeOwnerChanges(keys, this.draftForm.seenRecord.values(), values)].join(', ');
    },
  };
  protected readonly draftForm: DraftForm = new DraftForm(
    () => `assessment ${this.id() ?? 'new'}`,
    {
      record: this.draftRecord,
      removed: this.removedPhotos,
      photos: this.photos,
      position: this.formLocation,
    },
    {
      arrivalCheck: (checks) =>
        checks.forNewRecord<AssessmentRow>(() => ({
          rte: 'assessments/list',
          idOf: ({ asmnt_id }) => asmnt_id,
          nameOf: (row) => this.describeAssessment(row),
        })),
      sharedRecord: () => (this.id() ? this.sharedAssessment : undefined),
      // The phone stores this text. JSON leaves out the Aadhaar numbers, because their key is a symbol.
      describe: (touched) =>
        this.sharedAssessment.describe(touched, JSON.parse(JSON.stringify(this.record()))),
    },
  );

  protected readonly addressFields = ADDRESS_FIELDS;
  protected readonly sizeFields = SIZE_FIELDS;
  protected readonly optionsByKey = computed((): OptionsByKey => {
    const optionLists = this.optionLists.value();
    if (!optionLists) return {};
    const options = (list: keyof OptionLists, id: string, name: string) =>
      optionLists[list].map((it) => ({ id: `${it[id]}`, name: `${it[name] ?? ''}` }));
    return {
      asmnt_usg_id: options('usage', 'asmnt_usg_id', 'asmnt_usg_nm'),
      asmnt_wrd_id: options('wrd_lst', 'wrd_id', 'wrd_nm'),
      asmnt_blck_id: options('blck_lst', 'blck_id', 'blck_nm'),
      asmnt_lclty_id: options('lclty_lst', 'lclty_id', 'lclty_nm'),
      asmnt_admn_wrd_id: options('admn_wrd_lst', 'wrd_id', 'wrd_nm'),
    };
  });
  private readonly formValues = computed((): FormValues => ({
    record: this.record(),
    photos: this.photos.all().map((photo) => photo.data().url ?? photo.data().image),
  }));
  protected readonly changes = computed(() => {
    const optionLists = this.optionLists.value();
    return optionLists && findChanges(this.storedValues(), this.formValues(), optionLists);
  });
  private readonly fieldGroups = viewChildren(FieldsComponent);
  private readonly ownersGroup = viewChild.required(OwnersComponent);

  constructor() {
    effect(() => {
      const stored = this.loadedValues().photos.filter((url) => !this.removedPhotos().includes(url));
      untracked(() => this.photos.setStoredPhotos(stored.map((url) => ({ url }))));
    });
    let filled: Values = {};
    effect(() => {
      if (!this.id() || !this.assessment.value()) return;
      const { record } = this.storedValues();
      untracked(() => this.draftForm.fill({ record: { ...markRemovedAsNull(record, filled), ...record } }));
      filled = record;
    });
  }

  protected load() {
    this.api.load(this.optionLists, 'assessments/formfields', {
      convert: toOptionLists,
      failed: 'Failed to connect to server',
      showsReason: true,
      failedWithoutReason: 'Failed to load form fields',
    });
    const id = this.id();
    if (!id) return this.assessment.setData({});
    const loading = this.api.load<Assessment | null, AssessmentReply>(this.assessment, this.detailsRoute(), {
      convert: unwrapAssessment,
      failed: 'An error occurred while loading assessment details',
      failedWithoutReason: 'Failed to load assessment details',
    });
    // "Retry" reloads both the lists and the property.
    this.optionLists.reload = this.assessment.reload = () => this.load();
    return loading;
  }

  private detailsRoute() {
    return assessmentRoute(this.id()!);
  }

  private async describeAssessment({ asmnt_id, asmnt_nu, asmnt_usg_nm }: AssessmentRow) {
    const property = await rereadAssessment(this.api.createFreshReader(), asmnt_id!);
    const owners = property?.owners?.map(({ ownr_nm }) => ownr_nm) ?? [];
    return [asmnt_nu, ...owners, asmnt_usg_nm].filter(Boolean).join(', ') || `${asmnt_id}`;
  }

  protected updateFields(values: Values) {
    this.draftRecord.set(updateDependentFields(this.record(), values, this.optionLists.value()!));
  }

  /**
   * Takes over the user's changes of owners. A removed owner may be saved already, if that save got no reply: null marks
   * the removal in the draft. Otherwise the owner would come back after a restart.
   */
  protected updateOwners(values: Values) {
    const sentOwners = ownersIn(this.draftForm.unconfirmedRequest()?.changedValues ?? {});
    this.draftRecord.set({ ...markRemovedAsNull(values, Object.fromEntries(sentOwners)), ...values });
  }

  protected async save() {
    if (!(await this.photos.prepareToSend())) return this.formLocation.keepLocation();
    // Check from the bottom up: the focus ends at the topmost missing value.
    const parts = [this.ownersGroup(), ...this.fieldGroups().toReversed()];
    if (parts.filter((part) => !part.complete()).length) {
      return this.messages.toast('Please fill all required fields correctly', 3000);
    }
    const id = this.id();
    const options = {
      sender: this.draftForm,
      overlayText: `${id ? 'Updating' : 'Saving'} assessment...`,
      failed: `Error ${id ? 'updating' : 'saving'} assessment: Unknown error`,
      failedWithoutReason: `Failed to ${id ? 'update' : 'save'} assessment`,
    };
    const leave = () => this.screens.navigateBack(this.back());
    const unconfirmed = this.draftForm.unconfirmedRequest();
    if (id && !this.changes() && !unconfirmed) return this.messages.toast(NO_CHANGES_MESSAGE, 3000);
    const values = toMergeValues(this.formValues());
    const sent = await (id
      ? this.records.change({
          ...options,
          record: this.sharedAssessment,
          newValues: {
            ...values,
            ...markRemovedAsNull(values, {
              ...this.draftForm.seenRecord.values(),
              ...unconfirmed?.changedValues,
            }),
          },
          request: (now, agreed) => {
            const body = findChanges(now, fromMergeValues(now, agreed), this.optionLists.value()!);
            if (body || unconfirmed) return [route`assessments/update/${id}`, { asmnt_id: id, ...body }];
            this.messages.toast(NO_CHANGES_MESSAGE, 3000);
            return undefined;
          },
          onKeepTheirs: leave,
        })
      : this.records.add({ ...options, parent: 'none', request: () => this.createAddRequest() }));
    if (!sent) return;
    await this.messages.showAlert(
      'Success',
      `Assessment has been ${id ? 'updated' : 'added'} successfully`,
      'OK',
    );
    await leave();
  }

  private async createAddRequest() {
    const location = await this.formLocation.getRequired(LOCATION_DENIED_MESSAGE, {
      notFoundText: LOCATION_NOT_FOUND_MESSAGE,
    });
    if (!location) return undefined;
    const { record, photos } = this.formValues();
    const located = { ...record, lat: location.lat, lng: location.lng };
    return [
      'assessments/addassessment',
      createNewAssessment({ record: located, photos }, this.optionLists.value()!),
    ] as const;
  }
}
