import { compressed, firstVisit } from './first-visit.ts';
import { signIn } from './session.ts';
import { APP, expect, test } from './test.ts';

// On a busy machine files that the screen doesn't wait for come before it too.
test.describe.configure({ retries: 2 });

for (const screen of ['login', 'dashboard'] as const) {
  test(`a first visit to the ${screen} fetches little, however many features there are`, async ({ page }) => {
    // slow enough that only what the screen waits for comes before it
    const slow = { latency: 150, downloadThroughput: -1, uploadThroughput: -1 };
    const { files } = await firstVisit(page, screen, slow);
    expect(files.length).toBeLessThanOrEqual(15);
    expect(compressed(APP, files)).toBeLessThanOrEqual(222);
  });
}

test('an app that did not come whole says so, and can be loaded again', async ({ page }) => {
  await page.route('**/main-*.js', (route) => route.abort());
  await page.goto('/');
  await expect(page.getByText('The app has not been loaded.')).toBeVisible();
  await page.unroute('**/main-*.js');
  await page.getByRole('button', { name: 'Reload' }).click();
  await expect(page.getByPlaceholder('User name')).toBeVisible();
});

test('a browser that lets the app save nothing is told what to allow', async ({ page }) => {
  await page.addInitScript(() => {
    const refuse = () => {
      throw new DOMException('Access is denied for this document.', 'SecurityError');
    };
    for (const name of ['localStorage', 'sessionStorage'])
      Object.defineProperty(window, name, { get: refuse });
  });
  await page.goto('/');
  await expect(page.getByText('Allow cookies for this page')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Reload' })).toBeVisible();
});

test('an old web view, which lacks what is newer, reads and saves', async ({ page }) => {
  await page.addInitScript(() => {
    const newer: [object, string][] = [
      [Array.prototype, 'at findLast findLastIndex toReversed toSorted toSpliced with'],
      [String.prototype, 'at'],
      [Object, 'hasOwn groupBy'],
      [Map, 'groupBy'],
      [Promise, 'withResolvers try'],
      [AbortSignal, 'timeout any abort'],
      [AbortSignal.prototype, 'throwIfAborted reason'],
      [window, 'structuredClone'],
    ];
    for (const [from, names] of newer)
      for (const name of names.split(' ')) Reflect.deleteProperty(from, name);
  });
  await signIn(page, 'secretary');
  await page.goto('/dustbin');
  await page.getByRole('button', { name: 'Delete Bus Stand gate' }).click();
  await page.getByRole('button', { name: 'Confirm' }).click();
  await expect(page.getByText('Deleted successfully')).toBeVisible();
});
