import { Injectable, inject } from '@angular/core';
import { SwUpdate } from '@angular/service-worker';
import { filter, skip, throttleTime } from 'rxjs';
import { Messages } from './messages';
import { inFront$ } from './device/in-front';

/** An app that is left open looks for a newer version as it comes back to the front, at most this often. */
const LOOK_MS = 3600_000;

/** The app's own files: a newer version is taken over when the user agrees, else at the next start. */
@Injectable({ providedIn: 'root' })
export class WebFiles {
  private readonly messages = inject(Messages);
  private readonly updates = inject(SwUpdate);

  follow() {
    this.updates.versionUpdates
      .pipe(filter(({ type }) => type === 'VERSION_READY'))
      .subscribe(() => this.offer());
    inFront$
      .pipe(skip(1), filter(Boolean), throttleTime(LOOK_MS))
      .subscribe(() => this.updates.checkForUpdate().catch(() => undefined));
  }

  private async offer() {
    if (!(await this.messages.offer('Update available!', 'Reload'))) return;
    await this.updates.activateUpdate();
    location.reload();
  }
}
