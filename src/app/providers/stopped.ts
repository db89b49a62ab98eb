import { ErrorHandler, Injectable } from '@angular/core';

/** Thrown to cancel something without a message to the user, such as after a logout. */
export class Stopped extends Error {
  override readonly name = 'Stopped';
}

/** Call it first in a `catch`: `Stopped` must reach the callers. */
export function unlessStopped(error: unknown): undefined {
  if (error instanceof Stopped) throw error;
}

@Injectable()
export class AppErrors extends ErrorHandler {
  override handleError(error: unknown) {
    if (!(error instanceof Stopped)) super.handleError(error);
  }
}
