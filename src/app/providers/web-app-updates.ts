import { Injectable, inject } from '@angular/core';
import { SwUpdate } from '@angular/service-worker';
import { filter, skip, throttleTime } from 'rxjs';
import { Messages } from './messages';
import { inForeground$ } from './device/foreground';

const CHECK_INTERVAL_MS = 3600_000;

/** Updates the web app: at once if the user agrees, otherwise at the next start. */
@Injectable({ providedIn: 'root' })
export class WebAppUpdates {
  private readonly messages = inject(Messages);
  private readonly swUpdate = inject(SwUpdate);

  startChecking() {
    this.swUpdate.versionUpdates
      .pipe(filter(({ type }) => type === 'VERSION_READY'))
      .subscribe(() => this.offerReload());
    inForeground$
      .pipe(skip(1), filter(Boolean), throttleTime(CHECK_INTERVAL_MS))
      .subscribe(() => this.swUpdate.checkForUpdate().catch(() => undefined));
  }

  private async offerReload() {
    if (!(await this.messages.offerAction('Update available!', 'Reload'))) return;
    await this.swUpdate.activateUpdate();
    location.reload();
  }
}
