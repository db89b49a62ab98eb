import type { Request } from '@playwright/test';
import { Hono } from 'hono';
import { Api } from '../mock-server/api.ts';
import { loadFeatures } from '../mock-server/feature.ts';

const api = new Api(new Hono());
for (const { default: routes } of await loadFeatures()) routes?.(api);

/** All POST and PUT routes of the mock server that store or send something. */
export const { routesWithBody } = api;

/** Whether a request makes the server store or send something, such as a one-time code. */
export const isChange = (request: Request) => api.isChangingRoute(request.method(), request.url());

/** Whether a route stores or sends something; false for an unknown route. */
export function isChangingRoute(method: string, rte: string): boolean {
  try {
    return api.isChangingRoute(method, `http://town/apiv1/${rte.replace(/^\//, '')}`);
  } catch {
    return false;
  }
}
