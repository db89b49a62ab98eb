import { defineConfig } from '@playwright/test';
import { findChromium } from './tools/chromium.mjs';

// `npm test` sets a longer timeout, because all tests run at once then. Alone, a short one shows failures sooner.
const patience = Number(process.env['E2E_PATIENCE'] ?? 15_000);

/** End-to-end tests of the production build with the mock server, at the size of a small phone. */
export default defineConfig({
  testDir: 'e2e',
  fullyParallel: true,
  workers: '75%',
  // The summary of `npm test` counts tests that pass only on the second try.
  retries: 1,
  forbidOnly: !!process.env['CI'],
  reporter: [['dot'], ['json', { outputFile: 'test-results/e2e.json' }]],
  timeout: 6 * patience,
  expect: { timeout: patience },
  use: {
    actionTimeout: patience,
    navigationTimeout: patience,
    viewport: { width: 360, height: 740 },
    hasTouch: true,
    isMobile: true,
    permissions: ['geolocation'],
    geolocation: { latitude: 16.506, longitude: 80.628 },
    serviceWorkers: 'block',
    launchOptions: { executablePath: findChromium() },
  },
});
