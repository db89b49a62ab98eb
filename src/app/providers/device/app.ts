import { Injectable, inject } from '@angular/core';
import { App } from '@capacitor/app';
import { Platform } from '@ionic/angular/platform';
import { environment } from '@environment';

/** The installed app: its version, its events (pause, resume, back button) and its page in the app store. */
@Injectable({ providedIn: 'root' })
export class DeviceApp {
  private readonly platform = inject(Platform);

  /** The operating system as the server names it: `md` stands for everything except iPhones and iPads. */
  readonly os = this.platform.is('ios') ? 'ios' : 'md';

  /** Returns the app's version; an empty string if it is unknown, as in a browser. */
  async version(): Promise<string> {
    try {
      return (await App.getInfo()).version;
    } catch {
      return '';
    }
  }

  onPause(act: () => void) {
    return App.addListener('pause', act);
  }

  onResume(act: () => void) {
    return App.addListener('resume', act);
  }

  /** Calls `act` once, the next time the user returns to the app: for example from the phone's settings. */
  async onNextResume(act: () => void) {
    const resumed = await this.onResume(() => {
      resumed.remove();
      act();
    });
  }

  /**
   * Opens this app's page in the phone's app store. Android needs the `packageId`, iPhones `environment.appStoreId`.
   */
  openStore(packageId: string) {
    const { appStoreId } = environment;
    location.href =
      this.os === 'ios'
        ? `itms-apps://apps.apple.com/${appStoreId && `app/id${appStoreId}`}`
        : `market://details?id=${encodeURIComponent(packageId)}`;
  }

  /**
   * Calls `act` when the user taps the phone's back button. If there are several listeners, only the one with the
   * highest priority is called.
   */
  onBackButton(priority: number, act: () => unknown) {
    // `void`: if the UI kit got a promise here, it would ignore the back button until the promise resolves.
    return this.platform.backButton.subscribeWithPriority(priority, () => void act());
  }

  exit() {
    return App.exitApp();
  }
}
