import type { Page } from '@playwright/test';
import { signIn } from './session.ts';
import { PRODUCTION_OPTIONS, expect, test } from './test.ts';
import { press, takePhoto } from './work.ts';

test.use(PRODUCTION_OPTIONS);

async function fillIn(page: Page, name = 'Weavers Street corner') {
  await signIn(page, 'secretary');
  await page.goto('/dustbin');
  await page.evaluate(() => navigator.serviceWorker.ready);
  await page.reload();
  await press(page, 'Add');
  await page.getByLabel('Location of bin').fill(name);
  for (const view of ['(Long view)', '(Short view)']) await takePhoto(page, `Photo of the bin ${view}`);
}

for (const isSecond of [false, true])
  test(`a save without a reply stores one record${isSecond ? ' when an earlier request has failed' : ''}`, async ({
    page,
  }) => {
    const name = `Weavers Street ${isSecond}`;
    await fillIn(page, name);
    const saveAndFail = async () => {
      const failed = page.waitForEvent('requestfailed', (it) => it.url().includes('add-dustbin'));
      await press(page, 'ADD BIN');
      await failed;
    };
    if (isSecond) {
      await page.route(/add-dustbin$/, (route) => route.abort(), { times: 1 });
      await saveAndFail();
      await expect(page.getByText('This could not be saved.')).toBeVisible();
    }
    const cut = (headers: object) => ({ headers: { ...headers, 'x-reply': 'stored-then-cut' } });
    await page.route(/add-dustbin$/, (route) => route.continue(cut(route.request().headers())), { times: 1 });
    await saveAndFail();
    const stored = async () => {
      const names: string[] = await page.evaluate(async () => {
        const headers = { 'x-access-token': localStorage.getItem('x-access-token')! };
        const list = await fetch('/apiv1/rivo/get-dustbin', { method: 'POST', headers, body: '{"data":{}}' });
        return (await list.json()).data.map(({ lctn_nm }: { lctn_nm: string }) => lctn_nm);
      });
      return names.filter((it) => it === name);
    };
    // The first request after a broken connection may fail.
    expect(await stored().catch(stored)).toHaveLength(1);
  });

for (const status of [411, 400, 501])
  test(`a save is sent again without streaming when the server answers ${status}`, async ({ page }) => {
    await fillIn(page);
    await page.route(/add-dustbin$/, (route) => route.fulfill({ status }), { times: 1 });
    await press(page, 'ADD BIN');
    await expect(page.getByText('Dustbin Added successfully')).toBeVisible();
  });
