import { Component, inject, signal } from '@angular/core';
import { FormField, FormRoot, form, pattern, required } from '@angular/forms/signals';
import { NavController } from '@ionic/angular/nav-controller';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { MOBILE_PATTERN } from '@app/ui/text-field/normalise-input';
import { AuthFrameComponent } from '../auth-frame/auth-frame.component';
import { OneTimeCode } from '../one-time-code';

const INVALID_NUMBER_MESSAGE = 'Please enter valid phone number';

/** First step of the login by one-time code: asks for the mobile number. */
@Component({
  selector: 'app-login-page',
  imports: [UI_COMPONENTS, AuthFrameComponent, FormField, FormRoot],
  template: `
    <app-auth-frame hasBackButton>
      <form class="app-form" [formRoot]="number">
        <fieldset>
          <legend>
            <h1>{{ 'Mobile' | translate }}</h1>
          </legend>
          <app-text-field
            inputKind="phone"
            [label]="'Enter Mobile Number Here' | translate"
            [formField]="number"
          />
        </fieldset>
        <ion-button type="submit" expand="block">{{ 'Generate OTP' | translate }}</ion-button>
      </form>
    </app-auth-frame>
  `,
  styles: `
    fieldset {
      margin: 0;
      padding: 0;
      border: 0;
    }
    h1 {
      margin: 0 0 8px;
      font-size: 1rem;
      font-weight: 600;
    }
  `,
})
export default class LoginPage {
  private readonly oneTimeCode = inject(OneTimeCode);
  private readonly navController = inject(NavController);

  protected readonly number = form(
    signal(''),
    (it) => {
      required(it, { message: INVALID_NUMBER_MESSAGE });
      pattern(it, MOBILE_PATTERN, { message: INVALID_NUMBER_MESSAGE });
    },
    { submission: { action: () => this.sendCode() } },
  );

  private async sendCode() {
    const phonenumber = Number(this.number().value());
    const codeId = await this.oneTimeCode.send(phonenumber);
    if (codeId)
      await this.navController.navigateForward('/otp', { queryParams: { user: codeId, phonenumber } });
  }
}
