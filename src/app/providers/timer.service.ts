import { Injectable } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Observable, filter, fromEvent, map, merge, shareReplay, timer } from 'rxjs';
import { writtenDay } from './days';

/** The clock of the screens' headers, a new text every second: "January 05, 2025 14:03:09". */
@Injectable({ providedIn: 'root' })
export class TimerService {
  /** Ticks while a screen shows it. */
  readonly currentTime$: Observable<string> = timer(0, 1000).pipe(
    map(() => writtenDay(new Date(), 'clock')),
    shareReplay({ bufferSize: 1, refCount: true }),
  );

  /** Which day it is: in front. An app that was away over midnight learns it as it comes back, and can load then. */
  readonly day = toSignal(
    merge(timer(0, 1000), fromEvent(document, 'visibilitychange'), fromEvent(window, 'focus')).pipe(
      filter(() => !document.hidden),
      map(() => new Date().toDateString()),
    ),
    { initialValue: new Date().toDateString() },
  );
}
