// How the dashboard with 60 kinds of work runs on a phone whose processor is four times slower than this
// machine's, while `npm start` runs: node tools/measure-dashboard.ts
import { chromium } from '@playwright/test';
import type { CDPSession, Page } from '@playwright/test';
import { signIn } from '../e2e/session.ts';
import { findChromium } from './chromium.mjs';

const KEYS = [
  'ph_attendance',
  'door_to_door_collection',
  'svm_hsehld_wst_sgrtn',
  'Grievances',
  'm_tax',
  'abc',
];
const data = Array.from({ length: 60 }, (_, i) => ({
  wrk_grp_nm: `Group ${i + 1}`,
  options: [{ optn_nm: `Work ${i + 1}`, hndlr_tx: KEYS[i % KEYS.length], ov_url_tx: 'none' }],
}));

/** What a frame may take, and what counts as a stutter. */
const FRAME_MS = 1000 / 60;

const browser = await chromium.launch({ executablePath: findChromium() });

async function open(): Promise<[Page, CDPSession]> {
  const page = await browser.newPage({
    baseURL: process.env['APP'] ?? 'http://localhost:4200',
    viewport: { width: 360, height: 740 },
    serviceWorkers: 'block',
  });
  await signIn(page, 'commissioner');
  await page.route('**/categories/list/**', (route) => route.fulfill({ json: { status: 200, data } }));
  await page.addInitScript(() => {
    new MutationObserver((_, observer) => {
      if (!document.querySelector('app-category-card')) return;
      observer.disconnect();
      requestAnimationFrame(() => setTimeout(() => performance.mark('cards')));
    }).observe(document, { childList: true, subtree: true });
  });
  const phone = await page.context().newCDPSession(page);
  await phone.send('Emulation.setCPUThrottlingRate', { rate: 4 });
  await page.goto('/app/tabs/tickets');
  await page.locator('app-category-card').first().waitFor();
  return [page, phone];
}

/** Scrolls through the whole dashboard as a thumb does; gives how long each frame took. */
async function frames(page: Page, phone: CDPSession): Promise<number[]> {
  await page.evaluate(() => {
    const times: number[] = [];
    Object.assign(window, { times });
    requestAnimationFrame(function next(time) {
      times.push(time);
      requestAnimationFrame(next);
    });
  });
  await phone.send('Input.synthesizeScrollGesture', {
    x: 180,
    y: 400,
    yDistance: -9000,
    speed: 3000,
    gestureSourceType: 'touch',
  });
  const times = await page.evaluate(() => (window as unknown as { times: number[] }).times);
  return times.slice(1).map((time, i) => time - times[i]);
}

const openings: number[] = [];
const scrolls: number[][] = [];
for (let i = 0; i < 5; i++) {
  const [page, phone] = await open();
  const opening = await page.evaluate(async () => {
    while (!performance.getEntriesByName('cards').length) await new Promise(requestAnimationFrame);
    const reply = performance.getEntriesByType('resource').findLast(({ name }) => name.includes('/list/'));
    const { startTime } = performance.getEntriesByName('cards')[0];
    return startTime - (reply as PerformanceResourceTiming).responseEnd;
  });
  openings.push(opening);
  await page.locator('[aria-busy=true]').first().waitFor({ state: 'detached' });
  await page.waitForLoadState('networkidle');
  scrolls.push(await frames(page, phone));
  await page.close();
}
await browser.close();

console.log(`Cards after their reply: ${openings.map((ms) => ms.toFixed(0)).join(' ')} ms`);
for (const scroll of scrolls) {
  const late = scroll.filter((ms) => ms > 2 * FRAME_MS).length;
  console.log(
    `Scrolling: ${scroll.length} frames, ${late} late, the longest ${Math.max(...scroll).toFixed(0)} ms`,
  );
}
