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
import { BLOCKS } from '@app/ui/blocks';
import { Choices, Field, MAX, Values, numbersIn, rowsOf } from '@app/ui/fields/fields';
import { FieldsComponent } from '@app/ui/fields/fields.component';
import { Details, detailsOf, recordIn, recordNow } from './assessments';
import { Assessment, AssessmentRow } from './assessments.records';
import {
  FormFields,
  TOGETHER,
  Typed,
  addition,
  asKnown,
  changesOf,
  choosable,
  followed,
  gone,
  typedOf,
  valuesOf,
  withSentKeys,
  withValues,
} from './changes';
import { ownersIn, saidOfOwners, withNumbers } from './owners';
import { OwnersComponent } from './owners.component';

const PLACE: readonly Field[] = [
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
const SIZE: readonly Field[] = [
  { key: 'site_extnt_ct', label: 'Site Extent (sq.m)', kind: 'number', required: 'Site extent is required' },
  { key: 'plnth_ara_ct', label: 'Plinth Area (sq.m)', kind: 'number', required: 'Plinth area is required' },
];

const FIELDS = [...PLACE, ...SIZE];

const readLists = (data: FormFields[keyof FormFields][] | null): FormFields | null => {
  if (!Array.isArray(data) || data.length < 5) return null;
  const [usage, wrd_lst, blck_lst, lclty_lst, admn_wrd_lst] = data.map((list) => list ?? []);
  return { usage, wrd_lst, blck_lst, lclty_lst, admn_wrd_lst };
};

const NO_CHANGES = 'No changes to update';
const NOT_TOLD = 'Not saved: allow the location or switch it on, then save again.';
const NOT_FOUND = 'Not saved: your location was not found. Save again, outside if you can.';

/** The form for adding or changing a property. */
@Component({
  selector: 'app-add-assessment',
  imports: [BLOCKS, OwnersComponent, PhotoFieldComponent],
  template: `
    <app-page
      [heading]="id() ? 'Edit Assessment' : 'Add Assessment'"
      [subheading]="id() ? 'Update property assessment details' : 'Create new property assessment'"
      [defaultBack]="back()"
      [draftForm]="draftForm"
      (entered)="load()"
    >
      <app-load-state [loadable]="lists" retryLabel="Retry" empty="Invalid form fields data structure">
        <ion-button ifEmpty (click)="load()">Retry</ion-button>
        @if (lists.value()?.usage?.length === 0) {
          <app-empty-state text="Form fields data is empty or not properly loaded. Please retry.">
            <ion-button (click)="load()">Reload Data</ion-button>
          </app-empty-state>
        }
        <app-load-state [loadable]="assessment" retryLabel="Retry" empty="This property is not on record.">
          @if (assessment.value()) {
            <app-fields
              [fields]="place"
              [choices]="choices()"
              [stored]="before().record"
              [values]="record()"
              (valuesChange)="take($event)"
            />
            <h2 class="app-heading">Property Images</h2>
            <app-photo-field [photos]="photos" />
            <app-fields
              [fields]="size"
              [stored]="before().record"
              [values]="record()"
              (valuesChange)="take($event)"
            />
            <h2 class="app-heading">Owners</h2>
            <app-owners [stored]="before().record" [record]="record()" (recordChange)="takeOwners($event)" />
          }
        </app-load-state>
      </app-load-state>
      @if (lists.value() && assessment.value()) {
        <ion-footer>
          @if (id() && !changes() && !draftForm.unsure()) {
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

  protected readonly lists = new Loadable<FormFields | null>(null);
  protected readonly assessment = new Loadable<Assessment | null>(null);
  private readonly loaded = computed(() => typedOf(this.assessment.value() ?? {}));
  /** The last save without a reply. Stays after it is confirmed, or owners would appear twice until the form closes. */
  private readonly sent = linkedSignal<SentRequest | undefined, SentRequest | undefined>({
    source: () => this.draftForm.unconfirmedRequest(),
    computation: (unconfirmed, last) => unconfirmed ?? last?.value,
  });
  protected readonly before = computed(() => withSentKeys(this.loaded(), this.sent()));

  protected readonly draftRecord = signal<Values>({});
  protected readonly record = computed(() => {
    const [lists, { record: before }] = [this.lists.value(), this.before()];
    const record = withNumbers(this.draftRecord(), before);
    return lists ? choosable(record, lists, before) : record;
  });
  /** Addresses of stored photos that the user has removed. */
  private readonly removed = signal<readonly string[]>([]);
  protected readonly photos = new Photos({
    optional: () => true,
    drop: async (url) => {
      this.removed.update((all) => [...all, url]);
      return true;
    },
  });
  /** Only a new property gets the user's location: stored ones can be edited from anywhere. */
  private readonly here = new FormLocation(() => (this.id() ? undefined : 'once'));
  private readonly shared: SharedRecord<Typed> = {
    seenVersion: () => (this.assessment.value() ? this.before() : undefined),
    read: async (reader, sent) => {
      const stored = await recordNow(reader, this.id()!);
      const known = { ...this.draftForm.seen.record(), ...this.record() };
      const now = stored && withSentKeys(typedOf(stored, sent?.changedValues), sent);
      return now && asKnown(now, known, { ...sent?.changedValues, ...sent?.valuesOfEarlierTries });
    },
    values: valuesOf,
    valueGroups: TOGETHER,
    numericKeys: () => ['lat', 'lng', ...numbersIn(FIELDS)],
    describe: (keys, values) => {
      const fields = FIELDS.filter(({ key }) => keys.includes(key));
      const rows = rowsOf(fields, values, this.choices()).map(
        ([label, value]) => `${label}: ${value || '–'}`,
      );
      return [...rows, ...saidOfOwners(keys, this.draftForm.seen.record(), values)].join(', ');
    },
  };
  protected readonly draftForm: DraftForm = new DraftForm(
    () => `assessment ${this.id() ?? 'new'}`,
    { record: this.draftRecord, removed: this.removed, photos: this.photos, position: this.here },
    {
      arrivalCheck: (checks) =>
        checks.forNew<AssessmentRow>(() => ({
          rte: 'assessments/list',
          idOf: ({ asmnt_id }) => asmnt_id,
          nameOf: (row) => this.nameOf(row),
        })),
      shared: () => (this.id() ? this.shared : undefined),
      // The phone stores this text. JSON leaves out the Aadhaar numbers, because their key is a symbol.
      describe: (touched) => this.shared.describe(touched, JSON.parse(JSON.stringify(this.record()))),
    },
  );

  protected readonly place = PLACE;
  protected readonly size = SIZE;
  protected readonly choices = computed((): Choices => {
    const lists = this.lists.value();
    if (!lists) return {};
    const options = (list: keyof FormFields, id: string, name: string) =>
      lists[list].map((it) => ({ id: `${it[id]}`, name: `${it[name] ?? ''}` }));
    return {
      asmnt_usg_id: options('usage', 'asmnt_usg_id', 'asmnt_usg_nm'),
      asmnt_wrd_id: options('wrd_lst', 'wrd_id', 'wrd_nm'),
      asmnt_blck_id: options('blck_lst', 'blck_id', 'blck_nm'),
      asmnt_lclty_id: options('lclty_lst', 'lclty_id', 'lclty_nm'),
      asmnt_admn_wrd_id: options('admn_wrd_lst', 'wrd_id', 'wrd_nm'),
    };
  });
  private readonly typed = computed((): Typed => ({
    record: this.record(),
    photos: this.photos.all().map((photo) => photo.data().url ?? photo.data().image),
  }));
  protected readonly changes = computed(() => {
    const lists = this.lists.value();
    return lists && changesOf(this.before(), this.typed(), lists);
  });
  private readonly forms = viewChildren(FieldsComponent);
  private readonly ownersForm = viewChild.required(OwnersComponent);

  constructor() {
    effect(() => {
      const stored = this.loaded().photos.filter((url) => !this.removed().includes(url));
      untracked(() => this.photos.start(stored.map((url) => ({ url }))));
    });
    let filled: Values = {};
    effect(() => {
      if (!this.id() || !this.assessment.value()) return;
      const { record } = this.before();
      untracked(() => this.draftForm.fill({ record: { ...gone(record, filled), ...record } }));
      filled = record;
    });
  }

  protected load() {
    this.api.load(this.lists, 'assessments/formfields', {
      convert: readLists,
      failed: 'Failed to connect to server',
      showsReason: true,
      failedWithoutReason: 'Failed to load form fields',
    });
    const id = this.id();
    if (!id) return this.assessment.setData({});
    const loaded = this.api.load<Assessment | null, Details>(this.assessment, this.details(), {
      convert: recordIn,
      failed: 'An error occurred while loading assessment details',
      failedWithoutReason: 'Failed to load assessment details',
    });
    // "Retry" reloads both the lists and the property.
    this.lists.reload = this.assessment.reload = () => this.load();
    return loaded;
  }

  private details() {
    return detailsOf(this.id()!);
  }

  private async nameOf({ asmnt_id, asmnt_nu, asmnt_usg_nm }: AssessmentRow) {
    const property = await recordNow(this.api.freshReader(), asmnt_id!);
    const owners = property?.owners?.map(({ ownr_nm }) => ownr_nm) ?? [];
    return [asmnt_nu, ...owners, asmnt_usg_nm].filter(Boolean).join(', ') || `${asmnt_id}`;
  }

  protected take(values: Values) {
    this.draftRecord.set(followed(this.record(), values, this.lists.value()!));
  }

  /**
   * Takes over the user's changes of owners. A removed owner may be saved already, if that save got no reply: null marks
   * the removal in the draft. Otherwise the owner would come back after a restart.
   */
  protected takeOwners(values: Values) {
    const sent = ownersIn(this.draftForm.unconfirmedRequest()?.changedValues ?? {});
    this.draftRecord.set({ ...gone(values, Object.fromEntries(sent)), ...values });
  }

  protected async save() {
    if (!(await this.photos.readyToSend())) return this.here.stay();
    // Check from the bottom up: the focus ends at the topmost missing value.
    const parts = [this.ownersForm(), ...this.forms().toReversed()];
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
    if (id && !this.changes() && !unconfirmed) return this.messages.toast(NO_CHANGES, 3000);
    const values = valuesOf(this.typed());
    const sent = await (id
      ? this.records.change({
          ...options,
          record: this.shared,
          newValues: {
            ...values,
            ...gone(values, { ...this.draftForm.seen.record(), ...unconfirmed?.changedValues }),
          },
          request: (now, agreed) => {
            const body = changesOf(now, withValues(now, agreed), this.lists.value()!);
            if (body || unconfirmed) return [route`assessments/update/${id}`, { asmnt_id: id, ...body }];
            this.messages.toast(NO_CHANGES, 3000);
            return undefined;
          },
          onKeepTheirs: leave,
        })
      : this.records.add({ ...options, parent: 'none', request: () => this.addition() }));
    if (!sent) return;
    await this.messages.tell('Success', `Assessment has been ${id ? 'updated' : 'added'} successfully`, 'OK');
    await leave();
  }

  private async addition() {
    const at = await this.here.required(NOT_TOLD, { unfound: NOT_FOUND });
    if (!at) return undefined;
    const { record, photos } = this.typed();
    const located = { ...record, lat: at.lat, lng: at.lng };
    return ['assessments/addassessment', addition({ record: located, photos }, this.lists.value()!)] as const;
  }
}
