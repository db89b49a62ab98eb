import { DOCUMENT, Injector, inject, runInInjectionContext } from '@angular/core';
import { NavigationEnd, NavigationError, Router } from '@angular/router';
import { defer, first, fromEvent, merge, retry, switchMap, timer } from 'rxjs';
import { DeviceScreen } from './providers/device/screen';
import { keepFieldInSight, keepFocus } from './providers/focus';
import { ignoreHurriedTaps } from './providers/hurried-taps';
import { SignOut } from './providers/sign-out';
import { TranslateConfigService } from './providers/translate-config.service';
import { whenIdle } from './ui/when-idle';

/** At first every 3 s; then about every 30 s, each open tab at a time of its own; and as soon as the line is back. */
const nextTry = (tries: number) =>
  merge(timer(tries <= 10 ? 3000 : 15_000 + 30_000 * Math.random()), fromEvent(window, 'online'));

/** Before the connection can be lost: that has to be told, too. */
const rest = defer(() => import('./settle-in')).pipe(retry({ delay: (_, tries) => nextTry(tries) }));

/** What runs once, when the app opens. No step waits for another. */
export function startUp() {
  const injector = inject(Injector);
  ignoreHurriedTaps(inject(DOCUMENT));
  keepFocus();
  keepFieldInSight();
  inject(SignOut).followOtherTabs();
  inject(TranslateConfigService);
  inject(DeviceScreen).clear();
  inject(Router)
    .events.pipe(
      first((event) => event instanceof NavigationEnd || event instanceof NavigationError),
      switchMap(() => rest),
    )
    .subscribe(({ settleIn }) => whenIdle(() => runInInjectionContext(injector, settleIn)));
}
