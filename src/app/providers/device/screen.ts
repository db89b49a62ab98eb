import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { SplashScreen } from '@capacitor/splash-screen';
import { StatusBar } from '@capacitor/status-bar';

/** What the phone shows over the app. */
@Injectable({ providedIn: 'root' })
export class DeviceScreen {
  /** Gives the whole screen to the app. */
  async clear() {
    if (!Capacitor.isNativePlatform()) return;
    await Promise.allSettled([StatusBar.hide(), SplashScreen.hide()]);
  }
}
