import type { Request } from '@playwright/test';
import { Hono } from 'hono';
import { Api } from '../sandbox/api.ts';
import { features } from '../sandbox/feature.ts';

const api = new Api(new Hono());
for (const { default: routes } of await features()) routes?.(api);

/** Whether a request stores or sends something at the server. */
export const changes = (request: Request) => api.changes(request.method(), request.url());
