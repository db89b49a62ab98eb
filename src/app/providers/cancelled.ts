import { ErrorHandler, Injectable } from '@angular/core';

/** Thrown to cancel something without a message to the user, such as after a logout. */
export class Cancelled extends Error {
  override readonly name = 'Cancelled';
}

/** Call it first in a `catch`: `Cancelled` must reach the callers. */
export function rethrowCancelled(error: unknown): undefined {
  if (error instanceof Cancelled) throw error;
}

@Injectable()
export class AppErrorHandler extends ErrorHandler {
  override handleError(error: unknown) {
    if (!(error instanceof Cancelled)) super.handleError(error);
  }
}
