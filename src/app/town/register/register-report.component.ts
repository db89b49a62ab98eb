import { Component, computed, effect, inject, input, untracked } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import type { ReplyTexts } from '@app/providers/api-service/replies';
import type { FreshReader } from '@app/providers/api-service/fresh-reader';
import type { Listed } from '@app/providers/records/arrival-checks';
import type { ParentRecord } from '@app/providers/records/shared-record';
import { Loadable } from '@app/providers/loadable';
import { opened } from '@app/providers/screens/screens';
import { BLOCKS } from '@app/ui/blocks';
import type { Values } from '@app/ui/fields/fields';
import { OpenForm } from '../record-form/record-form';
import { RecordFormComponent } from '../record-form/record-form.component';
import { ownerHere } from '../svm-choice/owner-here';
import { Report, TAKE, sharedRow } from './register';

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
        <app-load-note above missing="" [loaded]="history" />
        @if (folded(); as known) {
          <app-fold above>
            {{ known.name }}
            <ng-template #part>
              <app-label-rows [rows]="known.rows" />
              <app-photo-strip [photos]="known.photos" />
            </ng-template>
          </app-fold>
        }
        @if (!report().renews) {
          <h2 class="app-heading">History</h2>
          <app-load-state [loaded]="history" empty="No history found">
            @for (past of history.value(); track $index) {
              @let it = report().past(past);
              <h3>{{ it[0] }}</h3>
              <app-label-rows [rows]="it[1]" />
            }
          </app-load-state>
        } @else if (history.isEmpty() && !history.isLoading()) {
          <app-load-state [loaded]="history" empty="No history found" />
        }
      </app-record-form>
    } @else {
      <app-page heading="Details" [fallback]="back()"><app-empty-state [text]="report().none" /></app-page>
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
  private readonly opened = opened<Row>();
  private readonly owner = ownerHere().owner;

  readonly report = input.required<Report<Row, Past>>();
  readonly back = input.required<string>();

  protected readonly history = new Loadable<Past[]>([]);
  protected readonly folded = computed(() => this.report().folded?.(this.opened()!));
  protected readonly form = computed((): OpenForm | undefined => {
    const row = this.opened();
    if (!row) return undefined;
    const form = this.report().form(this.updated(row));
    const texts = { inServerWords: true, take: TAKE, ...form.texts };
    const listed = () => this.listed(row);
    return { ...form, owner: this.owner(), repeats: [], texts, listed, parent: this.parent(row) };
  });

  constructor() {
    effect(() => {
      // `history` may have reports of another entry. Without a reload, this entry would get their values.
      const needsHistory = !this.report().isTold || this.history.requestKey;
      if (this.opened() && needsHistory) untracked(() => this.load({ failed: 'Failed to Added data' }));
    });
  }

  private updated(row: Row, [latest] = this.history.value()): Row {
    return this.report().renews ? { ...row, ...latest } : row;
  }

  /** Tells `Records` how to read the entry again before a report is sent. */
  private parent(row: Row): ParentRecord<Row> {
    const { of, history, renews, isTold, form } = this.report();
    const { read } = sharedRow(of, this.owner(), row);
    const readLatest = async (reader: FreshReader) => {
      const reports = await reader.list<Past>(history(row));
      if (reports?.length) return this.updated(row, reports);
      const listedRow = reports && (await read(reader));
      return listedRow && this.updated(row);
    };
    return {
      seen: () => this.updated(row),
      read: renews && !isTold ? readLatest : read,
      whyNot: (now) =>
        form(now).button ? undefined : 'This is already reported. Nothing was sent this time.',
    };
  }

  private listed(row: Row): Listed {
    const { history, past, renews } = this.report();
    return {
      rte: history(row),
      idOf: (report) => JSON.stringify(report),
      nameOf: (report) => {
        const [heading, rows] = past(report as Past);
        return [heading, ...rows.map((row) => row.slice(0, 2).join(': '))].join(', ');
      },
      isLike: (_, { before }) => (before ? true : undefined),
      mayLack: !!renews,
    };
  }

  /** Shows the new values at once, while the reports are reloading. */
  protected renew(answers: Values) {
    const { renews } = this.report();
    const loading = this.load({ quiet: true });
    if (renews)
      this.history.value.update(([latest, ...earlier]) => [
        { ...latest, ...renews(answers) } as Past,
        ...earlier,
      ]);
    return loading;
  }

  protected load(texts: ReplyTexts) {
    return this.api.load(this.history, this.report().history(this.opened()!), texts);
  }
}
