import { readFileSync } from 'node:fs';
import { brotliCompressSync } from 'node:zlib';
import type { Page } from '@playwright/test';
import { signIn } from './session.ts';

/** What a first visit may show, and how one sees that it stands. */
const SCREENS = {
  login: { address: '/userlogin', seen: 'app-user-login form' },
  dashboard: { address: '/app/tabs/tickets', seen: 'app-grievance-summary' },
};

/** In ms and bytes a second; -1 is no limit. */
interface Network {
  latency: number;
  downloadThroughput: number;
  uploadThroughput: number;
}

/** Opens a screen with no file of the app stored: when it stood, and what had been fetched by then. */
export async function firstVisit(page: Page, screen: keyof typeof SCREENS, network: Network) {
  const { address, seen } = SCREENS[screen];
  if (screen !== 'login') await signIn(page, 'secretary');
  await page.addInitScript((selector) => {
    requestAnimationFrame(function look() {
      if (document.querySelector(selector)) setTimeout(() => performance.mark('stands'));
      else requestAnimationFrame(look);
    });
  }, `${seen}:not(.ion-page-invisible *)`);
  const phone = await page.context().newCDPSession(page);
  await phone.send('Network.emulateNetworkConditions', { offline: false, ...network });

  await page.goto(address);
  await page.waitForFunction(() => performance.getEntriesByName('stands').length);
  return page.evaluate(() => {
    const ms = performance.getEntriesByName('stands')[0].startTime;
    const fetched = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
    const files = fetched
      .filter(({ name, responseEnd }) => responseEnd <= ms && /^http.*\.\w+$/.test(name))
      .map(({ name }) => new URL(name).pathname);
    return { ms, files: [...new Set(['/index.html', ...files])] };
  });
}

/** How many kB of these files go over the network. */
export const compressed = (folder: string, files: string[]) =>
  files.reduce((sum, file) => sum + brotliCompressSync(readFileSync(folder + file)).length, 0) / 1000;
