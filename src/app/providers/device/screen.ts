import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { SplashScreen } from '@capacitor/splash-screen';
import { StatusBar } from '@capacitor/status-bar';

/** The phone's status bar and splash screen. */
@Injectable({ providedIn: 'root' })
export class DeviceScreen {
  /** Hides the status bar and the splash screen, so that the app fills the whole screen. */
  async clear() {
    if (!Capacitor.isNativePlatform()) return;
    await Promise.allSettled([StatusBar.hide(), SplashScreen.hide()]);
  }
}
