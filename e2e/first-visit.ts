import { readFileSync } from 'node:fs';
import { brotliCompressSync } from 'node:zlib';
import type { Page } from '@playwright/test';
import { signIn } from './session.ts';

const SCREENS = {
  login: { address: '/userlogin', readySelector: 'app-user-login form' },
  dashboard: { address: '/app/tabs/tickets', readySelector: 'app-grievance-summary' },
};

/** Latency in milliseconds, throughput in bytes per second. -1 means no limit. */
interface NetworkConditions {
  latency: number;
  downloadThroughput: number;
  uploadThroughput: number;
}

/** Opens a screen with an empty cache. Returns the milliseconds and the files that the screen needed. */
export async function measureFirstVisit(
  page: Page,
  screen: keyof typeof SCREENS,
  network: NetworkConditions,
) {
  const { address, readySelector } = SCREENS[screen];
  if (screen !== 'login') await signIn(page, 'secretary');
  await page.addInitScript((selector) => {
    requestAnimationFrame(function check() {
      if (document.querySelector(selector)) setTimeout(() => performance.mark('stands'));
      else requestAnimationFrame(check);
    });
  }, `${readySelector}:not(.ion-page-invisible *)`);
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

/** Returns the compressed size of these files, in kB. */
export const measureCompressedSize = (folder: string, files: string[]) =>
  files.reduce((sum, file) => sum + brotliCompressSync(readFileSync(folder + file)).length, 0) / 1000;
