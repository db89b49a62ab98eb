import { Component, inject, input, linkedSignal, signal } from '@angular/core';
import { FormField, FormRoot, form } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { ApiService } from '../../../providers/api-service/api.service';
import { Ask } from '../../../providers/api-service/ask';
import { encodeBase64 } from '../../../providers/api-service/base64';
import { Session } from '../../../providers/api-service/session';
import { UserRecord } from '../../../providers/api-service/session.records';
import { AuthFrameComponent } from '../auth-frame/auth-frame.component';
import { OneTimeCode } from '../one-time-code';
import { OtpBoxesComponent } from '../otp-boxes/otp-boxes.component';

/** The second half of the login with a one-time code alone. It opens the grievances, and no position. */
@Component({
  selector: 'app-usr-otp',
  imports: [AuthFrameComponent, FormField, FormRoot, IonButton, OtpBoxesComponent, TranslatePipe],
  templateUrl: './usr-otp.component.html',
})
export class UsrOtpComponent {
  private readonly api = inject(ApiService);
  private readonly ask = inject(Ask);
  private readonly http = inject(ApiService);
  private readonly codes = inject(OneTimeCode);
  private readonly session = inject(Session);
  private readonly nav = inject(NavController);

  /** The id of the code that was sent. */
  readonly user = input<string>();
  readonly phonenumber = input('');

  protected readonly code = form(signal(''), { submission: { action: () => this.validateOTP() } });
  private readonly otpID = linkedSignal(() => this.user());

  protected async resend() {
    const otpID = await this.codes.send(Number(this.phonenumber()));
    if (otpID) this.otpID.set(otpID);
  }

  private async validateOTP() {
    const otp = this.code().value();
    if (otp.length !== 4) return void this.api.showToast('Please enter valid OTP', 4000);
    const check = { phno: this.phonenumber(), otp, otpID: this.otpID() };
    const reply = await this.ask.old(this.http.validateOTP<UserRecord>(check), {
      failed: 'Session got expired/ Internet connection lost, please check.',
      ms: 4000,
      dismiss: true,
    });
    if (!reply) return;
    if (reply.status !== 200 || !reply.data) return void this.api.showToast(reply.message, 4000);

    this.session.dropPosition();
    this.session.storeRecord('UsrDtls', reply.data);
    this.session.store('loggedin', encodeBase64('yes'));
    this.session.storeRecord('mnuDtls', [
      { id: 1, nm: 'Home', icon: 'home' },
      { id: 2, nm: 'Logout', icon: 'log-out' },
    ]);
    await this.nav.navigateRoot('/app/tabs/grievances');
  }
}
