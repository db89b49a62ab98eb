import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { test as base } from '@playwright/test';
import { findChromium } from '../tools/chromium.mjs';

export { expect } from '@playwright/test';

export const APP = process.env['E2E_APP'] ?? 'dist/app/browser';

/**
 * Each worker has a stand-in server to itself, so no journey meets what another one beside it enters.
 * A second try begins with a new worker, and so with fresh records.
 */
export const test = base.extend<object, { folder: string; protocol: string; server: string }>({
  folder: [APP, { scope: 'worker', option: true }],
  protocol: ['', { scope: 'worker', option: true }],
  server: [
    async ({ folder, protocol }, use) => {
      const server = spawn(process.execPath, ['sandbox/server.ts', '0', folder, protocol], {
        stdio: ['ignore', 'pipe', 'inherit'],
      });
      const [said] = (await once(server.stdout, 'data')) as [Buffer];
      const [port] = /\d+/.exec(String(said))!;
      await use(protocol === 'h2' ? `https://town.test:${port}` : `http://localhost:${port}`);
      server.kill();
    },
    { scope: 'worker' },
  ],
  baseURL: ({ server }, use) => use(server),
});

/**
 * For `test.use`: as towns serve the app, over HTTP/2 and with its service worker, which at `localhost` would
 * fetch every file before it answers.
 */
export const AS_SERVED = {
  protocol: 'h2',
  serviceWorkers: 'allow' as const,
  launchOptions: {
    executablePath: findChromium(),
    args: ['--ignore-certificate-errors', '--host-resolver-rules=MAP town.test localhost'],
  },
};
