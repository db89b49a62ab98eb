import { provideRouter } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { Connection } from '@app/providers/device/connection';
import { provideUiKit } from '@app/providers/ui-kit';
import { TestConnection } from './server';
// This import only tells the type check which record opens each screen.
import type {} from '../app/app.routes';

/** Providers for all unit tests. */
export default [
  provideUiKit({ animated: false }),
  provideRouter([{ path: '**', children: [] }]),
  TestConnection,
  { provide: Connection, useExisting: TestConnection },
  provideTranslateService(),
];
