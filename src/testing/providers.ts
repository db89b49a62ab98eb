import { provideRouter } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { Connection } from '@app/providers/device/connection';
import { provideUiKit } from '@app/providers/ui-kit';
import { TestConnection } from './server';
// Beside the routes stands what their screens are opened with.
import type {} from '../app/app.routes';

/** What every test starts with: the app's frame without its server and screens. */
export default [
  provideUiKit({ animated: false }),
  provideRouter([{ path: '**', children: [] }]),
  TestConnection,
  { provide: Connection, useExisting: TestConnection },
  provideTranslateService(),
];
