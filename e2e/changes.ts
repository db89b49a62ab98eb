import type { Request } from '@playwright/test';
import { Hono } from 'hono';
import { Api } from '../mock-server/api.ts';
import { features } from '../mock-server/feature.ts';

const api = new Api(new Hono());
for (const { default: routes } of await features()) routes?.(api);

/** All POST and PUT routes of the mock server that store or send something. */
export const { taking } = api;

/** Whether a request makes the server store or send something, such as a one-time code. */
export const changes = (request: Request) => api.changes(request.method(), request.url());

/** Whether a route stores or sends something; false for an unknown route. */
export function changesBy(method: string, rte: string): boolean {
  try {
    return api.changes(method, `http://town/apiv1/${rte.replace(/^\//, '')}`);
  } catch {
    return false;
  }
}
