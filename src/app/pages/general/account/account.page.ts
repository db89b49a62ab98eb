import { Component, inject, signal } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { NavController } from '@ionic/angular/nav-controller';
import { addIcons } from 'ionicons';
import { personCircle } from 'ionicons/icons';
import { Messages } from '../../../providers/api-service/messages';
import { SignOut } from '../../../providers/sign-out';
import { UserData } from '../../../providers/user-data';
import { SmallPageComponent } from '../small-page/small-page.component';

addIcons({ personCircle });

/** The name that this phone's user chose at sign-up, and what can be done with it. */
@Component({
  selector: 'app-account',
  imports: [IonIcon, IonItem, IonLabel, IonList, SmallPageComponent],
  templateUrl: './account.page.html',
  styleUrl: './account.page.css',
})
export class AccountPage {
  private readonly userData = inject(UserData);
  private readonly signOut = inject(SignOut);
  private readonly messages = inject(Messages);
  private readonly alerts = inject(AlertController);
  private readonly nav = inject(NavController);

  protected readonly username = signal<string | undefined>(undefined);

  ionViewWillEnter() {
    return this.getUsername();
  }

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

  protected support() {
    this.nav.navigateForward('/support');
  }

  protected logout() {
    return this.signOut.logout('login');
  }

  protected notYet() {
    this.messages.toast('Not available yet', 3000);
  }

  private async getUsername() {
    this.username.set(await this.userData.getUsername());
  }
}
