import { Component, inject } from '@angular/core';
import { Screens } from '@app/providers/screens/screens';
import { UserData } from '@app/providers/user-data';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Field } from '@app/ui/fields/fields';
import { LogoFormComponent } from '../logo-form/logo-form.component';

/** Asks for a user name. Only the phone stores it, for the account screen. */
@Component({
  selector: 'app-signup',
  imports: [UI_COMPONENTS, LogoFormComponent],
  template: `
    <app-page heading="Signup" menu>
      <app-logo-form submitLabel="Create" [fields]="fields" (submitted)="onSignup('' + $event['Username'])" />
    </app-page>
  `,
})
export default class SignupPage {
  private readonly userData = inject(UserData);
  private readonly screens = inject(Screens);

  protected readonly fields: Field[] = [
    { key: 'Username', label: 'Username', required: 'Username is required' },
    { key: 'Password', label: 'Password', kind: 'password', required: 'Password is required' },
  ];

  protected onSignup(username: string) {
    this.userData.signup(username);
    this.screens.open('/app/tabs/grievances');
  }
}
