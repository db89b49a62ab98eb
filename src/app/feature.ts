import { CanMatchFn, Route, Routes } from '@angular/router';

/** Mounts a feature's routes. Their code is loaded when one of its screens is opened. */
export const createFeatureRoute = (path: string, load: () => Promise<{ routes: Routes }>): Route => ({
  path,
  loadChildren: () => load().then(({ routes }) => routes),
});

/** Guard for a feature that has no screen at its own address: lets `/bulkwaste/home` pass, but not `/bulkwaste`. */
export const hasSubPath: CanMatchFn = (_, { length }) => length > 1;
