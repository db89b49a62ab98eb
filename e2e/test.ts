import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { test as base, expect } from '@playwright/test';
import { findChromium } from '../tools/chromium.mjs';

export { expect };

export const APP_FOLDER = process.env['E2E_APP'] ?? 'dist/app/browser';

interface MockServer {
  address: Promise<string>;
  /** Stops the server. Fails if a request had an unknown or missing key. */
  stop: () => Promise<void>;
}

function startServer(folder: string, protocol: string): MockServer {
  const server = spawn(process.execPath, ['mock-server/server.ts', '0', folder, protocol], {
    stdio: ['ignore', 'pipe', 'pipe'],
  });
  let complaints = '';
  server.stderr.on('data', (text: Buffer) => {
    complaints += text;
    process.stderr.write(text);
  });
  const closed = once(server, 'close');
  const address = once(server.stdout, 'data').then(([greeting]) => {
    const [port] = /\d+/.exec(String(greeting))!;
    return protocol === 'h2' ? `https://town.test:${port}` : `http://localhost:${port}`;
  });
  const stop = async () => {
    server.kill();
    await closed;
    expect(complaints).not.toContain('unknown or missing keys');
  };
  return { address, stop };
}

/** Each test gets a mock server with fresh data. */
export const test = base.extend<
  { server: string },
  { folder: string; protocol: string; takeNextServer: () => MockServer }
>({
  folder: [APP_FOLDER, { scope: 'worker', option: true }],
  protocol: ['', { scope: 'worker', option: true }],
  // Starts the next server in advance, so that no test has to wait.
  takeNextServer: [
    async ({ folder, protocol }, use) => {
      let next = startServer(folder, protocol);
      await use(() => {
        const current = next;
        next = startServer(folder, protocol);
        return current;
      });
      await next.stop();
    },
    { scope: 'worker' },
  ],
  server: async ({ takeNextServer }, use) => {
    const { address, stop } = takeNextServer();
    await use(await address);
    await stop();
  },
  baseURL: ({ server }, use) => use(server),
});

/**
 * Serves the app as towns do: over HTTP/2 and with its service worker. The address is `town.test`, because on
 * `localhost` the service worker would load every file first.
 */
export const PRODUCTION_OPTIONS = {
  protocol: 'h2',
  serviceWorkers: 'allow' as const,
  launchOptions: {
    executablePath: findChromium(),
    args: ['--ignore-certificate-errors', '--host-resolver-rules=MAP town.test localhost'],
  },
};
