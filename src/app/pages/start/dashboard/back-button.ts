import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { Messages } from '@app/providers/messages';
import { DeviceApp } from '@app/providers/device/app';

/**
 * The phone's back button opens the previous screen or, on Home, asks whether to exit the app. Home creates this
 * service, so it works from the first visit there.
 */
@Injectable({ providedIn: 'root' })
export class BackButton {
  private readonly deviceApp = inject(DeviceApp);
  private readonly messages = inject(Messages);
  private readonly navController = inject(NavController);
  private readonly router = inject(Router);

  constructor() {
    this.deviceApp.onBackButton(10, () => this.back());
  }

  private async back() {
    if (this.router.url !== '/app/tabs/tickets') this.navController.back();
    else if (await this.messages.confirm('Exit App', 'Do you want to exit the app?', 'Exit'))
      this.deviceApp.exit();
  }
}
