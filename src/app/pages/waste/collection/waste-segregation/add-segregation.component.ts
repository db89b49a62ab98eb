import { Component, computed, effect, inject, input, signal, untracked } from '@angular/core';
import { Records } from '@app/providers/records/records';
import { Messages } from '@app/providers/messages';
import { CurrentSecretariat } from '@app/providers/api-service/svm-in-use';
import { DraftForm } from '@app/providers/forms/draft-form';
import { SharedRecord } from '@app/providers/records/shared-record';
import { localDay } from '@app/providers/days';
import { BLOCKS } from '@app/ui/blocks';
import { Field, Values, numbersIn } from '@app/ui/fields/fields';
import { FormDay } from '@app/town/record-form/form-day';
import { describeValues } from '@app/town/record-form/shared-form';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { Modals } from '@app/ui/page/modals';
import { WasteSegregationEntry, WasteSegregationRow } from '../collection.records';
import { Segregation, countsOf, errorOf, householdsIn } from './segregation';

const COUNTS: Field[] = [
  { key: 'cvrd_hse', label: 'Waste Colleted Houses', kind: 'count', required: 'Enter the collected houses' },
  {
    key: 'seg_hse',
    label: 'Waste Segregated Houses',
    kind: 'count',
    required: 'Enter the segregated houses',
  },
];

interface CountedDay {
  dt: string;
  on: (day: string) => CountedDay;
}
const countedOn = (dt: string): CountedDay => ({ dt, on: countedOn });

/** A modal to enter today's numbers of households with collected and segregated waste. */
@Component({
  selector: 'app-add-segregation',
  imports: [BLOCKS],
  template: `
    <app-page heading="Add Household Segregation" [draftForm]="draftForm">
      <app-label-rows [rows]="known()" />
      <app-fields #fields [fields]="counts" [(values)]="typed" />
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
  private readonly form = signal(countedOn(localDay()));
  private readonly dt = computed(() => this.form().dt);

  readonly segregation = input.required<Segregation>();
  readonly ulb_id = input<number | string>();
  /** The rows of the list when this modal was opened. */
  readonly listed = input.required<readonly WasteSegregationRow[]>();
  /** The counts that the user sent last. A form for the same day starts with them. */
  readonly before = input<WasteSegregationEntry>();

  private readonly total = computed(() => householdsIn(this.listed()));
  protected readonly counts = COUNTS;
  protected readonly known = computed((): LabelRow[] => [
    ['Total Houses', this.total()],
    ['Date', this.dt()],
  ]);
  private readonly lastCounts = computed((): Values => {
    const { dt, cvrd_hse, seg_hse } = this.before() ?? {};
    return dt === this.dt() ? { cvrd_hse, seg_hse } : {};
  });
  protected readonly typed = signal<Values>({});
  private readonly day: FormDay = new FormDay(this.form, () => this.draftForm.unsaved());
  /** Lets `Records` compare the day's counts with a colleague's. */
  private readonly shared: SharedRecord<Values> = {
    seenVersion: () => ({ ...countsOf(this.listed(), this.dt()), ...this.lastCounts() }),
    read: async (reader) => {
      const [rte, post] = this.segregation().list(this.ulb_id(), this.svm_id);
      const rows = await reader.list<WasteSegregationRow>(rte, { post });
      const seen = this.shared.seenVersion()!;
      const counts = Object.entries(countsOf(rows ?? [], this.dt()));
      return rows && Object.fromEntries(counts.map(([key, count]) => [key, count ?? seen[key]]));
    },
    values: (counts) => counts,
    valueGroups: [COUNTS.map(({ key }) => key)],
    numericKeys: () => numbersIn(COUNTS),
    describe: (keys, counts) => describeValues({ fields: COUNTS }, {}, keys, counts),
  };
  protected readonly draftForm = new DraftForm(
    () => `${this.segregation().add} ${this.segregation().ofTown ? '' : this.svm_id}`,
    { typed: this.typed, day: this.day },
    { whose: () => (this.segregation().ofTown ? 'user' : undefined), shared: () => this.shared },
  );

  constructor() {
    effect(() => {
      const typed = { cvrd_hse: '', seg_hse: '', ...this.lastCounts() };
      untracked(() => this.draftForm.fill({ typed }));
    });
  }

  private entryOf(counts: Values): WasteSegregationEntry {
    const { cvrd_hse, seg_hse } = counts as { cvrd_hse: string; seg_hse: string };
    return { dt: this.dt(), tot_hse_ct: this.total(), cvrd_hse, seg_hse };
  }

  protected async addWstSegEntry(counts: Values | undefined) {
    const previousDay = this.dt();
    if (!counts || !(await this.day.readyToSend())) return;
    // Another day has other counts: don't take them for a colleague's change.
    if (this.dt() !== previousDay) this.draftForm.seen.take(this.shared.seenVersion()!);
    let entry = this.entryOf(counts);
    const error = errorOf(entry, this.segregation());
    if (error) return this.messages.toast(error, 3000);
    const sent = await this.records.change({
      sender: this.draftForm,
      record: this.shared,
      newValues: counts,
      request: (_, agreed) => {
        const merged = Object.entries(counts).map(([key, own]) => [key, agreed[key] ?? own]);
        entry = this.entryOf(Object.fromEntries(merged));
        return [this.segregation().add, this.segregation().sent(entry, this.svm_id)];
      },
      onKeepTheirs: (theirs) => this.modals.close(this.entryOf(theirs)),
      expectedReply: true,
      done: 'Added Successfully.',
      dismiss: true,
      failed: 'Failed to add waste segregation. Please contact the administrator.',
    });
    if (sent) await this.modals.close(entry);
  }
}
