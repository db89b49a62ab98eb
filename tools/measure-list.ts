// How fast the list of grievances is with 5,000 tickets in 40 categories, while `npm start` runs:
// node tools/measure-list.ts
import { chromium } from '@playwright/test';
import { signIn } from '../e2e/session.ts';
import { findChromium } from './chromium.mjs';
import { APP_PORT } from './ports.mjs';

const WORDS = 'drain blocked street light broken pothole garbage water pipe leaking market temple'.split(' ');
const word = (i: number) => WORDS[(i * 7919) % WORDS.length];
const data = Array.from({ length: 40 }, (_, group) => ({
  tckt_ctgry_nm: `Category ${group + 1}`,
  details: Array.from({ length: 125 }, (_, row) => {
    const i = group * 125 + row;
    return {
      tckt_id: 300000 + i,
      tckt_sts_nm: 'In-Progress',
      sla_brcd_in: i % 2,
      tckt_sb_ctgry_nm: `${word(i)} ${word(i + 3)}`,
      tckt_srce_nm: 'Field App',
      prty_nm: 'High',
      lng_dscn_tx: Array.from({ length: 20 }, (_, n) => word(i + n * n)).join(' '),
      tckt_dt: '05 Jan 2025, 10:30 am',
      atcht_url_tx: i % 3 ? '/uploads/road.svg' : '',
      lat: 16.5,
      lng: 80.6,
    };
  }),
}));

const browser = await chromium.launch({ executablePath: findChromium() });
const page = await browser.newPage({
  baseURL: `http://localhost:${APP_PORT}`,
  viewport: { width: 360, height: 740 },
  serviceWorkers: 'block',
});
await signIn(page, 'secretary');
await page.route('**/gettickets/2', (route) => route.fulfill({ json: { status: 200, data } }));

/** From the end of the list's reply until its first rows have been painted. */
async function opening() {
  await page.goto('/app/tabs/grievances');
  await page.locator('app-ticket-row').first().waitFor();
  await page.waitForLoadState('networkidle');
  return page.evaluate(() => {
    const reply = performance
      .getEntriesByType('resource')
      .findLast(({ name }) => name.endsWith('gettickets/2'));
    return (
      performance.getEntriesByName('rows')[0].startTime - (reply as PerformanceResourceTiming).responseEnd
    );
  });
}
await page.addInitScript(() => {
  new MutationObserver((_, observer) => {
    if (!document.querySelector('app-ticket-row')) return;
    observer.disconnect();
    requestAnimationFrame(() => setTimeout(() => performance.mark('rows')));
  }).observe(document, { childList: true, subtree: true });
});

const metrics = await page.context().newCDPSession(page);
await metrics.send('Performance.enable', { timeDomain: 'threadTicks' });
const busy = async () => {
  const { metrics: all } = await metrics.send('Performance.getMetrics');
  return all.find(({ name }) => name === 'TaskDuration')!.value * 1000;
};

const openings: number[] = [];
for (let i = 0; i < 5; i++) openings.push(await opening());

/** How long each keystroke keeps the page busy, painting included. */
const strokes: number[] = [];
await page.getByRole('button', { name: 'Search' }).click();
await page.waitForTimeout(500);
for (const key of [...'pothole 301', ...Array(11).fill('Backspace')]) {
  const before = await busy();
  await page.keyboard.press(key === ' ' ? 'Space' : key);
  await page.waitForTimeout(150);
  strokes.push((await busy()) - before);
}
await browser.close();

const tell = (name: string, all: number[]) =>
  console.log(`${name}: ${all.map((ms) => ms.toFixed(0)).join(' ')} ms`);
tell('Opened after its reply', openings);
tell('Busy for a keystroke', strokes);
