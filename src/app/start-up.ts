import { DOCUMENT, Injector, inject, runInInjectionContext } from '@angular/core';
import { NavigationEnd, NavigationError, Router } from '@angular/router';
import { defer, first, retry } from 'rxjs';
import { Notices } from './notices';
import { AppUsage } from './providers/app-usage';
import { DeviceScreen } from './providers/device/screen';
import { keepFocus } from './providers/focus';
import { ignoreHurriedTaps } from './providers/hurried-taps';
import { NetworkCheckService } from './providers/network-check.service';
import { PushNotificationsService } from './providers/push-notifications.service';
import { SignOut } from './providers/sign-out';
import { TranslateConfigService } from './providers/translate-config.service';
import { VersionCheck } from './providers/version-check';
import { WebFiles } from './providers/web-files';
import { whenIdle } from './ui/when-idle';

/** What runs once, when the app opens. No step waits for another. */
export function startUp() {
  const injector = inject(Injector);
  ignoreHurriedTaps(inject(DOCUMENT));
  keepFocus();
  inject(SignOut).followOtherTabs();
  inject(TranslateConfigService);
  inject(DeviceScreen).clear();
  inject(Router)
    .events.pipe(first((event) => event instanceof NavigationEnd || event instanceof NavigationError))
    .subscribe(() => {
      loadOverlayParts();
      whenIdle(() => runInInjectionContext(injector, settleIn));
    });
}

/** Before the connection can be lost: that has to be told, too. */
function loadOverlayParts() {
  defer(() => import('./providers/overlay-parts'))
    .pipe(retry({ delay: 3000 }))
    .subscribe();
}

/** What the first screen doesn't wait for. */
function settleIn() {
  inject(NetworkCheckService).startMonitoring();
  inject(PushNotificationsService).getToken();
  inject(Notices).follow();
  inject(AppUsage).follow();
  inject(VersionCheck).run();
  inject(WebFiles).follow();
}
