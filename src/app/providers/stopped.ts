import { ErrorHandler, Injectable } from '@angular/core';

/**
 * Thrown to cancel what is running, without a message to the user: the login has ended, the user has stopped waiting,
 * or it was only the second of two quick taps.
 */
export class Stopped extends Error {
  override readonly name = 'Stopped';
}

/** For a `catch` that handles all errors: throws `Stopped` again, so that the calling functions are cancelled, too. */
export function unlessStopped(error: unknown): undefined {
  if (error instanceof Stopped) throw error;
}

@Injectable()
export class AppErrors extends ErrorHandler {
  override handleError(error: unknown) {
    if (!(error instanceof Stopped)) super.handleError(error);
  }
}
