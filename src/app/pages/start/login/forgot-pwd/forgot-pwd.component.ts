import { Component, computed, effect, inject, linkedSignal, signal, viewChild } from '@angular/core';
import { FormField, FormRoot, form, pattern, required, submit } from '@angular/forms/signals';
import { NavController } from '@ionic/angular/nav-controller';
import { addIcons } from '@app/providers/icons';
import callOutline from '@icons/call-outline.svg';
import personOutline from '@icons/person-outline.svg';
import { Api } from '@app/providers/api-service/api';
import { Messages } from '@app/providers/messages';
import { TranslateConfigService } from '@app/providers/translate-config.service';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { PasswordPairComponent } from '@app/ui/password-pair/password-pair.component';
import { PHONE_PATTERN } from '@app/ui/text-field/normalise-input';
import { AuthFrameComponent } from '../auth-frame/auth-frame.component';
import { Captcha } from '../captcha-row/captcha';
import { CaptchaRowComponent } from '../captcha-row/captcha-row.component';
import { OtpBoxesComponent, completeCodeSchema } from '../otp-boxes/otp-boxes.component';

addIcons({ callOutline, personOutline });

type ForgottenCredential = 'password' | 'username';

interface SentCode {
  otpID?: number | string;
  success_msg?: string;
}

const FORGOTTEN_CREDENTIALS: { value: ForgottenCredential; label: string }[] = [
  { value: 'password', label: 'Password' },
  { value: 'username', label: 'Username' },
];

const FAILED_MESSAGE = 'Failed to reach the server. Please try again later.';

/**
 * For users who can't log in: sets a new password, or has their user name sent to their phone. Both need a one-time
 * code.
 */
@Component({
  selector: 'app-forgot-pwd',
  imports: [UI_COMPONENTS, AuthFrameComponent, CaptchaRowComponent, FormField, FormRoot, OtpBoxesComponent],
  templateUrl: './forgot-pwd.component.html',
  styleUrl: './forgot-pwd.component.css',
})
export default class ForgotPwdComponent {
  private readonly api = inject(Api);
  private readonly messages = inject(Messages);
  private readonly navController = inject(NavController);
  private readonly translateConfig = inject(TranslateConfigService);

  protected readonly isTelugu = computed(() => this.translateConfig.getSelectedLanguage()() === 'te');
  protected readonly forgottenCredentials = FORGOTTEN_CREDENTIALS;
  protected readonly forgottenCredential = signal<ForgottenCredential>('password');
  protected readonly captcha = new Captcha('auth2/admin/login/captcha');
  protected readonly codeRequest = form(
    signal({ username: '', phone: '', captcha: '' }),
    (field) => {
      required(field.username, { when: () => this.forgottenCredential() === 'password' });
      required(field.phone);
      pattern(field.phone, ...PHONE_PATTERN);
      required(field.captcha);
    },
    { submission: { action: () => this.sendOtp() } },
  );

  protected readonly sentCode = signal<SentCode | undefined>(undefined);
  protected readonly isCodeExpired = linkedSignal({ source: this.sentCode, computation: () => false });
  protected readonly code = form(signal(''), completeCodeSchema, {
    submission: {
      action: () => (this.forgottenCredential() === 'password' ? this.submitOtp() : this.submtOtpusr()),
    },
  });
  protected readonly password = signal('');
  protected readonly repeatedPassword = signal('');
  private readonly passwordPair = viewChild(PasswordPairComponent);

  constructor() {
    effect((onCleanup) => {
      if (!this.sentCode()) return;
      const countdown = setTimeout(() => this.isCodeExpired.set(true), 60_000);
      onCleanup(() => clearTimeout(countdown));
    });
  }

  protected languageChanged(isTelugu: boolean) {
    this.translateConfig.setLanguage(isTelugu ? 'te' : 'en');
  }

  protected onOptionChange(forgottenPart: ForgottenCredential) {
    this.forgottenCredential.set(forgottenPart);
    this.sentCode.set(undefined);
    this.codeRequest().reset({ username: '', phone: '', captcha: '' });
    this.captcha.reload();
  }

  protected resendCode() {
    return submit(this.codeRequest);
  }

  private async sendOtp() {
    const { username, phone, captcha } = this.codeRequest().value();
    const post = { phonenumber: phone, captcha, captchaID: this.captcha.id() };
    this.sentCode.set(undefined);
    const reply =
      this.forgottenCredential() === 'password'
        ? await this.post('auth2/admin/forgot-password/send-otp', { username, ...post })
        : await this.post('auth2/admin/send-username', post);
    if (reply?.status !== 200) {
      this.reloadCaptcha();
      if (reply) this.showAlert('OTP Alert!', reply.message);
      return;
    }
    this.code().value.set('');
    this.password.set('');
    this.repeatedPassword.set('');
    this.sentCode.set(reply.data ?? {});
    const masked = `XXXXXX${phone.slice(-4)}`;
    this.showAlert(
      'OTP Alert!',
      reply.data?.success_msg || `OTP sent to your registered Mobile Number ${masked}`,
    );
  }

  /** Sends the new password with the one-time code. */
  private async submitOtp() {
    const password = this.password();
    if (!this.passwordPair()?.checkMatch() || !password)
      return void this.showAlert('Password Alert!', 'Password not matched.');
    if (this.passwordPair()?.lengthError())
      return void this.showAlert('Password Alert!', this.passwordPair()!.lengthError());
    const { username } = this.codeRequest().value();
    const reply = await this.post(
      'auth2/admin/forgot-password/validate-otp',
      { username, password, ...this.createVerificationData() },
      '',
    );
    if (!reply)
      return this.messages.toast('It may have been changed: try to log in with it.', 8000, {
        outcome: 'failure',
      });
    if (reply.status !== 200) return void this.showAlert('Password Alert!', reply.message);
    this.sentCode.set(undefined);
    await this.showAlert('Password Alert!', 'Password changed successfully .');
    await this.navController.navigateRoot('/userlogin');
  }

  /** Sends the entered code. The server then sends the user name to the phone. */
  private async submtOtpusr() {
    const verificationData = this.createVerificationData();
    this.sentCode.set(undefined);
    const reply = await this.post('auth2/admin/forgot-user/validate-otp', verificationData);
    if (reply?.status === 200) {
      this.showAlert(' Alert!', 'User ID sent to your registered Mobile Number. Please sign in again');
      await this.navController.navigateRoot('/userlogin');
      return;
    }
    this.reloadCaptcha();
    if (reply) this.showAlert('User ID Alert!', reply.message);
  }

  private reloadCaptcha() {
    this.captcha.reload();
    this.codeRequest.captcha().value.set('');
  }

  private createVerificationData() {
    return {
      phonenumber: this.codeRequest.phone().value(),
      otpID: this.sentCode()?.otpID,
      otp: this.code().value(),
    };
  }

  private post(rte: string, post: object, failed = FAILED_MESSAGE) {
    return this.api.getReply<SentCode>(rte, { post, failed, overlay: true });
  }

  private showAlert(header: string, text = FAILED_MESSAGE) {
    return this.messages.showAlert(header, text);
  }
}
