import { Component, computed, input } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import happyOutline from '@icons/happy-outline.svg';
import sadOutline from '@icons/sad-outline.svg';
import { isFlagSet } from '@app/providers/compare';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { FeedbackAnswer, FeedbackListRow } from './feedback.records';

addIcons({ happyOutline, sadOutline });

const answerTextOf = ({ hndlr_tx, optn_nm, fdbck_vl }: FeedbackAnswer) =>
  ({ single_select: optn_nm, text: fdbck_vl })[hndlr_tx ?? ''];

/** A citizen's feedback on one ticket: each question with its answer. */
@Component({
  selector: 'app-feedback-detail',
  imports: [UI_COMPONENTS],
  template: `
    <app-page heading="Feedback Details" [subheading]="'' + options().tckt_id">
      <app-label-rows [rows]="rows()" />
      @for (answer of answers(); track $index) {
        <h2 class="app-heading">{{ answer.question }}</h2>
        <p [class.good]="answer.isPositive">
          <ion-icon
            role="img"
            [name]="answer.isPositive ? 'happy-outline' : 'sad-outline'"
            [attr.aria-label]="answer.isPositive ? 'Positive' : 'Negative'"
          />
          {{ answer.text }}
        </p>
      }
    </app-page>
  `,
  styles: `
    p {
      display: flex;
      align-items: center;
      gap: 8px;
      margin: 0 16px;
      padding: 12px;
      border-radius: var(--app-radius);
      font-size: 1rem;
      overflow-wrap: anywhere;
      background: var(--app-danger-soft);
    }
    .good {
      background: var(--app-success-soft);
    }
    ion-icon {
      flex: none;
      font-size: 24px;
    }
  `,
})
export class FeedbackDetailPage {
  readonly options = input.required<FeedbackListRow>();

  protected readonly rows = computed((): LabelRow[] => [
    ['Category', this.options().tckt_ctgry_nm],
    ['Sub-category', this.options().tckt_sb_ctgry_nm],
    ['Created by', this.options().ctzn_nm],
  ]);
  protected readonly answers = computed(() =>
    (this.options().atchmnts ?? []).map((it) => ({
      question: it.qstn_nm,
      text: answerTextOf(it),
      isPositive: isFlagSet(it.ans_ys_in),
    })),
  );
}
