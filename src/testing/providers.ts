import { provideHttpClient } from '@angular/common/http';
import { provideHttpClientTesting } from '@angular/common/http/testing';
import { provideRouter } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { provideUiKit } from '../app/providers/ui-kit';

/** What every test starts with: the app's frame without its server and screens. */
export default [
  provideUiKit({ animated: false }),
  provideRouter([{ path: '**', children: [] }]),
  provideHttpClient(),
  provideHttpClientTesting(),
  provideTranslateService(),
];
