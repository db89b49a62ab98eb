import type { Page } from '@playwright/test';
import { logIn, signIn } from './session.ts';
import { expect, test } from './test.ts';
import { press } from './work.ts';

// Don't use `page.route()` in this file: it turns off the browser's cache.

const isCached = (page: Page, url: string) =>
  page.evaluate(
    (url) => fetch(url, { cache: 'only-if-cached', mode: 'same-origin' }).then(Boolean, () => false),
    url,
  );

test('the browser caches no server replies after a logout', async ({ page }) => {
  const urls = new Set<string>();
  page.on('request', (request) => urls.add(request.url()));
  await page.goto('/userlogin');
  await logIn(page, 'secretary');
  await expect(page).toHaveURL('/app/tabs/tickets');
  await page.goto('/public-wells');
  await expect(page.getByText('Temple well')).toBeVisible();
  await page.goto('/app/tabs/tickets');
  await press(page, 'menu');
  await page.locator('ion-menu').getByText('Logout', { exact: true }).click();
  await expect(page).toHaveURL('/userlogin');

  const cached: string[] = [];
  for (const url of urls)
    if (!url.startsWith('data:') && (await isCached(page, url))) cached.push(new URL(url).pathname);
  expect(cached).toContain('/uploads/well.svg');
  expect(cached.filter((path) => path.startsWith('/apiv1'))).toEqual([]);
  expect(
    await page.evaluate(() => JSON.stringify([localStorage, sessionStorage, history.state])),
  ).not.toContain('mock.');
});

test('scripts in uploaded files do not run', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/app/tabs/tickets');
  const address = await page.evaluate(async () => {
    const img = `data:text/html;base64,${btoa('<p>Bill</p><script>document.title = localStorage["x-access-token"]</script>')}`;
    const headers = { 'x-access-token': localStorage.getItem('x-access-token')! };
    const body = JSON.stringify({ data: { img } });
    return (await (await fetch('/apiv1/support/upload/image', { method: 'POST', headers, body })).json())
      .data;
  });
  await page.goto(address);
  await expect(page.getByText('Bill')).toBeVisible();
  expect(await page.title()).toBe('');
});
