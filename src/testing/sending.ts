import { TestBed } from '@angular/core/testing';
import type { SendOptions } from '@app/providers/api-service/delivery';
import type { Other } from '@app/providers/api-service/others';
import { Records } from '@app/providers/api-service/records';

/** Sends something to a route of the tests' own. */
export const sendAs = <T>(rte: string, body: unknown, options: SendOptions<T>) =>
  TestBed.inject(Records).send<T>(rte as Other, body, options);
