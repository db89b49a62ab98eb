import type { Route } from '@playwright/test';
import { measureCompressedSize, measureFirstVisit } from './first-visit.ts';
import { collectErrors } from './screen-checks.ts';
import { logIn, signIn } from './session.ts';
import { APP_FOLDER, expect, test } from './test.ts';

// Retries, because on a busy machine more files arrive before the screen appears.
test.describe.configure({ retries: 2 });

for (const screen of ['login', 'dashboard'] as const) {
  test(`the first visit to the ${screen} loads at most 222 kB`, async ({ page }) => {
    // On a slow network, only the necessary files arrive before the screen is ready.
    const slow = { latency: 150, downloadThroughput: -1, uploadThroughput: -1 };
    const { files } = await measureFirstVisit(page, screen, slow);
    expect(files.length).toBeLessThanOrEqual(15);
    expect(measureCompressedSize(APP_FOLDER, files)).toBeLessThanOrEqual(222);
  });
}

const FIRST_SCREEN = 'the code of the first screen';
const PARTS = { 'all code': /\.js$/, 'the main file': /main-.*\.js$/, [FIRST_SCREEN]: /\.js$/ };

for (const [part, files] of Object.entries(PARTS))
  for (const fate of ['fails to load', 'never arrives'])
    test(`"Reload" opens the screen when ${part} ${fate}`, async ({ page }) => {
      await signIn(page, 'secretary');
      let isWeak = true;
      await page.route(files, async (route) => {
        if (!isWeak || (part === FIRST_SCREEN && !(await page.locator('ion-app').count())))
          await route.fallback();
        else if (fate === 'fails to load') await route.abort();
      });
      await page.goto('/dustbin?seen=1', { waitUntil: 'commit' });
      if (part === FIRST_SCREEN && fate === 'never arrives')
        await page.getByRole('button', { name: 'Stop waiting' }).click();
      await expect(page.getByText('check your connection')).toBeVisible();
      isWeak = false;
      await page.getByRole('button', { name: 'Reload' }).click();
      await expect(page.getByText('Bus Stand gate')).toBeVisible();
      await expect(page).toHaveURL('/dustbin?seen=1');
    });

test('going back opens the previous screen when the current one failed to load', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/dustbin');
  await page.getByRole('button', { name: 'Add', exact: true }).click();
  await expect(page).toHaveURL('/dustbin/add');
  const lose = async (route: Route) =>
    (await page.locator('ion-app').count()) ? route.abort() : route.fallback();
  await page.route(/\.js$/, lose);
  await page.reload({ waitUntil: 'commit' });
  await expect(page.getByText('check your connection')).toBeVisible();
  await page.unroute(/\.js$/, lose);
  await page.goBack();
  await expect(page.getByText('Bus Stand gate')).toBeVisible();
});

test('the app shows how to allow cookies when storage is blocked', async ({ page }) => {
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

test('"Stop waiting" closes the loading overlay when the server never replies', async ({ page }) => {
  await page.clock.install();
  await page.goto('/');
  await expect(page.getByAltText('Captcha')).toBeVisible();
  await page.route('**', () => undefined);
  await logIn(page, 'secretary');
  await expect(page.locator('app-loading')).toBeAttached();
  await page.clock.runFor(10_000);
  await page.getByRole('button', { name: 'Stop waiting' }).click();
  await expect(page.locator('app-loading')).toHaveCount(0);
});

test('the app works in an old web view without newer browser functions', async ({ page }) => {
  const errors = collectErrors(page);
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
    for (const name of ['querySelector', 'querySelectorAll', 'matches', 'closest'])
      for (const its of [Document.prototype, DocumentFragment.prototype, Element.prototype]) {
        const find = Reflect.get(its, name);
        const known = function (this: Node, selector: string) {
          if (/:(is|where|has)\(|:not\([^)]*,/.test(selector)) throw new SyntaxError(selector);
          return find.call(this, selector);
        };
        if (find) Reflect.set(its, name, known);
      }
    const { addEventListener } = EventTarget.prototype;
    EventTarget.prototype.addEventListener = function (type, act, options) {
      const { capture, once, passive } = Object(options);
      addEventListener.call(this, type, act, options === true || { capture, once, passive });
    };
  });
  await signIn(page, 'secretary');
  await page.goto('/dustbin');
  await page.getByRole('button', { name: 'Delete Bus Stand gate' }).click();
  await page.getByRole('button', { name: 'Confirm' }).click();
  await expect(page.getByText('Deleted successfully')).toBeVisible();
  const heard = await page.evaluate(() => {
    let heard = 0;
    const stop = new AbortController();
    document.addEventListener('call', () => heard++, { signal: stop.signal });
    for (let i = 0; i < 2; i++, stop.abort()) document.dispatchEvent(new Event('call'));
    return heard;
  });
  expect(heard).toBe(1);
  expect(errors).toEqual([]);
});
