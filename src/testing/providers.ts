import { provideRouter } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { Connection } from '@app/providers/device/connection';
import { provideUiKit } from '@app/providers/ui-kit';
import { TestConnection } from './server';
// Includes the route tables in the type check: they declare the type of record that each screen is opened with.
import type {} from '../app/app.routes';

/** Providers for all unit tests: the UI kit, a router without screens, and `TestConnection` instead of the server. */
export default [
  provideUiKit({ animated: false }),
  provideRouter([{ path: '**', children: [] }]),
  TestConnection,
  { provide: Connection, useExisting: TestConnection },
  provideTranslateService(),
];
