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

/** Whether the user has the app before them, or another one over it. */
export const inFront$ = fromEvent(document, 'visibilitychange').pipe(
  startWith(undefined),
  map(() => !document.hidden),
  distinctUntilChanged(),
);

/** Settles once the user has had it before them for so many ms without a break. */
export const inFrontFor = (ms: number) =>
  firstValueFrom(inFront$.pipe(switchMap((isInFront) => (isInFront ? timer(ms) : NEVER))));
