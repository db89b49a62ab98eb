import { Injectable, inject } from '@angular/core';
import { App } from '@capacitor/app';
import { Platform } from '@ionic/angular/platform';
import { environment } from '@environment';

/** The installed app: its version, its events and its page in the app store. */
@Injectable({ providedIn: 'root' })
export class DeviceApp {
  private readonly platform = inject(Platform);

  /** The operating system, as the server calls it: `ios`, or `md` for all others. */
  readonly os = this.platform.is('ios') ? 'ios' : 'md';

  /** Returns the app's version; an empty string in a browser. */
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

  async onNextResume(act: () => void) {
    const resumed = await this.onResume(() => {
      resumed.remove();
      act();
    });
  }

  openStore(packageId: string) {
    const { appStoreId } = environment;
    location.href =
      this.os === 'ios'
        ? `itms-apps://apps.apple.com/${appStoreId && `app/id${appStoreId}`}`
        : `market://details?id=${encodeURIComponent(packageId)}`;
  }

  /** Only the listener with the highest priority is called. */
  onBackButton(priority: number, act: () => unknown) {
    // The UI kit ignores the back button while a returned promise is pending. So return nothing.
    return this.platform.backButton.subscribeWithPriority(priority, () => void act());
  }

  exit() {
    return App.exitApp();
  }
}
