import { Component, Injector, afterNextRender, inject, output, signal } from '@angular/core';
import { FormField, FormRoot, form, pattern, required, submit } from '@angular/forms/signals';
import { RouterLink } from '@angular/router';
import { addIcons } from '@app/providers/icons';
import callOutline from '@icons/call-outline.svg';
import { Api } from '@app/providers/api-service/api';
import { Messages } from '@app/providers/messages';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { MOBILE_PATTERN } from '@app/ui/text-field/normalise-input';
import { OtpBoxesComponent, completeCodeSchema } from '../otp-boxes/otp-boxes.component';
import { LoginFlow } from '../login-flow';

addIcons({ callOutline });

/** Login with a mobile number and a one-time code, instead of a password. */
@Component({
  selector: 'app-mobile-login',
  imports: [UI_COMPONENTS, FormField, FormRoot, OtpBoxesComponent, RouterLink],
  templateUrl: './mobile-login.component.html',
})
export class MobileLoginComponent {
  private readonly api = inject(Api);
  private readonly injector = inject(Injector);
  private readonly messages = inject(Messages);
  private readonly loginFlow = inject(LoginFlow);

  /** Returns to the password login. The value is the error to show there. */
  readonly leave = output<string>();

  protected readonly isCodeSent = signal(false);
  protected readonly error = signal('');
  protected readonly number = form(
    signal(''),
    (it) => {
      required(it, { message: 'Phone number is required.' });
      pattern(it, MOBILE_PATTERN, { message: 'Enter a valid 10-digit phone number.' });
    },
    { submission: { action: () => this.sendCode() } },
  );
  protected readonly code = form(signal(''), completeCodeSchema, {
    submission: { action: () => this.login() },
  });

  constructor() {
    afterNextRender(() => this.number().focusBoundControl());
  }

  protected resendCode() {
    return submit(this.number);
  }

  /** Requests a one-time code. A refusal shows no message: it would reveal which numbers have an account. */
  private async sendCode() {
    const reply = await this.api.getReply('auth2/admin/login/moblenum', {
      post: { phonenumber: Number(this.number().value()) },
      overlay: true,
      failed: 'Failed to send OTP. Please try again later.',
    });
    if (!reply) return;
    this.error.set('');
    this.code().value.set('');
    const isResent = this.isCodeSent();
    this.isCodeSent.set(reply.status === 200 && !!reply.data);
    if (!isResent || !this.isCodeSent()) return;
    // After "Resend" the screen looks the same, so show a message.
    this.messages.toast('OTP has been sent to mobile number ', 5000, { outcome: 'success' });
    this.focusCodeField();
  }

  private async login() {
    const failure = await this.loginFlow.login('auth2/admin/app/new/login/otp', {
      phonenumber: Number(this.number().value()),
      otp: this.code().value(),
    });
    if (!failure) return;
    if (failure.status === 200) return this.leave.emit(failure.text);
    this.error.set(failure.text);
    if (!failure.status) return;
    this.code().value.set('');
    this.focusCodeField();
  }

  /** Focuses the field for the code, once the loading overlay is gone. */
  private focusCodeField() {
    const read = () => this.code().focusBoundControl();
    afterNextRender({ read }, { injector: this.injector });
  }
}
