import { defineConfig } from '@playwright/test';
import { findChromium } from './tools/chromium.mjs';

// A busy machine is slow, not wrong; on a quiet one a failure shows soon.
const patience = Number(process.env['E2E_PATIENCE'] ?? 15_000);

/** Journeys and screens, over the built app and the stand-in server, at the size of a small phone. */
export default defineConfig({
  testDir: 'e2e',
  fullyParallel: true,
  workers: '75%',
  // What passes only then is named in the summary, to be mended.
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
