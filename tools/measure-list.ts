/**
 * Measures how fast a long list opens, is searched and scrolls. Needs `npm start`:
 *
 * node tools/measure-list.ts tickets
 * node tools/measure-list.ts properties 4
 *
 * With 4, the processor runs at a quarter of its speed.
 */
import { chromium } from '@playwright/test';
import type { Page } from '@playwright/test';
import { signIn } from '../e2e/session.ts';
import { findChromium } from './chromium.mjs';
import { APP_PORT } from './ports.mjs';

const TICKET_WORDS =
  'drain blocked street light broken pothole garbage water pipe leaking market temple'.split(' ');
const wordAt = (i: number) => TICKET_WORDS[(i * 7919) % TICKET_WORDS.length];

const createTickets = () =>
  Array.from({ length: 40 }, (_, group) => ({
    tckt_ctgry_nm: `Category ${group + 1}`,
    details: Array.from({ length: 125 }, (_, row) => {
      const i = group * 125 + row;
      return {
        tckt_id: 300000 + i,
        tckt_sts_nm: 'In-Progress',
        sla_brcd_in: i % 2,
        tckt_sb_ctgry_nm: `${wordAt(i)} ${wordAt(i + 3)}`,
        tckt_srce_nm: 'Field App',
        prty_nm: 'High',
        lng_dscn_tx: Array.from({ length: 20 }, (_, n) => wordAt(i + n * n)).join(' '),
        tckt_dt: '05 Jan 2025, 10:30 am',
        atcht_url_tx: i % 3 ? '/uploads/road.svg' : '',
        lat: 16.5,
        lng: 80.6,
      };
    }),
  }));

const createProperties = () =>
  Array.from({ length: 10_000 }, (_, i) => ({
    asmnt_id: 500_000 + i,
    asmnt_nu: `${1_087_000_000 + ((i * 7919) % 10_000)}`,
    hh_id: 700_000 + i,
    asmnt_usg_nm: ['Residential', 'Shop', 'Office', 'School'][i % 4],
    elmnt_id: i % 5 ? null : i,
    undr_asd_in: i % 11 ? 0 : 1,
    unasd_in: i % 7 ? 0 : 1,
  }));

const LISTS = {
  tickets: {
    description: '5,000 tickets in 40 categories',
    address: '/app/tabs/grievances',
    rte: 'gettickets/2',
    createRows: createTickets,
    rowSelector: 'app-ticket-row',
    focusSearch: (page: Page) => page.getByRole('button', { name: 'Search' }).click(),
    searchText: 'pothole 301',
  },
  properties: {
    description: '10,000 properties',
    address: '/assessments',
    rte: 'assessments/list',
    createRows: createProperties,
    rowSelector: 'app-assessment-list .app-row',
    focusSearch: (page: Page) => page.getByLabel('Number or usage').click(),
    searchText: '1087004',
  },
};

const list = LISTS[(process.argv[2] ?? 'tickets') as keyof typeof LISTS];
const slowdown = Number(process.argv[3] ?? 1);
const data = list.createRows();

const browser = await chromium.launch({ executablePath: findChromium() });
const page = await browser.newPage({
  baseURL: `http://localhost:${APP_PORT}`,
  viewport: { width: 360, height: 740 },
  serviceWorkers: 'block',
});
await signIn(page, 'secretary');
await page.route(`**/${list.rte}`, (route) => route.fulfill({ json: { status: 200, data } }));

/** Opens the list. Returns the milliseconds from the reply to the first rows. */
async function measureOpening() {
  await page.goto(list.address);
  await page.locator(list.rowSelector).first().waitFor();
  await page.waitForLoadState('networkidle');
  return page.evaluate((rte) => {
    const reply = performance.getEntriesByType('resource').findLast(({ name }) => name.endsWith(rte));
    return (
      performance.getEntriesByName('rows')[0].startTime - (reply as PerformanceResourceTiming).responseEnd
    );
  }, list.rte);
}
await page.addInitScript((row) => {
  new MutationObserver((_, observer) => {
    if (!document.querySelector(row)) return;
    observer.disconnect();
    requestAnimationFrame(() => setTimeout(() => performance.mark('rows')));
  }).observe(document, { childList: true, subtree: true });
}, list.rowSelector);

const devTools = await page.context().newCDPSession(page);
await devTools.send('Emulation.setCPUThrottlingRate', { rate: slowdown });
// `threadTicks` would ignore the simulated slowdown of the processor.
await devTools.send('Performance.enable', { timeDomain: slowdown > 1 ? 'timeTicks' : 'threadTicks' });
const readBusyMs = async () => {
  const { metrics: all } = await devTools.send('Performance.getMetrics');
  return all.find(({ name }) => name === 'TaskDuration')!.value * 1000;
};
/** Returns how many milliseconds an action keeps the page busy. */
async function measureBusyMs(act: () => Promise<unknown>) {
  const before = await readBusyMs();
  await act();
  await page.waitForTimeout(150 * slowdown);
  return (await readBusyMs()) - before;
}

const openingTimes: number[] = [];
for (let i = 0; i < 5; i++) openingTimes.push(await measureOpening());

const keystrokeTimes: number[] = [];
await list.focusSearch(page);
await page.waitForTimeout(500);
const keys = [...list.searchText].map((key) => (key === ' ' ? 'Space' : key));
for (const key of [...keys, ...keys.map(() => 'Backspace')])
  keystrokeTimes.push(await measureBusyMs(() => page.keyboard.press(key)));

const scrollTimes: number[] = [];
await page.locator(list.rowSelector).first().hover();
for (let i = 0; i < 10; i++) scrollTimes.push(await measureBusyMs(() => page.mouse.wheel(0, 600)));
await browser.close();

const print = (name: string, all: number[]) =>
  console.log(`${name}: ${all.map((ms) => ms.toFixed(0)).join(' ')} ms`);
console.log(list.description);
print('Opened after its reply', openingTimes);
print('Busy for a keystroke', keystrokeTimes);
print('Busy for the next screen of rows', scrollTimes);
