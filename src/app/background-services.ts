import { inject } from '@angular/core';
import { InboxOpener } from './inbox-opener';
import { Session } from './providers/api-service/session';
import { AppUsage } from './providers/app-usage';
import { DevicePush } from './providers/device/push';
import { NetworkCheckService } from './providers/network-check.service';
import './providers/overlay-parts';
import { LocationFetchService } from './providers/position/location-fetch.service';
import { PushNotificationsService } from './providers/push-notifications.service';
import { VersionCheck } from './providers/version-check';
import { WebAppUpdates } from './providers/web-app-updates';
import { PhotoRecovery } from './town/photos/photo-recovery';
import './ui/search-select/choices.component';

/** Starts the services that the first screen doesn't need. The bare imports preload code for the first modals. */
export function startBackgroundServices() {
  inject(NetworkCheckService).startMonitoring();
  const pushNotifications = inject(PushNotificationsService);
  // A logout without a connection couldn't switch off this phone's push notifications, so it is done here.
  if (inject(Session).user()) pushNotifications.getToken();
  else inject(DevicePush).unregister();
  inject(InboxOpener).openOnNotifications();
  inject(AppUsage).startReporting();
  inject(VersionCheck).run();
  inject(WebAppUpdates).startChecking();
  inject(PhotoRecovery).recover();
  inject(LocationFetchService);
}
