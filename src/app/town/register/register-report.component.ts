import { Component, computed, effect, inject, input, untracked, viewChild } from '@angular/core';
import { Ask } from '@app/providers/api-service/ask';
import { Loaded } from '@app/providers/loaded';
import { opened } from '@app/providers/screens';
import { EmptyStateComponent } from '@app/ui/empty-state/empty-state.component';
import { LabelRowsComponent } from '@app/ui/label-rows/label-rows.component';
import { LoadStateComponent } from '@app/ui/load-state/load-state.component';
import { PageComponent } from '@app/ui/page/page.component';
import { RecordFormComponent } from '../record-form/record-form.component';
import { Report } from './register';

/** One thing of a register: how it is, what can be reported on it, and what was. */
@Component({
  selector: 'app-register-report',
  imports: [EmptyStateComponent, LabelRowsComponent, LoadStateComponent, PageComponent, RecordFormComponent],
  template: `
    @if (form(); as form) {
      <app-record-form [of]="form" [back]="back()" (saved)="load()" (doubted)="load()">
        @if (of().past; as past) {
          <h2 class="app-heading">History</h2>
          <app-load-state [of]="history" empty="No history found">
            @for (report of history.value(); track $index) {
              @let it = past(report);
              <h3>{{ it[0] }}</h3>
              <app-label-rows [rows]="it[1]" />
            }
          </app-load-state>
        } @else if (history.isEmpty() && !history.isComing()) {
          <app-load-state [of]="history" empty="No history found" />
        }
      </app-record-form>
    } @else {
      <app-page heading="Details" [fallback]="back()"><app-empty-state [text]="of().none" /></app-page>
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

  readonly of = input.required<Report<Row, Past>>();
  /** The list's address. */
  readonly back = input.required<string>();

  private readonly sheet = viewChild(RecordFormComponent);
  protected readonly history = new Loaded<Past[]>([]);
  protected readonly form = computed(() => {
    const row = this.opened();
    if (!row) return undefined;
    const latest = this.of().renews ? this.history.value().at(0) : undefined;
    const listed = () => ({
      rte: this.of().history(row),
      idOf: (past: object) => JSON.stringify(past),
      nameOf: (past: object) => this.said(past as Past),
    });
    return { ...this.of().form({ ...row, ...latest }), repeats: true, says: true, listed };
  });

  constructor() {
    effect(() => {
      if (this.opened()) untracked(() => this.load());
    });
    effect(() => {
      if (this.history.value().length && this.form()?.over) this.sheet()?.giveUp();
    });
  }

  private said(past: Past) {
    const [heading, rows] = this.of().past?.(past) ?? ['', []];
    return [heading, ...rows.map((row) => row.slice(0, 2).join(': '))].join(', ');
  }

  protected load() {
    return this.ask.load(this.history, this.of().history(this.opened()!), { failed: 'Failed to Added data' });
  }
}
