import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { test as base, expect } from '@playwright/test';
import { findChromium } from '../tools/chromium.mjs';

export { expect };

export const APP = process.env['E2E_APP'] ?? 'dist/app/browser';

interface StandIn {
  address: Promise<string>;
  /** Fails if a request had a wrong key, whatever the screen said. */
  end: () => Promise<void>;
}

function begin(folder: string, protocol: string): StandIn {
  const server = spawn(process.execPath, ['sandbox/server.ts', '0', folder, protocol], {
    stdio: ['ignore', 'pipe', 'pipe'],
  });
  let complaints = '';
  server.stderr.on('data', (text: Buffer) => {
    complaints += text;
    process.stderr.write(text);
  });
  const closed = once(server, 'close');
  const address = once(server.stdout, 'data').then(([said]) => {
    const [port] = /\d+/.exec(String(said))!;
    return protocol === 'h2' ? `https://town.test:${port}` : `http://localhost:${port}`;
  });
  const end = async () => {
    server.kill();
    await closed;
    expect(complaints).not.toContain('unknown or missing keys');
  };
  return { address, end };
}

/** Each journey has a stand-in server to itself, so none meets what another one has entered. */
export const test = base.extend<
  { server: string },
  { folder: string; protocol: string; nextServer: () => StandIn }
>({
  folder: [APP, { scope: 'worker', option: true }],
  protocol: ['', { scope: 'worker', option: true }],
  // One is always ahead: nobody waits for it.
  nextServer: [
    async ({ folder, protocol }, use) => {
      let next = begin(folder, protocol);
      await use(() => {
        const its = next;
        next = begin(folder, protocol);
        return its;
      });
      await next.end();
    },
    { scope: 'worker' },
  ],
  server: async ({ nextServer }, use) => {
    const { address, end } = nextServer();
    await use(await address);
    await end();
  },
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
