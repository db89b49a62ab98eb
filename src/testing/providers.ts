import { provideRouter } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { Connection } from '@app/providers/device/connection';
import { provideUiKit } from '@app/providers/ui-kit';
import { TestConnection } from './server';
// Only for the type check: the route tables declare the type of record that opens each screen.
import type {} from '../app/app.routes';

/** Providers for all unit tests. */
export default [
  provideUiKit({ animated: false }),
  provideRouter([{ path: '**', children: [] }]),
  TestConnection,
  { provide: Connection, useExisting: TestConnection },
  provideTranslateService(),
];
