import { Component, inject, signal } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { addIcons } from '@app/providers/icons';
import personCircle from '@icons/person-circle.svg';
import { Messages } from '@app/providers/messages';
import { Screens } from '@app/providers/screens/screens';
import { SignOut } from '@app/providers/sign-out';
import { UserData } from '@app/providers/user-data';
import { UI_COMPONENTS } from '@app/ui/ui-components';

addIcons({ personCircle });

/** Shows the user name from the sign-up screen, and lets the user change it. */
@Component({
  selector: 'app-account',
  imports: [UI_COMPONENTS],
  templateUrl: './account.page.html',
  styleUrl: './account.page.css',
})
export default class AccountPage {
  private readonly userData = inject(UserData);
  private readonly signOut = inject(SignOut);
  private readonly messages = inject(Messages);
  private readonly alerts = inject(AlertController);
  protected readonly screens = inject(Screens);

  protected readonly username = signal<string | undefined>(undefined);

  protected async changeUsername() {
    const alert = await this.alerts.create({
      header: 'Change Username',
      inputs: [{ type: 'text', name: 'username', value: this.username(), placeholder: 'username' }],
      buttons: [
        { text: 'Cancel', role: 'cancel' },
        { text: 'Ok', role: 'confirm' },
      ],
    });
    await alert.present();
    const { role, data } = await alert.onDidDismiss();
    if (role !== 'confirm') return;
    await this.userData.setUsername(data.values.username);
    await this.getUsername();
  }

  protected logout() {
    return this.signOut.logOut('login');
  }

  protected showNotAvailable() {
    this.messages.toast('Not available yet', 3000, { outcome: 'news' });
  }

  protected async getUsername() {
    this.username.set(await this.userData.getUsername());
  }
}
