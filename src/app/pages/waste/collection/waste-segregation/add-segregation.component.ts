import { Component, computed, effect, inject, input, signal, untracked } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { Ask } from '@app/providers/api-service/ask';
import { Looks } from '@app/providers/api-service/looks';
import { Colleagues } from '@app/providers/forms/colleagues';
import { Messages } from '@app/providers/messages';
import { SvmInUse } from '@app/providers/api-service/svm-in-use';
import { Entry } from '@app/providers/forms/entry';
import { localDay } from '@app/providers/days';
import { Field, Values } from '@app/ui/fields/fields';
import { FieldsComponent } from '@app/ui/fields/fields.component';
import { FormDay } from '@app/town/record-form/form-day';
import { LabelRow, LabelRowsComponent } from '@app/ui/label-rows/label-rows.component';
import { Modals } from '@app/ui/page/modals';
import { PageComponent } from '@app/ui/page/page.component';
import { WasteSegregationEntry, WasteSegregationRow } from '../collection.records';
import { Segregation, countsOf, faultOf, isListed } from './segregation';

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

/** Takes the counts of a day, usually today's. Hands back what was sent. */
@Component({
  selector: 'app-add-segregation',
  imports: [FieldsComponent, IonButton, LabelRowsComponent, PageComponent],
  template: `
    <app-page heading="Add Household Segregation" [entry]="entry">
      <app-label-rows [rows]="known()" />
      <app-fields #fields [fields]="counts" [(values)]="typed" />
      <ion-button class="app-next" expand="block" (click)="addWstSegEntry(fields.complete())"
        >Submit</ion-button
      >
    </app-page>
  `,
})
export class AddSegregationComponent {
  private readonly ask = inject(Ask);
  private readonly colleagues = inject(Colleagues);
  private readonly looks = inject(Looks);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);
  private readonly svm_id = inject(SvmInUse).id();
  private readonly form = signal(countedOn(localDay()));
  private readonly dt = computed(() => this.form().dt);

  readonly segregation = input.required<Segregation>();
  /** The town whose days are listed. */
  readonly ulb_id = input<number | string>();
  /** What the user has seen before they began. */
  readonly listed = input.required<readonly WasteSegregationRow[]>();
  /** What was sent last. */
  readonly before = input<WasteSegregationEntry>();

  private readonly total = computed(() => this.listed()[0]?.tot_hshlds_ct || 0);
  protected readonly counts = COUNTS;
  protected readonly known = computed((): LabelRow[] => [
    ['Total Houses', this.total()],
    ['Date', this.dt()],
  ]);
  private readonly given = computed((): Values => {
    const { dt, cvrd_hse, seg_hse } = this.before() ?? {};
    return dt === this.dt() ? { cvrd_hse, seg_hse } : {};
  });
  protected readonly typed = signal<Values>({});
  private readonly day: FormDay = new FormDay(this.form, () => this.entry.unsaved());
  private readonly stored = computed((): Values => ({
    ...countsOf(this.listed(), this.dt()),
    ...this.given(),
  }));
  protected readonly entry = new Entry(
    () => `${this.segregation().add} ${this.segregation().ofTown ? '' : this.svm_id}`,
    { typed: this.typed, day: this.day },
    {
      of: () => (this.segregation().ofTown ? 'user' : undefined),
      look: () => this.look(),
      record: this.stored,
    },
  );

  constructor() {
    effect(() => {
      const typed = { cvrd_hse: '', seg_hse: '', ...this.given() };
      untracked(() => this.entry.fill({ typed }));
    });
  }

  private look() {
    return this.looks.forChange<WasteSegregationRow[]>(
      this.segregation().list(this.ulb_id(), this.svm_id),
      (rows, { body }) => isListed(rows ?? [], body),
    );
  }

  /** The counts, unless a colleague has entered others meanwhile that the user wants to keep. */
  private agreed(counts: Values) {
    const [rte, post] = this.segregation().list(this.ulb_id(), this.svm_id);
    return this.colleagues.overNow({
      entered: counts,
      read: async () => {
        const rows = await this.ask.list<WasteSegregationRow>(rte, { post, quiet: true });
        return rows && (countsOf(rows, this.dt()) ?? {});
      },
      said: (keys, theirs) =>
        COUNTS.filter(({ key }) => keys.includes(key))
          .map(({ key, label }) => `${label}: ${theirs[key]}`)
          .join(', '),
      from: this.entry,
      leave: (theirs) => this.modals.close(this.entryOf(theirs)),
    });
  }

  private entryOf(counts: Values): WasteSegregationEntry {
    const { cvrd_hse, seg_hse } = counts as { cvrd_hse: string; seg_hse: string };
    return { dt: this.dt(), tot_hse_ct: this.total(), cvrd_hse, seg_hse };
  }

  protected async addWstSegEntry(typed: Values | undefined) {
    const began = this.dt();
    if (!typed || !(await this.day.settled())) return;
    // Another day has other counts on record.
    if (this.dt() !== began) this.entry.seen.take(this.stored());
    const counts = await this.agreed(typed);
    if (!counts) return;
    const entry = this.entryOf(counts);
    const fault = faultOf(entry, this.segregation());
    if (fault) return this.messages.toast(fault, 3000);
    const sent = await this.ask.send(this.segregation().add, this.segregation().sent(entry, this.svm_id), {
      from: this.entry,
      needs: true,
      done: 'Added Successfully.',
      dismiss: true,
      failed: 'Failed to add waste segregation. Please contact the administrator.',
    });
    if (sent) await this.modals.close(entry);
  }
}
