import { Component, computed, effect, inject, signal, untracked, viewChild } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Messages } from '@app/providers/messages';
import { Records } from '@app/providers/records/records';
import { route } from '@app/providers/api-service/route';
import { DraftForm } from '@app/providers/forms/draft-form';
import { Loadable } from '@app/providers/loadable';
import { Screens, openedRecord } from '@app/providers/screens/screens';
import { describeValues } from '@app/town/record-form/shared-form';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Values, isBlank } from '@app/ui/fields/fields';
import { FieldsComponent } from '@app/ui/fields/fields.component';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { Question } from './feedback.records';
import { withAnswers, toFields } from './questionnaire';

/** Form for feedback on a ticket or on a public facility. */
@Component({
  selector: 'app-create-feedback',
  imports: [UI_COMPONENTS],
  templateUrl: './create-feedback.page.html',
})
export default class CreateFeedbackPage {
  private readonly api = inject(Api);
  private readonly messages = inject(Messages);
  private readonly records = inject(Records);
  private readonly screens = inject(Screens);

  protected readonly topic = openedRecord<'/app/tabs/feedback/questions'>();
  protected readonly detailRows = computed((): LabelRow[] => {
    const { category, session } = this.topic() ?? {};
    if (!session) return [];
    return [
      ['Category', `${category?.tckt_ctgry_nm ?? ''}\u200b(${session.tckt_id})`],
      ...(session.tckt_sb_ctgry_nm ? [['Sub-category', session.tckt_sb_ctgry_nm] as const] : []),
      ['Status', session.tckt_sts_nm],
    ];
  });
  private readonly questionsRoute = computed(() => {
    const id = this.topic()?.category?.tckt_ctgry_id;
    return id ? route`support/feedback/questions/${id}` : 'ctpt/feedback/questions';
  });
  protected readonly questions = new Loadable<Question[]>([]);
  protected readonly fields = computed(() => toFields(this.questions.value()));
  private readonly fieldsComponent = viewChild(FieldsComponent);

  protected readonly typedAnswers = signal<Values>({});
  protected readonly comment = signal('');
  protected readonly rate = signal<number | null | undefined>(null);
  protected readonly draftForm = new DraftForm(
    () => `feedback ${this.topic()?.session?.tckt_id ?? ''}`,
    { typed: this.typedAnswers, comment: this.comment, rate: this.rate },
    {
      describe: (changedKeys) =>
        [
          this.topic()?.session?.tckt_id,
          describeValues({ fields: this.fields() }, {}, changedKeys, this.typedAnswers()),
          this.comment(),
          this.rate() && `Your rating: ${this.rate()}`,
        ]
          .filter(Boolean)
          .join(', '),
    },
  );

  constructor() {
    effect(() => {
      const rte = this.questionsRoute();
      untracked(() => this.loadQuestions(rte));
    });
  }

  /** Reloads the questions and removes the answers. The comment and rating stay. */
  protected async reset() {
    const hasNoAnswers = Object.values(this.typedAnswers()).every(isBlank);
    if (!hasNoAnswers && !(await this.messages.confirm('Reset', 'Remove all answers?', 'Reset'))) return;
    await this.loadQuestions(this.questionsRoute(), true);
    if (this.questions.state() === 'ready') this.typedAnswers.set({});
  }

  protected async submit() {
    const fieldsComponent = this.fieldsComponent();
    const typedAnswers = fieldsComponent ? fieldsComponent.complete() : {};
    if (!typedAnswers) return;
    const { category, session: subcategory } = this.topic() ?? {};
    const answers = {
      qstns: withAnswers(this.questions.value(), typedAnswers),
      category,
      subcategory,
      rate: this.rate() ?? undefined,
      cmnt_tx: this.comment(),
    };
    const sent = await this.records.add({
      sender: this.draftForm,
      parent: 'none',
      request: () => ['support/feedback/answers', answers],
      requiredReplyData: true,
      done: 'Thanks for providing feedback ',
      hasDismissButton: true,
      failed: 'Your feedback could not be sent.',
    });
    // The back button shouldn't open the form again.
    if (sent) await this.screens.navigateRoot('/app/tabs/feedback', { replaceUrl: true });
  }

  private loadQuestions(rte: string, overlay = false) {
    return this.api.load(this.questions, rte, { overlay, failed: 'Error while feching feedback questions' });
  }
}
