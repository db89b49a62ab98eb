import { Injectable, inject } from '@angular/core';
import { App } from '@capacitor/app';
import { Platform } from '@ionic/angular/platform';
import { environment } from '@environment';

/** The installed app: its version, and its comings and goings. */
@Injectable({ providedIn: 'root' })
export class DeviceApp {
  private readonly platform = inject(Platform);

  /** As the server calls it. */
  readonly os = this.platform.is('ios') ? 'ios' : 'md';

  /** Empty where the device can't tell, as in a browser. */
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

  /** When the user is back from where the app has sent them. */
  async onNextResume(act: () => void) {
    const resumed = await this.onResume(() => {
      resumed.remove();
      act();
    });
  }

  /** Opens the phone's app store at this app. An iPhone knows it by the store's own number only. */
  openStore(packageId: string) {
    const { appStoreId } = environment;
    location.href =
      this.os === 'ios'
        ? `itms-apps://apps.apple.com/${appStoreId && `app/id${appStoreId}`}`
        : `market://details?id=${encodeURIComponent(packageId)}`;
  }

  /**
   * Of several listeners, the one with the highest priority is told. The kit gets nothing to wait for: until then the
   * button would be dead.
   */
  onBackButton(priority: number, act: () => unknown) {
    return this.platform.backButton.subscribeWithPriority(priority, () => void act());
  }

  exit() {
    return App.exitApp();
  }
}
