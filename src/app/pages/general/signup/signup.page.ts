import { Component, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { UserData } from '../../../providers/user-data';
import { LocalField, LocalFormComponent } from '../local-form/local-form.component';
import { SmallPageComponent } from '../small-page/small-page.component';

/** Gives the phone's user a name for the account page. The server never hears of it. */
@Component({
  selector: 'app-signup',
  imports: [LocalFormComponent, SmallPageComponent],
  template: `
    <app-small-page heading="Signup">
      <app-local-form button="Create" [fields]="fields" (filled)="onSignup($event['Username'])" />
    </app-small-page>
  `,
})
export class SignupPage {
  private readonly userData = inject(UserData);
  private readonly nav = inject(NavController);

  protected readonly fields: LocalField[] = [
    { name: 'Username', label: 'Username' },
    { name: 'Password', label: 'Password', type: 'password' },
  ];

  protected onSignup(username: string) {
    this.userData.signup(username);
    this.nav.navigateForward('/app/tabs/grievances');
  }
}
