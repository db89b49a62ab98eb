import { ApplicationConfig, ErrorHandler, inject, provideBrowserGlobalErrorListeners } from '@angular/core';
import {
  RouteReuseStrategy,
  Router,
  provideRouter,
  withComponentInputBinding,
  withNavigationErrorHandler,
  withRouterConfig,
} from '@angular/router';
import { provideServiceWorker } from '@angular/service-worker';
import { Capacitor } from '@capacitor/core';
import { IonicRouteStrategy } from '@ionic/angular/ionic-route-strategy';
import { NavController } from '@ionic/angular/nav-controller';
import { provideTranslateLoader, provideTranslateService } from '@ngx-translate/core';
import { environment } from '@environment';
import { routes } from './app.routes';
import { Messages } from './providers/messages';
import { reportNothingLoaded, reportNotLoaded } from './providers/screens/not-available';
import { TranslationFiles } from './providers/translate-config.service';
import { Screens } from './providers/screens/screens';
import { AppErrorHandler } from './providers/cancelled';
import { provideUiKit } from './providers/ui-kit';

export const appConfig: ApplicationConfig = {
  providers: [
    provideBrowserGlobalErrorListeners(),
    { provide: ErrorHandler, useClass: AppErrorHandler },
    // The same look on Android and iPhones, so each screen has to be checked only once.
    provideUiKit({ mode: 'md', swipeBackEnabled: false, focusManagerPriority: ['heading'] }),
    provideRouter(
      routes,
      withComponentInputBinding(),
      withNavigationErrorHandler(() => {
        if (inject(Router).lastSuccessfulNavigation()) void reportNotLoaded(inject(Messages));
        else reportNothingLoaded();
      }),
      withRouterConfig({ canceledNavigationResolution: 'computed' }),
    ),
    { provide: RouteReuseStrategy, useClass: IonicRouteStrategy },
    { provide: NavController, useExisting: Screens },
    provideTranslateService({ loader: provideTranslateLoader(TranslationFiles) }),
    // The phone app ships with its own files. Newer ones from a service worker might not match its native plugins.
    provideServiceWorker('sw.js', {
      enabled: environment.production && !Capacitor.isNativePlatform(),
    }),
  ],
};
