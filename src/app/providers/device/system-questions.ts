import { Injectable } from '@angular/core';

/** After so long without an answer the next question is asked anyway. */
const LONGEST_MS = 60_000;

/** A phone asks the user for one permission at a time, and refuses without a word what the app asks beside that. */
@Injectable({ providedIn: 'root' })
export class SystemQuestions {
  private last: Promise<unknown> = Promise.resolve();

  /** Asks once the question before is answered. */
  inTurn<T>(ask: () => Promise<T>): Promise<T> {
    const answer = this.last.then(ask);
    const longest = () => new Promise((go) => setTimeout(go, LONGEST_MS));
    this.last = this.last.then(() => Promise.race([answer, longest()])).catch(() => undefined);
    return answer;
  }
}
