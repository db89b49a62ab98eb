import { Component, OnChanges, inject, input } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Loadable } from '@app/providers/loadable';
import { route } from '@app/providers/api-service/route';
import { isBlank } from '@app/ui/fields/fields';
import { TicketDetails, TicketFeedback } from '../grievances.records';

/** Shows the citizen's feedback on the ticket, if there is any. */
@Component({
  selector: 'app-feedback-card',
  template: `
    @if (feedback.value()[0]; as feedback) {
      <section>
        <h2>Feedback Details</h2>
        <p class="soft">Submitted on: {{ feedback.fdbck_ts }}</p>
        @for (answer of feedback.qstn; track $index) {
          <h3>{{ answer.qstn_nm }}</h3>
          @if (!isBlank(answer.fdbck_vl)) {
            <p>{{ answer.fdbck_vl }}</p>
          }
          @if (answer.optn_nm) {
            <p>{{ answer.optn_nm }}</p>
          }
        }
      </section>
    }
  `,
  styles: `
    section {
      margin: 12px 16px;
      padding: 12px;
      border: 1px solid var(--app-line);
      border-radius: var(--app-radius);
      background: var(--app-paper);
    }
    h2,
    h3,
    p {
      margin: 0;
      font-size: 1rem;
      line-height: 1.4;
      overflow-wrap: anywhere;
    }
    h2 {
      font-size: 1.125rem;
      font-weight: 700;
    }
    h3 {
      margin-top: 12px;
      font-weight: 700;
    }
    .soft {
      color: var(--app-ink-soft);
    }
  `,
})
export class FeedbackCardComponent implements OnChanges {
  private readonly api = inject(Api);

  readonly ticket = input.required<TicketDetails>();

  protected readonly isBlank = isBlank;
  protected readonly feedback = new Loadable<TicketFeedback[]>([]);

  ngOnChanges() {
    this.feedback.clear();
    this.api.load(this.feedback, route`ctpt/feedback/details/${this.ticket().tckt_id}`, { quiet: true });
  }
}
