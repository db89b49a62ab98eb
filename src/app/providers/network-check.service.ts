import { Injectable, inject } from '@angular/core';
import {
  Subject,
  debounceTime,
  distinctUntilChanged,
  interval,
  merge,
  skip,
  startWith,
  switchMap,
  timer,
} from 'rxjs';
import { Messages } from './messages';
import { DeviceApp } from './device/app';
import { DeviceNetwork } from './device/network';

/** Tells the user, and the screens that follow it, when the connection is lost and when it is back. */
@Injectable({ providedIn: 'root' })
export class NetworkCheckService {
  private readonly app = inject(DeviceApp);
  private readonly network = inject(DeviceNetwork);
  private readonly messages = inject(Messages);

  private readonly changes = new Subject<boolean>();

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
      .subscribe((connected) => {
        this.tell(connected);
        this.changes.next(connected);
      });
  }

  /** What became of something that was sent is read first. */
  private tell(connected: boolean) {
    if (connected)
      this.messages.toast('Internet connection is back!', 3000, { outcome: 'success', unloaded: this });
    else
      this.messages.toast('Please check your internet connection.', 5000, {
        header: 'No Internet Connection',
        outcome: 'failure',
        button: 'OK',
        unloaded: this,
      });
  }
}
