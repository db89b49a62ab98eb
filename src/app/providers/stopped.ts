import { ErrorHandler, Injectable } from '@angular/core';

/**
 * What was waited for isn't wanted any more: the login that asked has ended, or the user has stopped waiting. Each
 * `finally` runs, the code after the `await` doesn't, and nobody is told.
 */
export class Stopped extends Error {}

@Injectable()
export class AppErrors extends ErrorHandler {
  override handleError(error: unknown) {
    if (!(error instanceof Stopped)) super.handleError(error);
  }
}
