/**
 * Takes a screenshot of a screen. Needs `npm start`:
 *
 * node tools/picture.ts secretary /app/tabs/tickets /tmp/home.png
 *
 * Add the names of buttons to tap them first.
 */
import { chromium } from '@playwright/test';
import { signIn } from '../e2e/session.ts';
import type { AccountName } from '../e2e/session.ts';
import { findChromium } from './chromium.mjs';
import { APP_PORT } from './ports.mjs';

const [account, address, file, ...taps] = process.argv.slice(2);
const browser = await chromium.launch({ executablePath: findChromium() });
const page = await browser.newPage({
  baseURL: `http://localhost:${APP_PORT}`,
  viewport: { width: 360, height: 740 },
  serviceWorkers: 'block',
  permissions: ['geolocation'],
  geolocation: { latitude: 16.506, longitude: 80.628 },
});
page.on('console', (message) => message.type() === 'error' && console.log(message.text()));
page.on('pageerror', (error) => console.log(error.message));
if (account !== '-') await signIn(page, account as AccountName);
await page.goto(address);
const waitUntilIdle = async () => {
  await page.waitForLoadState('networkidle');
  await page.waitForTimeout(500);
};
await waitUntilIdle();
for (const tap of taps) {
  const button = page.getByRole('button', { name: tap, exact: true });
  await button.or(page.getByText(tap)).filter({ visible: true }).first().click();
  await waitUntilIdle();
}
await page.screenshot({ path: file });
await browser.close();
