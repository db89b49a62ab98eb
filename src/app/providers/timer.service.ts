import { Injectable } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Observable, filter, fromEvent, map, merge, shareReplay, timer } from 'rxjs';
import { formatDate } from './days';

@Injectable({ providedIn: 'root' })
export class TimerService {
  /** Emits the time every second, as "January 05, 2025 14:03:09". */
  readonly currentTime$: Observable<string> = timer(0, 1000).pipe(
    map(() => formatDate(new Date(), 'clock')),
    shareReplay({ bufferSize: 1, refCount: true }),
  );

  /** Today's date. Screens load their data again when it changes. */
  readonly today = toSignal(
    merge(timer(0, 1000), fromEvent(document, 'visibilitychange'), fromEvent(window, 'focus')).pipe(
      filter(() => !document.hidden),
      map(() => new Date().toDateString()),
    ),
    { initialValue: new Date().toDateString() },
  );
}
