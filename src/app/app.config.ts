import { HTTP_INTERCEPTORS, provideHttpClient, withInterceptorsFromDi, withXhr } from '@angular/common/http';
import { ApplicationConfig, provideBrowserGlobalErrorListeners } from '@angular/core';
import {
  RouteReuseStrategy,
  provideRouter,
  withComponentInputBinding,
  withNavigationErrorHandler,
} from '@angular/router';
import { provideServiceWorker } from '@angular/service-worker';
import { IonicRouteStrategy } from '@ionic/angular/ionic-route-strategy';
import { NavController } from '@ionic/angular/nav-controller';
import { provideTranslateLoader, provideTranslateService } from '@ngx-translate/core';
import { environment } from '../environments/environment';
import { routes } from './app.routes';
import { HttpConfigInterceptor } from './providers/api-service/http-config.interceptor';
import { notLoaded } from './providers/not-available';
import { TranslationFiles } from './providers/translate-config.service';
import { BackWithState } from './providers/back-with-state';
import { provideUiKit } from './providers/ui-kit';

export const appConfig: ApplicationConfig = {
  providers: [
    provideBrowserGlobalErrorListeners(),
    // One look on every phone: what is checked on one fits the other.
    provideUiKit({ mode: 'md', swipeBackEnabled: false }),
    provideRouter(routes, withComponentInputBinding(), withNavigationErrorHandler(notLoaded)),
    { provide: RouteReuseStrategy, useClass: IonicRouteStrategy },
    { provide: NavController, useExisting: BackWithState },
    // It can tell how far an upload is.
    provideHttpClient(withXhr(), withInterceptorsFromDi()),
    { provide: HTTP_INTERCEPTORS, useClass: HttpConfigInterceptor, multi: true },
    provideTranslateService({ loader: provideTranslateLoader(TranslationFiles) }),
    provideServiceWorker('ngsw-worker.js', { enabled: environment.production }),
  ],
};
