import { Component, inject, input, linkedSignal, signal } from '@angular/core';
import { FormField, FormRoot, form, submit } from '@angular/forms/signals';
import { Api } from '@app/providers/api-service/api';
import { Messages, placeNow } from '@app/providers/messages';
import { Session } from '@app/providers/api-service/session';
import { UserRecord } from '@app/providers/api-service/session.records';
import { BLOCKS } from '@app/ui/blocks';
import { AuthFrameComponent } from '../auth-frame/auth-frame.component';
import { OneTimeCode } from '../one-time-code';
import { OtpBoxesComponent } from '../otp-boxes/otp-boxes.component';
import { WayIn } from '../way-in';

const FAILED = 'Session got expired/ Internet connection lost, please check.';

/** Second step of the login by one-time code: asks for the code. */
@Component({
  selector: 'app-usr-otp',
  imports: [BLOCKS, AuthFrameComponent, FormField, FormRoot, OtpBoxesComponent],
  templateUrl: './usr-otp.component.html',
})
export default class UsrOtpComponent {
  private readonly api = inject(Api);
  private readonly codes = inject(OneTimeCode);
  private readonly messages = inject(Messages);
  private readonly session = inject(Session);
  private readonly wayIn = inject(WayIn);

  /** Query parameter: the id of the one-time code. */
  readonly user = input<string>();
  readonly phonenumber = input('');

  protected readonly code = form(signal(''), { submission: { action: () => this.validateOTP() } });
  private readonly otpID = linkedSignal(() => this.user());

  protected resend() {
    return submit(this.code, async () => {
      const otpID = await this.codes.send(Number(this.phonenumber()));
      if (!otpID) return;
      this.otpID.set(String(otpID));
      this.code().value.set('');
    });
  }

  private async validateOTP() {
    const otp = this.code().value();
    if (otp.length !== 4) return this.messages.toast('Please enter valid OTP', 4000, { dismiss: true });
    this.session.beginLogin();
    const reply = await this.api.reply<UserRecord>('auth2/ss/app/validate-otp', {
      post: { phno: String(this.phonenumber()), otp, otpID: String(this.otpID()) },
      overlay: true,
      failed: FAILED,
      ms: 4000,
    });
    const at = placeNow();
    if (reply?.status === 200 && reply.data?.user) await this.wayIn.codeLogin(reply.data);
    else if (reply)
      this.messages.toast(reply.message || FAILED, 4000, { dismiss: true, outcome: 'failure', at });
  }
}
