import { Injectable, inject } from '@angular/core';
import { SwUpdate } from '@angular/service-worker';
import { filter } from 'rxjs';
import { Messages } from './api-service/messages';

/** The app's own files: a newer version is taken over when the user agrees, else at the next start. */
@Injectable({ providedIn: 'root' })
export class WebFiles {
  private readonly messages = inject(Messages);
  private readonly updates = inject(SwUpdate);

  follow() {
    this.updates.versionUpdates
      .pipe(filter(({ type }) => type === 'VERSION_READY'))
      .subscribe(() => this.offer());
  }

  private async offer() {
    if (!(await this.messages.offer('Update available!', 'Reload'))) return;
    await this.updates.activateUpdate();
    location.reload();
  }
}
