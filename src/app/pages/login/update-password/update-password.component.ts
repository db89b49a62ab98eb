import { Component, inject, signal, viewChild } from '@angular/core';
import { FormField, FormRoot, form } from '@angular/forms/signals';
import { IonButton } from '@ionic/angular/ion-button';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { addIcons } from 'ionicons';
import { callOutline } from 'ionicons/icons';
import { ApiService } from '../../../providers/api-service/api.service';
import { Ask } from '../../../providers/api-service/ask';
import { Session } from '../../../providers/api-service/session';
import { PasswordPairComponent } from '../../../ui/password-pair/password-pair.component';
import { TextFieldComponent } from '../../../ui/text-field/text-field.component';
import { AuthFrameComponent } from '../auth-frame/auth-frame.component';

addIcons({ callOutline });

/** An account whose password has to change first. Then the user logs in with the new one. */
@Component({
  selector: 'app-update-password',
  imports: [
    AuthFrameComponent,
    FormField,
    FormRoot,
    IonButton,
    PasswordPairComponent,
    TextFieldComponent,
    TranslatePipe,
  ],
  template: `
    <app-auth-frame back>
      <form class="app-form" [formRoot]="phone">
        <h1>{{ 'UPDATE PASSWORD' | translate }}</h1>
        <app-text-field digits icon="call-outline" [label]="'Phone Number' | translate" [formField]="phone" />
        <app-password-pair [(password)]="password" [(again)]="again" />
        <ion-button type="submit" expand="block">{{ 'Submit' | translate }}</ion-button>
      </form>
    </app-auth-frame>
  `,
})
export class UpdatePasswordComponent {
  private readonly api = inject(ApiService);
  private readonly ask = inject(Ask);
  private readonly session = inject(Session);
  private readonly nav = inject(NavController);

  protected readonly phone = form(signal(''), { submission: { action: () => this.submit() } });
  protected readonly password = signal('');
  protected readonly again = signal('');
  private readonly pair = viewChild.required(PasswordPairComponent);

  private async submit() {
    const phone = this.phone().value();
    const password = this.password();
    if (!phone || !password || !this.again()) return this.say(4000, 'Please fill all required fields');
    if (!this.pair().same()) return this.say(4000, 'Passwords do not match. Please try again.');

    const body = { password, phoneNumber: Number(phone), user: this.session.user()?.usr_id };
    const changed = await this.ask.done(this.api.create('auth2/admin/update/password', body), {
      failed: 'Error updating password. Please try again.',
      ms: 4000,
      dismiss: true,
    });
    if (!changed) return;
    this.say(6000, 'Password Updated. Please login again with your new password');
    await this.nav.navigateRoot('/userlogin');
  }

  private say(ms: number, text: string) {
    this.api.presentToast(ms, text);
  }
}
