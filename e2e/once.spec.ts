import { signIn } from './session.ts';
import { AS_SERVED, expect, test } from './test.ts';
import { press, takePhoto } from './work.ts';

test.use(AS_SERVED);

test('one tap stores one record, though the connection breaks before the reply', async ({ page }) => {
  const name = 'Weavers Street corner';
  await signIn(page, 'secretary');
  await page.goto('/dustbin');
  await page.evaluate(() => navigator.serviceWorker.ready);
  await page.reload();
  await press(page, 'Add');
  await page.getByLabel('Location of bin').fill(name);
  for (const view of ['(Long view)', '(Short view)']) await takePhoto(page, `Photo of the bin ${view}`);
  const cut = (headers: object) => ({ headers: { ...headers, 'x-reply': 'stored-then-cut' } });
  await page.route(/add-dustbin$/, (route) => route.continue(cut(route.request().headers())), { times: 1 });
  const failed = page.waitForEvent('requestfailed');
  await press(page, 'ADD BIN');
  await failed;
  await page.goto('/dustbin');
  await expect(page.locator('app-dustbin-home article', { hasText: name })).toHaveCount(1);
});
