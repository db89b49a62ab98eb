import { CanMatchFn, Route, Routes } from '@angular/router';

/** Mounts a feature's routes. Their code is loaded when one of its screens is opened. */
export const feature = (path: string, load: () => Promise<{ routes: Routes }>): Route => ({
  path,
  loadChildren: () => load().then(({ routes }) => routes),
});

/** Guard for a feature that has no screen at its own address, only at addresses below it. */
export const isBelow: CanMatchFn = (_, { length }) => length > 1;
