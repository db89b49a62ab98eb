import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { test as base } from '@playwright/test';

export { expect } from '@playwright/test';

export const APP = process.env['E2E_APP'] ?? 'dist/app/browser';

/**
 * Each worker has a stand-in server to itself, so no journey meets what another one beside it enters.
 * A second try begins with a new worker, and so with fresh records.
 */
export const test = base.extend<object, { server: string }>({
  server: [
    async ({}, use) => {
      const server = spawn(process.execPath, ['sandbox/server.ts', '0', APP], {
        stdio: ['ignore', 'pipe', 'inherit'],
      });
      const [said] = (await once(server.stdout, 'data')) as [Buffer];
      await use(`http://localhost:${/\d+/.exec(String(said))![0]}`);
      server.kill();
    },
    { scope: 'worker' },
  ],
  baseURL: ({ server }, use) => use(server),
});
