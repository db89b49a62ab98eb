import { Component, computed, effect, inject, input, untracked } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import type { ReplyTexts } from '@app/providers/api-service/replies';
import type { FreshReader } from '@app/providers/api-service/fresh-reader';
import type { RecordList } from '@app/providers/records/arrival-checks';
import type { ParentRecord } from '@app/providers/records/shared-record';
import { Loadable } from '@app/providers/loadable';
import { openedRecord } from '@app/providers/screens/screens';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import type { Values } from '@app/ui/fields/fields';
import { SavableForm } from '../record-form/record-form';
import { RecordFormComponent } from '../record-form/record-form.component';
import { ownerSelection } from '../svm-choice/owner-selection';
import { ReportSettings, TAKE_PHOTO_LABEL, createSharedEntry } from './register';

/** The screen of a register's entry, with its earlier reports and the form for a new report. */
@Component({
  selector: 'app-register-report',
  imports: [UI_COMPONENTS, RecordFormComponent],
  template: `
    @if (form(); as form) {
      <app-record-form
        [form]="form"
        [back]="back()"
        (saved)="showNewValues($event)"
        (saveUnconfirmed)="load({ quiet: true })"
      >
        <app-load-note above errorText="" [loadable]="history" />
        @if (collapsedDetails(); as details) {
          <app-fold above>
            {{ details.name }}
            <ng-template #part>
              <app-label-rows [rows]="details.rows" />
              <app-photo-strip [photos]="details.photos" />
            </ng-template>
          </app-fold>
        }
        @if (!report().updatedValues) {
          <h2 class="app-heading">History</h2>
          <app-load-state [loadable]="history" empty="No history found">
            @for (earlierReport of history.value(); track $index) {
              @let description = report().describeReport(earlierReport);
              <h3>{{ description[0] }}</h3>
              <app-label-rows [rows]="description[1]" />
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
export class RegisterReportComponent<Row extends object, EarlierReport extends object = Row> {
  private readonly api = inject(Api);
  private readonly openedEntry = openedRecord<Row>();
  private readonly owner = ownerSelection().owner;

  readonly report = input.required<ReportSettings<Row, EarlierReport>>();
  readonly back = input.required<string>();

  protected readonly history = new Loadable<EarlierReport[]>([]);
  protected readonly collapsedDetails = computed(() => this.report().collapsedDetails?.(this.openedEntry()!));
  protected readonly form = computed((): SavableForm | undefined => {
    const row = this.openedEntry();
    if (!row) return undefined;
    const form = this.report().form(this.mergeLatestValues(row));
    const texts = { showsServerMessage: true, photoHint: TAKE_PHOTO_LABEL, ...form.texts };
    return {
      ...form,
      owner: this.owner(),
      keysKeptForNextRecord: [],
      texts,
      listWithNewRecord: () => this.reportListOf(row),
      parent: this.toParentRecord(row),
    };
  });

  constructor() {
    effect(() => {
      // `history` may have reports of another entry. Without a reload, this entry would get their values.
      const needsHistory = !this.report().listHasReportedValues || this.history.requestKey;
      if (this.openedEntry() && needsHistory) untracked(() => this.load({ failed: 'Failed to Added data' }));
    });
  }

  private mergeLatestValues(row: Row, [latest] = this.history.value()): Row {
    return this.report().updatedValues ? { ...row, ...latest } : row;
  }

  /** Tells `Records` how to read the entry again before a report is sent. */
  private toParentRecord(row: Row): ParentRecord<Row> {
    const { register, history, updatedValues, listHasReportedValues, form } = this.report();
    const { reread } = createSharedEntry(register, this.owner(), row);
    const readLatest = async (reader: FreshReader) => {
      const reports = await reader.list<EarlierReport>(history(row));
      if (reports?.length) return this.mergeLatestValues(row, reports);
      const listedRow = reports && (await reread(reader));
      return listedRow && this.mergeLatestValues(row);
    };
    return {
      seenVersion: () => this.mergeLatestValues(row),
      reread: updatedValues && !listHasReportedValues ? readLatest : reread,
      whyReadOnly: (latestRow) =>
        form(latestRow).submitLabel ? undefined : 'This is already reported. Nothing was sent this time.',
    };
  }

  private reportListOf(row: Row): RecordList {
    const { history, describeReport, updatedValues } = this.report();
    return {
      rte: history(row),
      idOf: (report) => JSON.stringify(report),
      nameOf: (report) => {
        const [heading, rows] = describeReport(report as EarlierReport);
        return [heading, ...rows.map((row) => row.slice(0, 2).join(': '))].join(', ');
      },
      isSimilar: (_, { existingIds }) => (existingIds ? true : undefined),
      mightOmitRecord: !!updatedValues,
    };
  }

  /** Shows the new values at once, while the reports are reloading. */
  protected showNewValues(answers: Values) {
    const { updatedValues } = this.report();
    const reloading = this.load({ quiet: true });
    if (updatedValues)
      this.history.value.update(([latest, ...earlier]) => [
        { ...latest, ...updatedValues(answers) } as EarlierReport,
        ...earlier,
      ]);
    return reloading;
  }

  protected load(texts: ReplyTexts) {
    return this.api.load(this.history, this.report().history(this.openedEntry()!), texts);
  }
}
