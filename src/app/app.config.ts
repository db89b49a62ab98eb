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
import { nothingLoaded, notLoaded } from './providers/screens/not-available';
import { TranslationFiles } from './providers/translate-config.service';
import { Screens } from './providers/screens/screens';
import { AppErrors } from './providers/stopped';
import { provideUiKit } from './providers/ui-kit';

export const appConfig: ApplicationConfig = {
  providers: [
    provideBrowserGlobalErrorListeners(),
    { provide: ErrorHandler, useClass: AppErrors },
    // One look on every phone: what is checked on one fits the other.
    provideUiKit({ mode: 'md', swipeBackEnabled: false, focusManagerPriority: ['heading'] }),
    provideRouter(
      routes,
      withComponentInputBinding(),
      withNavigationErrorHandler(() => {
        if (inject(Router).lastSuccessfulNavigation()) void notLoaded(inject(Messages));
        else nothingLoaded();
      }),
      withRouterConfig({ canceledNavigationResolution: 'computed' }),
    ),
    { provide: RouteReuseStrategy, useClass: IonicRouteStrategy },
    { provide: NavController, useExisting: Screens },
    provideTranslateService({ loader: provideTranslateLoader(TranslationFiles) }),
    // Phones have the files of their own version at hand, and only those fit its plugins.
    provideServiceWorker('sw.js', {
      enabled: environment.production && !Capacitor.isNativePlatform(),
    }),
  ],
};
