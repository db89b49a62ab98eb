import { Component, computed, effect, inject, linkedSignal, signal, viewChild } from '@angular/core';
import { FormField, FormRoot, form, pattern, required, submit } from '@angular/forms/signals';
import { NavController } from '@ionic/angular/nav-controller';
import { addIcons } from '@app/providers/icons';
import callOutline from '@icons/call-outline.svg';
import personOutline from '@icons/person-outline.svg';
import { Api } from '@app/providers/api-service/api';
import { Messages } from '@app/providers/messages';
import { TranslateConfigService } from '@app/providers/translate-config.service';
import { BLOCKS } from '@app/ui/blocks';
import { PasswordPairComponent } from '@app/ui/password-pair/password-pair.component';
import { PHONE } from '@app/ui/text-field/typed';
import { AuthFrameComponent } from '../auth-frame/auth-frame.component';
import { Captcha } from '../captcha-row/captcha';
import { CaptchaRowComponent } from '../captcha-row/captcha-row.component';
import { OtpBoxesComponent, complete } from '../otp-boxes/otp-boxes.component';

addIcons({ callOutline, personOutline });

type Option = 'password' | 'username';

interface CodeSent {
  otpID?: number | string;
  success_msg?: string;
}

const OPTIONS: { value: Option; label: string }[] = [
  { value: 'password', label: 'Password' },
  { value: 'username', label: 'Username' },
];

const FAILED = 'Failed to reach the server. Please try again later.';

/**
 * For users who can't log in: sets a new password, or has their user name sent to their phone. Both need a one-time
 * code.
 */
@Component({
  selector: 'app-forgot-pwd',
  imports: [BLOCKS, AuthFrameComponent, CaptchaRowComponent, FormField, FormRoot, OtpBoxesComponent],
  templateUrl: './forgot-pwd.component.html',
  styleUrl: './forgot-pwd.component.css',
})
export default class ForgotPwdComponent {
  private readonly api = inject(Api);
  private readonly messages = inject(Messages);
  private readonly nav = inject(NavController);
  private readonly language = inject(TranslateConfigService);

  protected readonly telugu = computed(() => this.language.getSelectedLanguage()() === 'te');
  protected readonly options = OPTIONS;
  protected readonly option = signal<Option>('password');
  protected readonly captcha = new Captcha('auth2/admin/login/captcha');
  protected readonly request = form(
    signal({ username: '', phone: '', captcha: '' }),
    (field) => {
      required(field.username, { when: () => this.option() === 'password' });
      required(field.phone);
      pattern(field.phone, ...PHONE);
      required(field.captcha);
    },
    { submission: { action: () => this.sendOtp() } },
  );

  protected readonly sent = signal<CodeSent | undefined>(undefined);
  protected readonly expired = linkedSignal({ source: this.sent, computation: () => false });
  protected readonly code = form(signal(''), complete, {
    submission: { action: () => (this.option() === 'password' ? this.submitOtp() : this.submtOtpusr()) },
  });
  protected readonly password = signal('');
  protected readonly again = signal('');
  private readonly pair = viewChild(PasswordPairComponent);

  constructor() {
    effect((onCleanup) => {
      if (!this.sent()) return;
      const countdown = setTimeout(() => this.expired.set(true), 60_000);
      onCleanup(() => clearTimeout(countdown));
    });
  }

  protected languageChanged(telugu: boolean) {
    this.language.setLanguage(telugu ? 'te' : 'en');
  }

  protected onOptionChange(option: Option) {
    this.option.set(option);
    this.sent.set(undefined);
    this.request().reset({ username: '', phone: '', captcha: '' });
    this.captcha.renew();
  }

  protected resend() {
    return submit(this.request);
  }

  private async sendOtp() {
    const { username, phone, captcha } = this.request().value();
    const post = { phonenumber: phone, captcha, captchaID: this.captcha.id() };
    this.sent.set(undefined);
    const reply =
      this.option() === 'password'
        ? await this.call('auth2/admin/forgot-password/send-otp', { username, ...post })
        : await this.call('auth2/admin/send-username', post);
    if (reply?.status !== 200) {
      this.renewCaptcha();
      if (reply) this.tell('OTP Alert!', reply.message);
      return;
    }
    this.code().value.set('');
    this.password.set('');
    this.again.set('');
    this.sent.set(reply.data ?? {});
    const masked = `XXXXXX${phone.slice(-4)}`;
    this.tell('OTP Alert!', reply.data?.success_msg || `OTP sent to your registered Mobile Number ${masked}`);
  }

  /** Sends the new password with the one-time code. */
  private async submitOtp() {
    const password = this.password();
    if (!this.pair()?.same() || !password) return void this.tell('Password Alert!', 'Password not matched.');
    if (this.pair()?.fault()) return void this.tell('Password Alert!', this.pair()!.fault());
    const { username } = this.request().value();
    const reply = await this.call(
      'auth2/admin/forgot-password/validate-otp',
      { username, password, ...this.proof() },
      '',
    );
    if (!reply)
      return this.messages.toast('It may have been changed: try to log in with it.', 8000, {
        outcome: 'failure',
      });
    if (reply.status !== 200) return void this.tell('Password Alert!', reply.message);
    this.sent.set(undefined);
    await this.tell('Password Alert!', 'Password changed successfully .');
    await this.nav.navigateRoot('/userlogin');
  }

  /** Sends the entered code. The server then sends the user name to the phone. */
  private async submtOtpusr() {
    const proof = this.proof();
    this.sent.set(undefined);
    const reply = await this.call('auth2/admin/forgot-user/validate-otp', proof);
    if (reply?.status === 200) {
      this.tell(' Alert!', 'User ID sent to your registered Mobile Number. Please sign in again');
      await this.nav.navigateRoot('/userlogin');
      return;
    }
    this.renewCaptcha();
    if (reply) this.tell('User ID Alert!', reply.message);
  }

  private renewCaptcha() {
    this.captcha.renew();
    this.request.captcha().value.set('');
  }

  private proof() {
    return {
      phonenumber: this.request.phone().value(),
      otpID: this.sent()?.otpID,
      otp: this.code().value(),
    };
  }

  private call(rte: string, post: object, failed = FAILED) {
    return this.api.reply<CodeSent>(rte, { post, failed, overlay: true });
  }

  private tell(header: string, text = FAILED) {
    return this.messages.tell(header, text);
  }
}
