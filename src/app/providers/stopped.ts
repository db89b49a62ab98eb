import { ErrorHandler, Injectable } from '@angular/core';

/**
 * What was waited for isn't wanted any more: the login that asked has ended, the user has stopped waiting, or has only
 * tapped twice. Each `finally` runs, the code after the `await` doesn't, and nobody is told.
 */
export class Stopped extends Error {
  override readonly name = 'Stopped';
}

/** For a `catch` that takes every failure: what has stopped ends what lies above it, too. */
export function unlessStopped(error: unknown): undefined {
  if (error instanceof Stopped) throw error;
}

@Injectable()
export class AppErrors extends ErrorHandler {
  override handleError(error: unknown) {
    if (!(error instanceof Stopped)) super.handleError(error);
  }
}
