import { CanMatchFn, Route, Routes } from '@angular/router';

/** Mounts a feature's own table; its code loads when one of its screens is opened. */
export const feature = (path: string, load: () => Promise<{ routes: Routes }>): Route => ({
  path,
  loadChildren: () => load().then(({ routes }) => routes),
});

/** For a feature that has no screen at its own address, only below. */
export const isBelow: CanMatchFn = (_, { length }) => length > 1;
