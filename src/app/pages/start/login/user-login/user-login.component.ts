import { Component, inject, signal } from '@angular/core';
import { FormField, FormRoot, form, maxLength, required } from '@angular/forms/signals';
import { RouterLink } from '@angular/router';
import { addIcons } from '@app/providers/icons';
import headsetOutline from '@icons/headset-outline.svg';
import lockClosedOutline from '@icons/lock-closed-outline.svg';
import personOutline from '@icons/person-outline.svg';
import { DeviceKeyboard } from '@app/providers/device/keyboard';
import { ORGANISATION_NAMES } from '@app/providers/names';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Modals } from '@app/ui/page/modals';
import { AuthFrameComponent } from '../auth-frame/auth-frame.component';
import { Captcha } from '../captcha-row/captcha';
import { CaptchaRowComponent } from '../captcha-row/captcha-row.component';
import { MobileLoginComponent } from '../mobile-login/mobile-login.component';
import { LoginFlow } from '../login-flow';

addIcons({ headsetOutline, lockClosedOutline, personOutline });

/** The login, with a password or a mobile number. */
@Component({
  selector: 'app-user-login',
  imports: [
    UI_COMPONENTS,
    AuthFrameComponent,
    CaptchaRowComponent,
    FormField,
    FormRoot,
    MobileLoginComponent,
    RouterLink,
  ],
  templateUrl: './user-login.component.html',
  styleUrl: './user-login.component.css',
})
export class UserLoginComponent {
  private readonly loginFlow = inject(LoginFlow);
  private readonly modals = inject(Modals);

  protected readonly officials = ORGANISATION_NAMES.officials;
  protected readonly mode = signal<'name' | 'mobile'>('name');
  protected readonly captcha = new Captcha('auth2/ss/login/capcha');
  protected readonly error = signal('');
  protected readonly form = form(
    signal({ username: '', password: '', captcha: '' }),
    (field) => {
      maxLength(field.username, 20);
      maxLength(field.password, 20);
      maxLength(field.captcha, 3);
      for (const it of [field.username, field.password, field.captcha]) required(it);
    },
    { submission: { action: () => this.doLogin(), ignoreValidators: 'all' } },
  );

  constructor() {
    inject(DeviceKeyboard);
  }

  private async doLogin() {
    const { username, password, captcha } = this.form().value();
    if (!captcha) return this.error.set('Please enter valid captcha.');
    this.error.set('');
    const failure = await this.loginFlow.login('auth2/admin/app/new/login', {
      username,
      password,
      captcha: Number(captcha),
      captchaID: this.captcha.id(),
    });
    if (!failure) return;
    this.error.set(failure.text);
    if (!failure.status || failure.status === 200) return;
    this.captcha.reload();
    this.form.captcha().value.set('');
  }

  protected switchMode(mode: 'name' | 'mobile', error = '') {
    this.form().reset({ username: '', password: '', captcha: '' });
    this.error.set(error);
    this.mode.set(mode);
  }

  protected openSupportModal() {
    return this.modals.open(import('../support/support.component').then((m) => m.SupportComponent));
  }
}
