import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { SplashScreen } from '@capacitor/splash-screen';
import { StatusBar } from '@capacitor/status-bar';

@Injectable({ providedIn: 'root' })
export class DeviceScreen {
  async hideSplashAndStatusBar() {
    if (!Capacitor.isNativePlatform()) return;
    await Promise.allSettled([StatusBar.hide(), SplashScreen.hide()]);
  }
}
