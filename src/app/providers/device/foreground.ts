import {
  NEVER,
  distinctUntilChanged,
  firstValueFrom,
  fromEvent,
  map,
  startWith,
  switchMap,
  timer,
} from 'rxjs';

export const inForeground$ = fromEvent(document, 'visibilitychange').pipe(
  startWith(undefined),
  map(() => !document.hidden),
  distinctUntilChanged(),
);

/** Resolves once the app has been in the foreground for `ms` milliseconds without a break. */
export const waitInForeground = (ms: number) =>
  firstValueFrom(inForeground$.pipe(switchMap((isInFront) => (isInFront ? timer(ms) : NEVER))));
