import { DOCUMENT, Injector, inject, runInInjectionContext } from '@angular/core';
import { NavigationEnd, NavigationError, Router } from '@angular/router';
import { defer, first, fromEvent, merge, retry, switchMap, timer } from 'rxjs';
import { DeviceScreen } from './providers/device/screen';
import { keepFocusedFieldVisible, focusHeadingAfterRemovals } from './providers/focus';
import { ignoreHurriedTaps } from './providers/hurried-taps';
import { SessionEndHandler } from './providers/api-service/session-end-handler';
import { TranslateConfigService } from './providers/translate-config.service';
import { whenIdle } from './ui/when-idle';

/**
 * When to try again: ten times after 3 s, then after 15 to 45 s, at random so that not all open tabs retry at once. In
 * any case as soon as the connection is back.
 */
const retryDelay = (tries: number) =>
  merge(timer(tries <= 10 ? 3000 : 15_000 + 30_000 * Math.random()), fromEvent(window, 'online'));

/** Loads `background-services.ts` right after the first screen. Later might be too late: this code reports a lost connection. */
const backgroundServices = defer(() => import('./background-services')).pipe(
  retry({ delay: (_, tries) => retryDelay(tries) }),
);

/** Runs once, when the app opens. `startBackgroundServices()` follows after the first screen. */
export function startUp() {
  const injector = inject(Injector);
  ignoreHurriedTaps(inject(DOCUMENT));
  focusHeadingAfterRemovals();
  keepFocusedFieldVisible();
  inject(SessionEndHandler).followOtherTabs();
  inject(TranslateConfigService);
  inject(DeviceScreen).hideSplashAndStatusBar();
  inject(Router)
    .events.pipe(
      first((event) => event instanceof NavigationEnd || event instanceof NavigationError),
      switchMap(() => backgroundServices),
    )
    .subscribe(({ startBackgroundServices }) =>
      whenIdle(() => runInInjectionContext(injector, startBackgroundServices)),
    );
}
