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

export const inFront$ = fromEvent(document, 'visibilitychange').pipe(
  startWith(undefined),
  map(() => !document.hidden),
  distinctUntilChanged(),
);

/** Resolves once the app has been in the foreground for `ms` milliseconds without a break. */
export const inFrontFor = (ms: number) =>
  firstValueFrom(inFront$.pipe(switchMap((isInFront) => (isInFront ? timer(ms) : NEVER))));
