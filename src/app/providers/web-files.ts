import { Injectable, inject } from '@angular/core';
import { SwUpdate } from '@angular/service-worker';
import { filter } from 'rxjs';
import { Messages } from './api-service/messages';

/** The app's own files: a newer version is taken over when the user agrees. */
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
    const toast = await this.messages.toast('Update available!', 0, { button: 'Reload' });
    await toast?.onDidDismiss();
    await this.updates.activateUpdate();
    location.reload();
  }
}
