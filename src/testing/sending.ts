import { TestBed } from '@angular/core/testing';
import type { SendOptions } from '@app/providers/records/delivery';
import type { RouteWithoutSharedRecord } from '@app/providers/records/unshared-routes';
import { Records } from '@app/providers/records/records';

/** Calls `Records.send()` with any route. Its type allows only a few, which is too strict for tests. */
export const sendToAnyRoute = <T>(rte: string, body: unknown, options: SendOptions<T>) =>
  TestBed.inject(Records).send<T>(rte as RouteWithoutSharedRecord, body, options);
