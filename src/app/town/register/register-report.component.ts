import { Component, computed, effect, inject, input, untracked } from '@angular/core';
import { Ask } from '@app/providers/api-service/ask';
import type { ReplyTexts } from '@app/providers/api-service/replies';
import { Listed } from '@app/providers/api-service/lost-replies';
import { Shared } from '@app/providers/forms/shared';
import { Loaded } from '@app/providers/loaded';
import { opened } from '@app/providers/screens/screens';
import { BLOCKS } from '@app/ui/blocks';
import type { Values } from '@app/ui/fields/fields';
import { OpenForm, Renewed } from '../record-form/record-form';
import { RecordFormComponent } from '../record-form/record-form.component';
import { ownerHere } from '../svm-choice/owner-here';
import { Report, TAKE, sharedRow } from './register';

/** One thing of a register: how it is, what can be reported on it, and what was. */
@Component({
  selector: 'app-register-report',
  imports: [BLOCKS, RecordFormComponent],
  template: `
    @if (form(); as form) {
      <app-record-form
        [form]="form"
        [back]="back()"
        (saved)="renew($event)"
        (doubted)="load({ quiet: true })"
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
        @if (report().past; as past) {
          <h2 class="app-heading">History</h2>
          <app-load-state [loaded]="history" empty="No history found">
            @for (report of history.value(); track $index) {
              @let it = past(report);
              <h3>{{ it[0] }}</h3>
              <app-label-rows [rows]="it[1]" />
            }
          </app-load-state>
        } @else if (history.isEmpty() && !history.isComing()) {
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
  private readonly ask = inject(Ask);
  private readonly opened = opened<Row>();
  private readonly owner = ownerHere().owner;

  readonly report = input.required<Report<Row, Past>>();
  /** The list's address. */
  readonly back = input.required<string>();

  protected readonly history = new Loaded<Past[]>([]);
  protected readonly folded = computed(() => this.report().folded?.(this.opened()!));
  protected readonly form = computed((): OpenForm | undefined => {
    const row = this.opened();
    if (!row) return undefined;
    const { renews } = this.report();
    const latest = renews ? this.history.value().at(0) : undefined;
    const form = this.report().form({ ...row, ...latest });
    const texts = { inServerWords: true, take: TAKE, ...form.texts };
    const shared = { ...form, owner: this.owner(), repeats: [], texts };
    const its = sharedRow(this.ask, this.report().of, this.owner(), row);
    return renews
      ? { ...shared, anew: () => this.formAnew(its) }
      : { ...shared, listed: () => this.listed(row), under: its };
  });

  constructor() {
    effect(() => {
      if (this.opened()) untracked(() => this.load({ failed: 'Failed to Added data' }));
    });
  }

  /** As the thing is by now: a colleague may have reported on it. */
  private async formAnew({ read, seen }: Shared<Row>): Promise<Renewed | null | undefined> {
    const [row, history] = await Promise.all([
      read(this.ask.look()),
      this.ask.list<Past>(this.report().history(seen()!), { quiet: true }),
    ]);
    if (!row || !history) return row && undefined;
    const form = this.report().form({ ...row, ...history.at(0) });
    return { ...form, over: form.button ? undefined : 'A colleague has reported on this meanwhile.' };
  }

  /** There may be several reports that say the same. */
  private listed(row: Row): Listed {
    return {
      rte: this.report().history(row),
      idOf: (past) => JSON.stringify(past),
      nameOf: (past) => {
        const [heading, rows] = this.report().past?.(past as Past) ?? ['', []];
        return [heading, ...rows.map((row) => row.slice(0, 2).join(': '))].join(', ');
      },
      isLike: (_, { before }) => (before ? true : undefined),
    };
  }

  /** The report is saved, whether or not the server tells how the thing is by now. */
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
    return this.ask.load(this.history, this.report().history(this.opened()!), texts);
  }
}
