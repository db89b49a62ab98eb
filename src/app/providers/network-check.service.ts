import { DestroyRef, Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  EMPTY,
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
import { inForeground$ } from './device/foreground';
import { DeviceNetwork } from './device/network';

/** Tells the user and the screens when the internet connection is lost or back. */
@Injectable({ providedIn: 'root' })
export class NetworkCheckService {
  private readonly destroyRef = inject(DestroyRef);
  private readonly deviceNetwork = inject(DeviceNetwork);
  private readonly messages = inject(Messages);

  private readonly statusChanges = new Subject<boolean>();

  /** Emits false when the connection is lost, true when it is back. */
  readonly networkStatus = this.statusChanges.asObservable();

  /** Call this once, when the app starts. */
  startMonitoring() {
    const reported = new Subject<boolean>();
    this.deviceNetwork.onChange((connected) => reported.next(connected));
    const statusAfter = (delay: number) => {
      const polled = merge(timer(delay), interval(30_000)).pipe(
        switchMap(() => this.deviceNetwork.isConnected()),
      );
      return merge(reported, polled).pipe(debounceTime(300));
    };
    inForeground$
      .pipe(
        // In the background, phones may disconnect apps to save power: don't report that.
        switchMap((isInFront, isReturn) => (isInFront ? statusAfter(isReturn ? 0 : 500) : EMPTY)),
        startWith(true),
        distinctUntilChanged(),
        skip(1),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe((connected) => {
        this.showStatus(connected);
        this.statusChanges.next(connected);
      });
  }

  private showStatus(connected: boolean) {
    if (connected)
      this.messages.toast('Internet connection is back!', 3000, { outcome: 'success', loadSubject: this });
    else
      this.messages.toast('Please check your internet connection.', 5000, {
        header: 'No Internet Connection',
        outcome: 'failure',
        button: 'OK',
        loadSubject: this,
      });
  }
}
