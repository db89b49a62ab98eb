import { DOCUMENT, Injector, inject, runInInjectionContext } from '@angular/core';
import { NavigationEnd, NavigationError, Router } from '@angular/router';
import { defer, first, retry, switchMap } from 'rxjs';
import { DeviceScreen } from './providers/device/screen';
import { keepFieldInSight, keepFocus } from './providers/focus';
import { ignoreHurriedTaps } from './providers/hurried-taps';
import { SignOut } from './providers/sign-out';
import { TranslateConfigService } from './providers/translate-config.service';
import { whenIdle } from './ui/when-idle';

/** Before the connection can be lost: that has to be told, too. */
const rest = defer(() => import('./settle-in')).pipe(retry({ delay: 3000 }));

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
