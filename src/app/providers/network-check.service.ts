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
import { inFront$ } from './device/in-front';
import { DeviceNetwork } from './device/network';

/** Tells the user, and the screens that follow it, when the connection is lost and when it is back. */
@Injectable({ providedIn: 'root' })
export class NetworkCheckService {
  private readonly life = inject(DestroyRef);
  private readonly network = inject(DeviceNetwork);
  private readonly messages = inject(Messages);

  private readonly changes = new Subject<boolean>();

  /** true: back, false: lost. */
  readonly networkStatus = this.changes.asObservable();

  /** Runs until the app ends, whoever is logged in: the login screen needs the network too. */
  startMonitoring() {
    const reported = new Subject<boolean>();
    this.network.onChange((connected) => reported.next(connected));
    const heard = (pause: number) => {
      const asked = merge(timer(pause), interval(30_000)).pipe(switchMap(() => this.network.connected()));
      return merge(reported, asked).pipe(debounceTime(300));
    };
    inFront$
      .pipe(
        // A phone that saves power has no network for an app that nobody sees.
        switchMap((isInFront, isReturn) => (isInFront ? heard(isReturn ? 0 : 500) : EMPTY)),
        startWith(true),
        distinctUntilChanged(),
        skip(1),
        takeUntilDestroyed(this.life),
      )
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
