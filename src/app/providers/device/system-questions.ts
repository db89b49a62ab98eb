import { Injectable } from '@angular/core';

/** Milliseconds to wait for the user's answer. After that, the next permission prompt is requested anyway. */
const MAX_WAIT_MS = 60_000;

/**
 * Queues the phone's permission prompts. A phone only shows one at a time, and silently refuses any other permission
 * that the app requests meanwhile.
 */
@Injectable({ providedIn: 'root' })
export class SystemQuestions {
  private previous: Promise<unknown> = Promise.resolve();

  /** Calls `ask`, which opens a permission prompt, once the user has answered the previous one. */
  inTurn<T>(ask: () => Promise<T>): Promise<T> {
    const answer = this.previous.then(ask);
    const maxWait = () => new Promise((resolve) => setTimeout(resolve, MAX_WAIT_MS));
    this.previous = this.previous.then(() => Promise.race([answer, maxWait()])).catch(() => undefined);
    return answer;
  }
}
