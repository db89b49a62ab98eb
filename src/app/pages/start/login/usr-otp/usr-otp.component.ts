import { Component, inject, input, linkedSignal, signal } from '@angular/core';
import { FormField, FormRoot, form, submit } from '@angular/forms/signals';
import { Api } from '@app/providers/api-service/api';
import { Messages, currentUrl } from '@app/providers/messages';
import { Session } from '@app/providers/api-service/session';
import { UserRecord } from '@app/providers/api-service/session.records';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { AuthFrameComponent } from '../auth-frame/auth-frame.component';
import { OneTimeCode } from '../one-time-code';
import { OtpBoxesComponent } from '../otp-boxes/otp-boxes.component';
import { LoginFlow } from '../login-flow';

const FAILED_MESSAGE = 'Session got expired/ Internet connection lost, please check.';

/** Second step of the login by one-time code: asks for the code. */
@Component({
  selector: 'app-usr-otp',
  imports: [UI_COMPONENTS, AuthFrameComponent, FormField, FormRoot, OtpBoxesComponent],
  templateUrl: './usr-otp.component.html',
})
export default class UsrOtpComponent {
  private readonly api = inject(Api);
  private readonly oneTimeCode = inject(OneTimeCode);
  private readonly messages = inject(Messages);
  private readonly session = inject(Session);
  private readonly loginFlow = inject(LoginFlow);

  /** Query parameter: the id of the one-time code. */
  readonly user = input<string>();
  readonly phonenumber = input('');

  protected readonly code = form(signal(''), { submission: { action: () => this.validateOTP() } });
  private readonly otpID = linkedSignal(() => this.user());

  protected resendCode() {
    return submit(this.code, async () => {
      const otpID = await this.oneTimeCode.send(Number(this.phonenumber()));
      if (!otpID) return;
      this.otpID.set(String(otpID));
      this.code().value.set('');
    });
  }

  private async validateOTP() {
    const otp = this.code().value();
    if (otp.length !== 4)
      return this.messages.toast('Please enter valid OTP', 4000, { hasDismissButton: true });
    this.session.beginLogin();
    const reply = await this.api.getReply<UserRecord>('auth2/ss/app/validate-otp', {
      post: { phno: String(this.phonenumber()), otp, otpID: String(this.otpID()) },
      overlay: true,
      failed: FAILED_MESSAGE,
      messageMs: 4000,
    });
    const url = currentUrl();
    if (reply?.status === 200 && reply.data?.user) await this.loginFlow.loginWithCode(reply.data);
    else if (reply)
      this.messages.toast(reply.message || FAILED_MESSAGE, 4000, {
        hasDismissButton: true,
        outcome: 'failure',
        onlyAtUrl: url,
      });
  }
}
