import { Injectable } from '@angular/core';

/** If the user doesn't answer a permission prompt for this many milliseconds, the next one opens anyway. */
const MAX_WAIT_MS = 60_000;

/** Queues the phone's permission prompts. Phones only show one at a time, and refuse any other. */
@Injectable({ providedIn: 'root' })
export class PermissionPrompts {
  private previousPrompt: Promise<unknown> = Promise.resolve();

  enqueue<T>(ask: () => Promise<T>): Promise<T> {
    const answer = this.previousPrompt.then(ask);
    const maxWait = () => new Promise((resolve) => setTimeout(resolve, MAX_WAIT_MS));
    this.previousPrompt = this.previousPrompt
      .then(() => Promise.race([answer, maxWait()]))
      .catch(() => undefined);
    return answer;
  }
}
