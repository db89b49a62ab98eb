import { Component, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { UserData } from '../../../providers/user-data';
import { Field } from '../../../ui/fields/fields';
import { LocalFormComponent } from '../local-form/local-form.component';
import { SmallPageComponent } from '../small-page/small-page.component';

/** Gives the phone's user a name for the account page. The server never hears of it. */
@Component({
  selector: 'app-signup',
  imports: [LocalFormComponent, SmallPageComponent],
  template: `
    <app-small-page heading="Signup">
      <app-local-form button="Create" [of]="fields" (filled)="onSignup('' + $event['Username'])" />
    </app-small-page>
  `,
})
export class SignupPage {
  private readonly userData = inject(UserData);
  private readonly nav = inject(NavController);

  protected readonly fields: Field[] = [
    { key: 'Username', label: 'Username', required: 'Username is required' },
    { key: 'Password', label: 'Password', kind: 'password', required: 'Password is required' },
  ];

  protected onSignup(username: string) {
    this.userData.signup(username);
    this.nav.navigateForward('/app/tabs/grievances');
  }
}
