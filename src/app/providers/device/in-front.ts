import { distinctUntilChanged, fromEvent, map, startWith } from 'rxjs';

/** Whether the user has the app before them, or another one over it. */
export const inFront$ = fromEvent(document, 'visibilitychange').pipe(
  startWith(undefined),
  map(() => !document.hidden),
  distinctUntilChanged(),
);
