import { Component, computed, effect, inject, input, signal, untracked } from '@angular/core';
import { Records } from '@app/providers/records/records';
import { Messages } from '@app/providers/messages';
import { CurrentSecretariat } from '@app/providers/api-service/current-secretariat';
import { DraftForm } from '@app/providers/forms/draft-form';
import { SharedRecord } from '@app/providers/records/shared-record';
import { localDay } from '@app/providers/days';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Field, Values, numericFieldKeys } from '@app/ui/fields/fields';
import { FormDay } from '@app/town/record-form/form-day';
import { describeValues } from '@app/town/record-form/shared-form';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { Modals } from '@app/ui/page/modals';
import { WasteSegregationEntry, WasteSegregationRow } from '../collection.records';
import { SegregationConfig, findCountsOnDay, findError, findTotalHouseholds } from './segregation';

const COUNT_FIELDS: Field[] = [
  { key: 'cvrd_hse', label: 'Waste Colleted Houses', kind: 'count', required: 'Enter the collected houses' },
  {
    key: 'seg_hse',
    label: 'Waste Segregated Houses',
    kind: 'count',
    required: 'Enter the segregated houses',
  },
];

interface DatedForm {
  dt: string;
  formForDay: (day: string) => DatedForm;
}
const createDatedForm = (dt: string): DatedForm => ({ dt, formForDay: createDatedForm });

/** A modal to enter today's numbers of households with collected and segregated waste. */
@Component({
  selector: 'app-add-segregation',
  imports: [UI_COMPONENTS],
  template: `
    <app-page heading="Add Household Segregation" [draftForm]="draftForm">
      <app-label-rows [rows]="totalAndDate()" />
      <app-fields #fields [fields]="countFields" [(values)]="formValues" />
      <ion-button class="app-next" expand="block" (click)="addWstSegEntry(fields.complete())"
        >Submit</ion-button
      >
    </app-page>
  `,
})
export class AddSegregationComponent {
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);
  private readonly records = inject(Records);
  private readonly svm_id = inject(CurrentSecretariat).id();
  private readonly form = signal(createDatedForm(localDay()));
  private readonly dt = computed(() => this.form().dt);

  readonly segregationConfig = input.required<SegregationConfig>();
  readonly ulb_id = input<number | string>();
  /** The rows of the list when this modal was opened. */
  readonly seenRows = input.required<readonly WasteSegregationRow[]>();
  /** The counts that the user sent last. A form for the same day starts with them. */
  readonly lastEntry = input<WasteSegregationEntry>();

  private readonly total = computed(() => findTotalHouseholds(this.seenRows()));
  protected readonly countFields = COUNT_FIELDS;
  protected readonly totalAndDate = computed((): LabelRow[] => [
    ['Total Houses', this.total()],
    ['Date', this.dt()],
  ]);
  private readonly lastCounts = computed((): Values => {
    const { dt, cvrd_hse, seg_hse } = this.lastEntry() ?? {};
    return dt === this.dt() ? { cvrd_hse, seg_hse } : {};
  });
  protected readonly formValues = signal<Values>({});
  private readonly day: FormDay = new FormDay(this.form, () => this.draftForm.hasUnsavedChanges());
  /** Lets `Records` compare the day's counts with a colleague's. */
  private readonly sharedCountsRecord: SharedRecord<Values> = {
    seenVersion: () => ({ ...findCountsOnDay(this.seenRows(), this.dt()), ...this.lastCounts() }),
    reread: async (reader) => {
      const [rte, post] = this.segregationConfig().listRequest(this.ulb_id(), this.svm_id);
      const rows = await reader.list<WasteSegregationRow>(rte, { post });
      const seenCounts = this.sharedCountsRecord.seenVersion()!;
      const latestCounts = Object.entries(findCountsOnDay(rows ?? [], this.dt()));
      return rows && Object.fromEntries(latestCounts.map(([key, count]) => [key, count ?? seenCounts[key]]));
    },
    values: (counts) => counts,
    valueGroups: [COUNT_FIELDS.map(({ key }) => key)],
    numericKeys: () => numericFieldKeys(COUNT_FIELDS),
    describe: (keys, counts) => describeValues({ fields: COUNT_FIELDS }, {}, keys, counts),
  };
  protected readonly draftForm = new DraftForm(
    () => `${this.segregationConfig().addRoute} ${this.segregationConfig().isForTown ? '' : this.svm_id}`,
    { typed: this.formValues, day: this.day },
    {
      draftOwner: () => (this.segregationConfig().isForTown ? 'user' : undefined),
      sharedRecord: () => this.sharedCountsRecord,
    },
  );

  constructor() {
    effect(() => {
      const startValues = { cvrd_hse: '', seg_hse: '', ...this.lastCounts() };
      untracked(() => this.draftForm.fill({ typed: startValues }));
    });
  }

  private createEntry(counts: Values): WasteSegregationEntry {
    const { cvrd_hse, seg_hse } = counts as { cvrd_hse: string; seg_hse: string };
    return { dt: this.dt(), tot_hse_ct: this.total(), cvrd_hse, seg_hse };
  }

  protected async addWstSegEntry(counts: Values | undefined) {
    const previousDay = this.dt();
    if (!counts || !(await this.day.prepareToSend())) return;
    // Another day has other counts: don't take them for a colleague's change.
    if (this.dt() !== previousDay)
      this.draftForm.seenRecord.markAsSeen(this.sharedCountsRecord.seenVersion()!);
    let entry = this.createEntry(counts);
    const error = findError(entry, this.segregationConfig());
    if (error) return this.messages.toast(error, 3000);
    const isSaved = await this.records.change({
      sender: this.draftForm,
      record: this.sharedCountsRecord,
      newValues: counts,
      request: (_, agreed) => {
        const mergedCounts = Object.entries(counts).map(([key, ownCount]) => [key, agreed[key] ?? ownCount]);
        entry = this.createEntry(Object.fromEntries(mergedCounts));
        return [this.segregationConfig().addRoute, this.segregationConfig().requestBody(entry, this.svm_id)];
      },
      onKeepTheirs: (theirs) => this.modals.close(this.createEntry(theirs)),
      requiredReplyData: true,
      done: 'Added Successfully.',
      hasDismissButton: true,
      failed: 'Failed to add waste segregation. Please contact the administrator.',
    });
    if (isSaved) await this.modals.close(entry);
  }
}
