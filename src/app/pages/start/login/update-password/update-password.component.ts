import { Component, inject, signal, viewChild } from '@angular/core';
import { FormField, FormRoot, form, pattern, required } from '@angular/forms/signals';
import { addIcons } from '@app/providers/icons';
import callOutline from '@icons/call-outline.svg';
import { Records } from '@app/providers/records/records';
import { Messages } from '@app/providers/messages';
import { Session } from '@app/providers/api-service/session';
import { SessionEndHandler } from '@app/providers/api-service/session-end-handler';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { PasswordPairComponent } from '@app/ui/password-pair/password-pair.component';
import { PHONE_PATTERN } from '@app/ui/text-field/normalise-input';
import { AuthFrameComponent } from '../auth-frame/auth-frame.component';

addIcons({ callOutline });

/** Asks for a new password, if the server demands that during the login. */
@Component({
  selector: 'app-update-password',
  imports: [UI_COMPONENTS, AuthFrameComponent, FormField, FormRoot],
  template: `
    <app-auth-frame hasBackButton>
      <form class="app-form" [formRoot]="phone">
        <h1>{{ 'UPDATE PASSWORD' | translate }}</h1>
        <app-text-field
          inputKind="phone"
          icon="call-outline"
          [label]="'Phone Number' | translate"
          [formField]="phone"
        />
        <app-password-pair [(password)]="password" [(repeatedPassword)]="repeatedPassword" />
        <ion-button type="submit" expand="block">{{ 'Submit' | translate }}</ion-button>
      </form>
    </app-auth-frame>
  `,
})
export default class UpdatePasswordComponent {
  private readonly messages = inject(Messages);
  private readonly records = inject(Records);
  private readonly session = inject(Session);
  private readonly sessionEndHandler = inject(SessionEndHandler);

  protected readonly phone = form(
    signal(''),
    (it) => {
      required(it);
      pattern(it, ...PHONE_PATTERN);
    },
    { submission: { action: () => this.submit(), ignoreValidators: 'all' } },
  );
  protected readonly password = signal('');
  protected readonly repeatedPassword = signal('');
  private readonly passwordPair = viewChild.required(PasswordPairComponent);

  private async submit(): Promise<void> {
    const phone = this.phone().value();
    const password = this.password();
    if (!phone || !password || !this.repeatedPassword())
      return this.messages.toast('Please fill all required fields', 4000);
    if (this.phone().invalid()) return this.phone().focusBoundControl();
    if (this.passwordPair().lengthError())
      return this.messages.toast(this.passwordPair().lengthError(), 4000);
    if (!this.passwordPair().checkMatch())
      return this.messages.toast('Passwords do not match. Please try again.', 4000);

    const body = { password, phoneNumber: Number(phone), user: this.session.user()?.usr_id };
    const changed = await this.records.send('auth2/admin/update/password', body, {
      sender: this,
      failed: 'Error updating password. Please try again.',
      unconfirmedAdvice: 'But it may have been changed: try to log in with it.',
      messageMs: 4000,
    });
    if (!changed) return;
    const language = this.session.storedText('lng')();
    const opening = this.sessionEndHandler.expire(
      'Password Updated. Please login again with your new password',
      6000,
    );
    if (language) this.session.store('lng', language);
    await opening;
  }
}
