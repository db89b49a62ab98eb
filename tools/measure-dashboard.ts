/**
 * Measures how fast a dashboard with 60 cards opens and scrolls on a slow phone. Needs `npm start`:
 *
 * node tools/measure-dashboard.ts
 */
import { chromium } from '@playwright/test';
import { signIn } from '../e2e/session.ts';
import { findChromium } from './chromium.mjs';
import { APP_PORT } from './ports.mjs';

const CARD_KEYS = ['ph_attendance', 'door_to_door_collection', 'svm_hsehld_wst_sgrtn', 'Grievances', 'm_tax'];
const data = Array.from({ length: 60 }, (_, i) => ({
  wrk_grp_nm: `Group ${i + 1}`,
  options: [{ optn_nm: `Work ${i + 1}`, hndlr_tx: CARD_KEYS[i % CARD_KEYS.length], ov_url_tx: 'none' }],
}));

const browser = await chromium.launch({ executablePath: findChromium() });
for (let i = 0; i < 5; i++) {
  const page = await browser.newPage({
    baseURL: `http://localhost:${APP_PORT}`,
    viewport: { width: 360, height: 740 },
    serviceWorkers: 'block',
    // Without the location, the app shows an alert that covers the cards.
    permissions: ['geolocation'],
    geolocation: { latitude: 16.506, longitude: 80.628 },
  });
  await signIn(page, 'commissioner');
  await page.route('**/categories/list/**', (route) => route.fulfill({ json: { status: 200, data } }));
  await page.addInitScript(() => {
    new MutationObserver((_, observer) => {
      if (!document.querySelector('app-category-card')) return;
      observer.disconnect();
      requestAnimationFrame(() =>
        setTimeout(() => {
          performance.mark('cards');
          console.log('cards');
        }),
      );
    }).observe(document, { childList: true, subtree: true });
  });
  const phone = await page.context().newCDPSession(page);
  await phone.send('Emulation.setCPUThrottlingRate', { rate: 4 });

  // The page reports the cards itself, because polling would slow it down.
  const cards = page.waitForEvent('console', (message) => message.text() === 'cards');
  await page.goto('/app/tabs/tickets');
  await cards;
  await page.waitForLoadState('networkidle');
  const openingMs = await page.evaluate(() => {
    const reply = performance.getEntriesByType('resource').findLast(({ name }) => name.includes('/list/'));
    const [cards] = performance.getEntriesByName('cards');
    return cards.startTime - (reply as PerformanceResourceTiming).responseEnd;
  });

  await page.evaluate(() => {
    let last = performance.now();
    requestAnimationFrame(function next(now) {
      performance.measure('frame', { start: last, end: now });
      last = now;
      requestAnimationFrame(next);
    });
  });
  const gesture = { x: 180, y: 400, yDistance: -9000, speed: 3000, gestureSourceType: 'mouse' } as const;
  await phone.send('Input.synthesizeScrollGesture', gesture);
  const frames = await page.evaluate(() =>
    performance.getEntriesByName('frame').map(({ duration }) => duration),
  );
  await page.close();

  const lateFrames = frames.filter((ms) => ms > 34).length;
  console.log(
    `First cards ${openingMs.toFixed(0)} ms after their reply.`,
    `${lateFrames} of ${frames.length} frames late while scrolling, the longest ${Math.max(...frames).toFixed(0)} ms.`,
  );
}
await browser.close();
