import { Component, effect, inject, input, signal } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Records } from '@app/providers/records/records';
import { formatDate } from '@app/providers/days';
import { DraftForm } from '@app/providers/forms/draft-form';
import { Loadable } from '@app/providers/loadable';
import { currentUrl } from '@app/providers/messages';
import { sameValue } from '@app/providers/compare';
import { Screens } from '@app/providers/screens/screens';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { RoadComment, RoadKey } from './trees.records';

const COMMENTS_ROUTE = 'rivo/comments/list';

/** Buttons to add a comment on a road, and to view all comments. */
@Component({
  selector: 'app-road-comments',
  imports: [UI_COMPONENTS],
  template: `
    <ion-button fill="outline" (click)="isAddSheetOpen.set(true)">Add Comment</ion-button>
    <ion-button fill="outline" (click)="view()">View Comments</ion-button>
    <app-sheet [heading]="heading" [(open)]="isAddSheetOpen" (closedByUser)="discardText()">
      <app-text-area label="Comment" [(value)]="text" />
      <ion-button class="app-next" expand="block" [disabled]="!text().trim()" (click)="submit()"
        >Submit</ion-button
      >
    </app-sheet>
    <app-sheet heading="View Comments" [(open)]="isListSheetOpen">
      <app-load-state empty="No comments yet" [loadable]="comments">
        @for (comment of comments.value(); track $index) {
          <p>
            <small>{{ formatDate(comment.i_ts, 'comment') }}</small>
            {{ comment.cmnt_tx }}
          </p>
        }
      </app-load-state>
    </app-sheet>
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(min(100%, 8rem * var(--app-zoom)), 1fr));
      gap: 8px;
      padding: 0 16px;
    }
    app-sheet {
      display: contents;
    }
    p {
      margin: 0;
      padding: 12px 0;
      border-top: 1px solid var(--app-line);
      white-space: pre-line;
    }
    small {
      display: block;
      font-size: 0.9375rem;
      color: var(--app-ink-soft);
    }
  `,
})
export class RoadCommentsComponent {
  private readonly api = inject(Api);
  private readonly records = inject(Records);

  readonly road = input.required<RoadKey>();

  protected readonly isAddSheetOpen = signal(false);
  protected readonly isListSheetOpen = signal(false);
  protected readonly comments = new Loadable<RoadComment[]>([]);
  protected readonly text = signal('');
  private readonly draftForm = new DraftForm(
    () => `comment on road ${this.road().rd_id}`,
    { text: this.text },
    {
      draftOwner: () => this.road().svm_id,
      arrivalCheck: (checks) =>
        checks.forNewRecord<RoadComment>(() => ({
          rte: COMMENTS_ROUTE,
          post: this.road(),
          idOf: ({ i_ts, cmnt_tx }) => `${i_ts} ${cmnt_tx}`,
          nameOf: ({ i_ts, cmnt_tx }) => `${formatDate(i_ts, 'comment')}: ${cmnt_tx ?? ''}`,
          isSimilar: ({ cmnt_tx }, { body }) => sameValue(cmnt_tx, body.comment),
        })),
    },
  );

  protected readonly heading = 'Add Your Comment';
  protected readonly formatDate = formatDate;

  constructor() {
    const screens = inject(Screens);
    // Tells the list of unsent forms on which screen this form is.
    effect(() => {
      this.road();
      const record = screens.recordOf(location.pathname);
      this.draftForm.screen.set({ heading: this.heading, at: currentUrl(), record });
    });
  }

  protected view() {
    this.isListSheetOpen.set(true);
    const failed = 'The comments could not be loaded.';
    return this.api.load(this.comments, COMMENTS_ROUTE, { post: this.road(), failed, messageMs: 4000 });
  }

  /** Deletes the text, unless it may be saved already. */
  protected discardText() {
    if (!this.draftForm.isUnconfirmed()) this.text.set('');
  }

  protected async submit() {
    const saved = await this.records.add({
      sender: this.draftForm,
      parent: 'none',
      request: () => ['rivo/comments/add', { comment: this.text(), ...this.road() }],
      done: 'Comment added successfully',
      showsServerMessage: true,
      failed: 'Failed to add comment',
      messageMs: 4000,
    });
    if (!saved) return;
    this.draftForm.reset();
    this.isAddSheetOpen.set(false);
  }
}
