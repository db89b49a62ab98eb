import { Injectable, inject } from '@angular/core';
import { SwUpdate } from '@angular/service-worker';
import { filter, skip, throttleTime } from 'rxjs';
import { Messages } from './messages';
import { inForeground$ } from './device/foreground';

const CHECK_EVERY_MS = 3600_000;

/** Updates the web app: at once if the user agrees, otherwise at the next start. */
@Injectable({ providedIn: 'root' })
export class WebAppUpdates {
  private readonly messages = inject(Messages);
  private readonly updates = inject(SwUpdate);

  follow() {
    this.updates.versionUpdates
      .pipe(filter(({ type }) => type === 'VERSION_READY'))
      .subscribe(() => this.offer());
    inForeground$
      .pipe(skip(1), filter(Boolean), throttleTime(CHECK_EVERY_MS))
      .subscribe(() => this.updates.checkForUpdate().catch(() => undefined));
  }

  private async offer() {
    if (!(await this.messages.offer('Update available!', 'Reload'))) return;
    await this.updates.activateUpdate();
    location.reload();
  }
}
