import { Route, Routes } from '@angular/router';

/** Mounts a feature's own table; its code loads when one of its screens is opened. */
export const feature = (path: string, load: () => Promise<{ routes: Routes }>): Route => ({
  path,
  loadChildren: () => load().then(({ routes }) => routes),
});
