import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { Ask } from '@app/providers/api-service/ask';
import { Looks } from '@app/providers/api-service/looks';
import { Colleagues } from '@app/providers/forms/colleagues';
import { Messages } from '@app/providers/messages';
import { SvmInUse } from '@app/providers/api-service/svm-in-use';
import { Entry } from '@app/providers/forms/entry';
import { localDay } from '@app/providers/days';
import { onNewDay } from '@app/ui/shown-day';
import { Field, Values } from '@app/ui/fields/fields';
import { FieldsComponent } from '@app/ui/fields/fields.component';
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

/** Takes the counts of today. Hands back what was sent. */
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
  private readonly dt = signal(localDay());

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
  protected readonly typed = linkedSignal(() => this.given());
  protected readonly entry = new Entry(
    () => `${this.segregation().add} ${this.segregation().ofTown ? '' : this.svm_id} ${this.dt()}`,
    { typed: this.typed },
    {
      of: () => (this.segregation().ofTown ? 'user' : undefined),
      look: () => this.look(),
      record: () => ({ ...countsOf(this.listed(), this.dt()), ...this.given() }),
    },
  );

  constructor() {
    onNewDay(
      () => this.dt.set(localDay()),
      () => this.entry.unsaved(),
    );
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
    const counts = typed && (await this.agreed(typed));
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
