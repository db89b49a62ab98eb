import { createHash } from 'node:crypto';
import { cpSync, mkdirSync, readFileSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { extname, join } from 'node:path';
import type { Page } from '@playwright/test';
import { signIn } from './session.ts';
import { APP_FOLDER, PRODUCTION_OPTIONS, expect, test } from './test.ts';
import { press } from './work.ts';

const FOLDER = 'test-results/versions';

/** Replaces the app by a new version, which differs only in its file names. */
function deploy() {
  const renamed = (text: string) =>
    text.replace(/-([\w-]{8})(?=\.(js|css)\b)/g, (_, name) => `-${[...name].reverse().join('')}`);
  const files = readdirSync(FOLDER, { recursive: true, encoding: 'utf8' });
  for (const file of files.filter((it) => ['.js', '.css', '.html'].includes(extname(it)))) {
    const path = join(FOLDER, file);
    const text = renamed(readFileSync(path, 'utf8'));
    rmSync(path);
    writeFileSync(join(FOLDER, renamed(file)), text);
  }
  const list = join(FOLDER, 'ngsw.json');
  const version = JSON.parse(renamed(readFileSync(list, 'utf8')));
  for (const url in version.hashTable)
    version.hashTable[url] = createHash('sha1')
      .update(readFileSync(FOLDER + url))
      .digest('hex');
  writeFileSync(list, JSON.stringify({ ...version, timestamp: Date.now() }));
}

/** Simulates that the user switches to another app and comes back. */
const returnToApp = (page: Page) =>
  page.evaluate(() => {
    for (const value of [true, false]) {
      Object.defineProperty(document, 'hidden', { configurable: true, value });
      document.dispatchEvent(new Event('visibilitychange'));
    }
  });

// All tests change `FOLDER`, so they must not run in parallel.
test.describe.configure({ mode: 'default' });
mkdirSync(FOLDER, { recursive: true });
test.use({ ...PRODUCTION_OPTIONS, folder: FOLDER });

test.beforeEach(() => {
  rmSync(FOLDER, { recursive: true, force: true });
  cpSync(APP_FOLDER, FOLDER, { recursive: true });
});

async function reload(page: Page) {
  const script = () => page.locator('link[href^=main]').getAttribute('href');
  const before = await script();
  await press(page, 'Reload');
  await expect.poll(script).not.toBe(before);
}

test('a draft is restored after an app update', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/dustbin');
  await page.evaluate(() => navigator.serviceWorker.ready);
  await page.reload();
  await press(page, 'Add');
  await page.getByLabel('Location of bin').fill('Weavers Street corner');
  deploy();
  await returnToApp(page);
  // The message appears once the new version is downloaded.
  await expect(page.getByText('Update available!')).toBeVisible({ timeout: 60_000 });
  await reload(page);
  await expect(page.getByLabel('Location of bin')).toHaveValue('Weavers Street corner');
});

test.describe('an app update without a service worker', () => {
  test.use({ serviceWorkers: 'block' });

  test('a toast offers "Reload" when the code of a screen is gone', async ({ page }) => {
    await signIn(page, 'secretary');
    await page.goto('/app/tabs/tickets');
    const tasks = page.locator('app-category-card', { hasText: 'Your assigned tasks' }).getByText('Open');
    await expect(tasks).toBeVisible();
    // Wait for the code of toasts before the old files disappear.
    await page.evaluate(async () => void (await customElements.whenDefined('ion-toast')));
    deploy();
    await tasks.click();
    await reload(page);
    await tasks.click();
    await expect(page.locator('app-workflow-list')).toBeVisible();
  });
});
