import { Component, inject, input } from '@angular/core';
import { discardForm } from '@app/providers/forms/closings';
import { DraftOpener } from '@app/providers/forms/draft-opener';
import { Drafts, ListedDraft } from '@app/providers/forms/drafts';
import { Loadable } from '@app/providers/loadable';
import { Messages } from '@app/providers/messages';
import { SignOut } from '@app/providers/sign-out';
import { UI_COMPONENTS } from '@app/ui/ui-components';

/** Lists the user's drafts before a logout deletes them. */
@Component({
  selector: 'app-not-sent',
  imports: [UI_COMPONENTS],
  template: `
    <app-page heading="Not sent yet" (entered)="load()">
      <app-load-state [loadable]="listedDrafts" empty="Nothing is waiting to be sent.">
        @for (form of listedDrafts.value(); track form.name) {
          <section>
            <h2>{{ form.heading }}</h2>
            @if (form.svmName) {
              <p>{{ form.svmName }}</p>
            }
            @if (form.text) {
              <p>{{ form.text }}</p>
            }
            @if (form.whyNot) {
              <p class="why">{{ form.whyNot }}</p>
            } @else if (form.unsure) {
              <p class="why">It may have been saved already.</p>
            }
            <div class="app-buttons">
              <ion-button fill="outline" color="danger" (click)="discard(form)">Discard</ion-button>
              @if (!form.whyNot) {
                <ion-button (click)="draftOpener.open(form.name, form)">Open</ion-button>
              }
            </div>
          </section>
        }
      </app-load-state>
      <ion-footer>
        <ion-button class="app-next" expand="block" (click)="signOut.logOut(next(), true)"
          >Log out</ion-button
        >
      </ion-footer>
    </app-page>
  `,
  styles: `
    section {
      padding: 16px 16px 0;
      border-bottom: 1px solid var(--app-line);
      background: var(--app-paper);
    }
    h2 {
      margin: 0;
      font-size: 1.125rem;
      font-weight: 700;
    }
    p {
      margin: 4px 0 0;
      overflow-wrap: anywhere;
    }
    .why {
      font-weight: 600;
    }
    .app-buttons {
      padding-inline: 0;
    }
  `,
})
export default class NotSentPage {
  private readonly drafts = inject(Drafts);
  private readonly messages = inject(Messages);
  protected readonly draftOpener = inject(DraftOpener);
  protected readonly signOut = inject(SignOut);

  /** Route parameter: the login screen to open after the logout. */
  readonly next = input<'userlogin' | 'login'>();

  protected readonly listedDrafts = new Loadable<ListedDraft[]>([]);

  protected async load() {
    this.listedDrafts.setData(await this.drafts.list());
  }

  protected async discard(form: ListedDraft) {
    const { name, heading, text } = form;
    const enteredText = [heading, text].filter(Boolean).join(': ');
    if (!(await this.messages.confirm('Discard what you entered?', enteredText, 'Discard'))) return;
    await discardForm(this.drafts, name, form);
    await this.load();
  }
}
