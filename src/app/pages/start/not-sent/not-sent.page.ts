import { Component, inject, input } from '@angular/core';
import { KeyValueStore } from '@app/providers/device/key-value-store';
import { discardForm } from '@app/providers/forms/entry';
import { GoOn } from '@app/providers/forms/go-on';
import { KeptForm, keptForms } from '@app/providers/forms/kept-entries';
import { Loaded } from '@app/providers/loaded';
import { Messages } from '@app/providers/messages';
import { SignOut } from '@app/providers/sign-out';
import { BLOCKS } from '@app/ui/blocks';

/** What the user has entered and not sent, before they log out. */
@Component({
  selector: 'app-not-sent',
  imports: [BLOCKS],
  template: `
    <app-page heading="Not sent yet" (entered)="load()">
      <app-load-state [loaded]="forms" empty="Everything is sent.">
        @for (form of forms.value(); track form[0]) {
          @let its = form[1];
          <section>
            <h2>{{ its.heading }}</h2>
            @if (its.text) {
              <p>{{ its.text }}</p>
            }
            @if (its.over) {
              <p class="over">{{ its.over }}</p>
            } @else if (its.unsure) {
              <p class="over">It may have been saved already.</p>
            }
            <div class="app-buttons">
              <ion-button fill="outline" color="danger" (click)="discard(form)">Discard</ion-button>
              @if (!its.over) {
                <ion-button (click)="goOn.open(form[0], its)">Open</ion-button>
              }
            </div>
          </section>
        }
      </app-load-state>
      <ion-footer>
        <ion-button class="app-next" expand="block" (click)="signOut.leave(next(), true)">Log out</ion-button>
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
    .over {
      font-weight: 600;
    }
    .app-buttons {
      padding-inline: 0;
    }
  `,
})
export class NotSentPage {
  private readonly messages = inject(Messages);
  private readonly store = inject(KeyValueStore);
  protected readonly goOn = inject(GoOn);
  protected readonly signOut = inject(SignOut);

  /** Where the logout leads, from the address. */
  readonly next = input<'userlogin' | 'login'>();

  protected readonly forms = new Loaded<Awaited<ReturnType<typeof keptForms>>>([]);

  protected async load() {
    this.forms.take(await keptForms(this.store));
  }

  protected async discard([name, { heading, text }]: readonly [string, KeptForm]) {
    if (!(await this.messages.confirm('Discard what you entered?', [heading, text].join(': '), 'Discard')))
      return;
    await discardForm(this.store, name);
    await this.load();
  }
}
