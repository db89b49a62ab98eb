import { Injectable, inject } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import {
  Subject,
  concatMap,
  debounceTime,
  distinctUntilChanged,
  interval,
  merge,
  skip,
  startWith,
  switchMap,
  timer,
} from 'rxjs';
import { Messages } from './api-service/messages';
import { DeviceApp } from './device/app';
import { DeviceNetwork } from './device/network';

/** Tells the user, and the screens that follow it, when the connection is lost and when it is back. */
@Injectable({ providedIn: 'root' })
export class NetworkCheckService {
  private readonly app = inject(DeviceApp);
  private readonly network = inject(DeviceNetwork);
  private readonly alerts = inject(AlertController);
  private readonly messages = inject(Messages);

  private readonly changes = new Subject<boolean>();
  private notice?: HTMLIonAlertElement | HTMLIonToastElement;

  /** true: back, false: lost. */
  readonly networkStatus = this.changes.asObservable();

  /** Runs until the app ends, whoever is logged in: the login screen needs the network too. */
  startMonitoring() {
    const reported = new Subject<boolean>();
    const resumed = new Subject<void>();
    this.network.onChange((connected) => reported.next(connected));
    this.app.onResume(() => resumed.next());
    const asked = merge(timer(500), interval(30_000), resumed).pipe(
      switchMap(() => this.network.connected()),
    );
    merge(reported, asked)
      .pipe(debounceTime(300), startWith(true), distinctUntilChanged(), skip(1))
      .pipe(concatMap((connected) => this.tell(connected)))
      .subscribe((connected) => this.changes.next(connected));
  }

  private async tell(connected: boolean) {
    await this.notice?.dismiss();
    this.notice = await (connected ? this.showRestored() : this.showLost());
    return connected;
  }

  private showRestored() {
    return this.messages.toast('Internet connection is back!', 3000, { color: 'success' });
  }

  private async showLost() {
    const alert = await this.alerts.create({
      header: 'No Internet Connection',
      message: 'Please check your internet connection.',
      backdropDismiss: false,
      buttons: ['OK'],
    });
    await alert.present();
    setTimeout(() => alert.dismiss(), 5000);
    return alert;
  }
}
