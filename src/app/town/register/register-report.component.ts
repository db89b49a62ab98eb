import { Component, computed, effect, inject, input, untracked } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import type { ReplyTexts } from '@app/providers/api-service/replies';
import type { FreshReader } from '@app/providers/api-service/fresh-reader';
import type { RecordList } from '@app/providers/records/arrival-checks';
import type { ParentRecord } from '@app/providers/records/shared-record';
import { Loadable } from '@app/providers/loadable';
import { openedRecord } from '@app/providers/screens/screens';
import { BLOCKS } from '@app/ui/blocks';
import type { Values } from '@app/ui/fields/fields';
import { SavableForm } from '../record-form/record-form';
import { RecordFormComponent } from '../record-form/record-form.component';
import { ownerHere } from '../svm-choice/owner-here';
import { Report, TAKE_PHOTO, sharedEntry } from './register';

/** The screen of a register's entry, with its earlier reports and the form for a new report. */
@Component({
  selector: 'app-register-report',
  imports: [BLOCKS, RecordFormComponent],
  template: `
    @if (form(); as form) {
      <app-record-form
        [form]="form"
        [back]="back()"
        (saved)="renew($event)"
        (unconfirmed)="load({ quiet: true })"
      >
        <app-load-note above errorText="" [loadable]="history" />
        @if (folded(); as known) {
          <app-fold above>
            {{ known.name }}
            <ng-template #part>
              <app-label-rows [rows]="known.rows" />
              <app-photo-strip [photos]="known.photos" />
            </ng-template>
          </app-fold>
        }
        @if (!report().updatedValues) {
          <h2 class="app-heading">History</h2>
          <app-load-state [loadable]="history" empty="No history found">
            @for (past of history.value(); track $index) {
              @let it = report().describeReport(past);
              <h3>{{ it[0] }}</h3>
              <app-label-rows [rows]="it[1]" />
            }
          </app-load-state>
        } @else if (history.isEmpty() && !history.isLoading()) {
          <app-load-state [loadable]="history" empty="No history found" />
        }
      </app-record-form>
    } @else {
      <app-page heading="Details" [defaultBack]="back()"
        ><app-empty-state [text]="report().notOpenedText"
      /></app-page>
    }
  `,
  styles: `
    :host {
      display: contents;
    }
    h3 {
      margin: 16px 16px 4px;
      font-size: 1rem;
      font-weight: 700;
    }
  `,
})
export class RegisterReportComponent<Row extends object, Past extends object = Row> {
  private readonly api = inject(Api);
  private readonly opened = openedRecord<Row>();
  private readonly owner = ownerHere().owner;

  readonly report = input.required<Report<Row, Past>>();
  readonly back = input.required<string>();

  protected readonly history = new Loadable<Past[]>([]);
  protected readonly folded = computed(() => this.report().collapsedDetails?.(this.opened()!));
  protected readonly form = computed((): SavableForm | undefined => {
    const row = this.opened();
    if (!row) return undefined;
    const form = this.report().form(this.updated(row));
    const texts = { showsServerMessage: true, photoHint: TAKE_PHOTO, ...form.texts };
    const listed = () => this.listed(row);
    return {
      ...form,
      owner: this.owner(),
      valuesKeptForNext: [],
      texts,
      recordList: listed,
      parent: this.parent(row),
    };
  });

  constructor() {
    effect(() => {
      // `history` may have reports of another entry. Without a reload, this entry would get their values.
      const needsHistory = !this.report().isInList || this.history.requestKey;
      if (this.opened() && needsHistory) untracked(() => this.load({ failed: 'Failed to Added data' }));
    });
  }

  private updated(row: Row, [latest] = this.history.value()): Row {
    return this.report().updatedValues ? { ...row, ...latest } : row;
  }

  /** Tells `Records` how to read the entry again before a report is sent. */
  private parent(row: Row): ParentRecord<Row> {
    const { register, history, updatedValues, isInList, form } = this.report();
    const { read } = sharedEntry(register, this.owner(), row);
    const readLatest = async (reader: FreshReader) => {
      const reports = await reader.list<Past>(history(row));
      if (reports?.length) return this.updated(row, reports);
      const listedRow = reports && (await read(reader));
      return listedRow && this.updated(row);
    };
    return {
      seenVersion: () => this.updated(row),
      read: updatedValues && !isInList ? readLatest : read,
      whyReadOnly: (now) =>
        form(now).submitLabel ? undefined : 'This is already reported. Nothing was sent this time.',
    };
  }

  private listed(row: Row): RecordList {
    const { history, describeReport, updatedValues } = this.report();
    return {
      rte: history(row),
      idOf: (report) => JSON.stringify(report),
      nameOf: (report) => {
        const [heading, rows] = describeReport(report as Past);
        return [heading, ...rows.map((row) => row.slice(0, 2).join(': '))].join(', ');
      },
      isSimilar: (_, { existingIds }) => (existingIds ? true : undefined),
      mightOmitRecord: !!updatedValues,
    };
  }

  /** Shows the new values at once, while the reports are reloading. */
  protected renew(answers: Values) {
    const { updatedValues } = this.report();
    const loading = this.load({ quiet: true });
    if (updatedValues)
      this.history.value.update(([latest, ...earlier]) => [
        { ...latest, ...updatedValues(answers) } as Past,
        ...earlier,
      ]);
    return loading;
  }

  protected load(texts: ReplyTexts) {
    return this.api.load(this.history, this.report().history(this.opened()!), texts);
  }
}
