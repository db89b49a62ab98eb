import type { Page } from '@playwright/test';
import { signIn } from './session.ts';
import { expect, test } from './test.ts';
import { sendAsColleague } from './work.ts';

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

async function enter(page: Page, words: string) {
  await press(page, 'Create');
  await page.locator('app-create-ulbservices').getByText('SEPTIC TANK CLEANING').click();
  await page.getByLabel('Customer').fill('Anita Joseph');
  await page.getByLabel('Phone No').fill('9000000113');
  await page.getByLabel('Enter Address').fill('4-7, Old Mill Lane');
  await page.getByLabel('Describe your Request').fill(words);
}

test('a requested service can be paid after a lost reply', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/app/tabs/services');
  const words = 'The tank of the corner house is full';
  await enter(page, words);
  await page.getByLabel('No.of trps').fill('2');
  await expect(page.getByText('Amount(Rs.) : 2,400')).toBeVisible();
  await press(page, 'Submit');
  await expect(page.getByText('Rs.2400/-')).toBeVisible();

  await press(page, 'PAY');
  await press(page, 'GPay');
  await press(page, 'Ok');
  // The reply is lost, so the app asks before the user can pay again.
  await page.route('**/verify/payment', (route) => route.abort());
  await press(page, 'VERIFY PAYMENT');
  await expect(page.getByText('The payment status is unknown.')).toBeVisible();
  await press(page, 'PAY');
  await expect(page.getByText('A payment was begun and is not confirmed yet.')).toBeVisible();
  await press(page, 'Cancel');
  await expect(page.getByRole('button', { name: 'GPay' })).toBeHidden();
  await page.unroute('**/verify/payment');

  await page.goto('/app/tabs/services');
  await page.getByText(words).click();
  await press(page, 'Payment');
  await expect(page.getByText('The payment is confirmed.')).toBeVisible();
  await expect(page.getByRole('button', { name: 'PAY', exact: true })).toBeHidden();
  await expect(page.getByText('Receipt".')).toBeVisible();
  // The payment stays confirmed, even if a later check fails.
  await page.route('**/verify/payment', (route) => route.abort());
  await press(page, 'VERIFY PAYMENT');
  await expect(page.getByText('This could not be checked now.')).toBeVisible();
  await expect(page.getByRole('button', { name: 'PAY', exact: true })).toBeHidden();

  await page.goto('/app/tabs/services');
  await page.getByText(words).click();
  await page.getByLabel('Comment', { exact: true }).fill('The tanker comes tomorrow');
  await press(page, 'Attach');
  const [files] = await Promise.all([page.waitForEvent('filechooser'), press(page, 'Attachments')]);
  await files.setFiles({ name: 'plan.pdf', mimeType: '', buffer: Buffer.from('%PDF-1.4') });
  await expect(page.getByText('plan.pdf')).toBeVisible();
  await press(page, 'Close');
  const sent = page.waitForRequest('**/comment');
  await press(page, 'Send');
  expect((await sent).postData()).toContain('"fl_type":"application/pdf","fl_name":"plan.pdf"');
  await expect(page.locator('app-timeline').getByText('The tanker comes tomorrow')).toBeVisible();
  await expect(page.getByRole('link', { name: 'PDF document' })).toBeVisible();
});

test('a service is ordered once after a lost reply', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/app/tabs/services');
  await enter(page, 'The lid of the tank is broken');
  const orders: string[] = [];
  await page.route('**/e-request/tickets', async (route) => {
    orders.push(route.request().postData()!);
    const reply = await route.fetch();
    if (orders.length > 1) return route.fulfill({ response: reply });
    await page.route(/e-complaints\/ticket$/, (route) => route.abort(), { times: 1 });
    return route.abort();
  });
  await press(page, 'Submit');
  await expect(page.getByText('But it may be done already.')).toBeVisible();
  await press(page, 'Cancel');
  await press(page, 'Keep');
  await press(page, 'Create');
  await expect(page.getByText('What you entered is back.')).toBeVisible();
  await press(page, 'Submit');
  await expect(page.getByRole('alertdialog')).toContainText(/SEPTIC TANK CLEANING, Anita Joseph/);
  await press(page, 'Yes');
  await expect(page.getByText('Faild to get payment details.')).toBeVisible();
  await press(page, 'Ok');
  expect(orders).toHaveLength(1);

  await enter(page, 'The tank behind the school is full');
  await press(page, '(Click here to share location)');
  await expect(page.getByRole('button', { name: /^Select Ward.*Ward 2/ })).toBeVisible();
  await press(page, 'Submit');
  await expect(page.getByText('The request is in the list of Ward 2')).toBeVisible();
  await press(page, 'Back');
  await page.getByRole('button', { name: /^Payments/ }).click();
  await page.getByRole('button', { name: /Ward 2/ }).click();
  await expect(page.getByRole('button', { name: 'PAY', exact: true })).toBeVisible();
});

test("a service order that never arrived is not mistaken for another customer's order with the same text", async ({
  page,
}) => {
  await signIn(page, 'secretary');
  await page.goto('/app/tabs/services');
  const words = 'At the back gate, please call before';
  await enter(page, words);
  await page.getByLabel('No.of trps').fill('3');
  const customer = { ctzn_nm: 'Imran S.', ctzn_ph: '9000000112', Address: '2-2, Station Approach' };
  const debris = { tckt_ctgry_id: 301, svm_id: 501, lng_dscn_tx: words, amnt: 800, ...customer };
  await sendAsColleague(page, 'public/web/e-request/tickets', debris);
  // The app doesn't trust a reply that lacks the new request.
  const json = { status: 200, data: 'Created' };
  await page.route('**/e-request/tickets', (route) => route.fulfill({ json }), { times: 1 });
  await press(page, 'Submit');
  await expect(page.locator('ion-toast').getByText('Internet connection lost')).toBeVisible();
  await press(page, 'Submit');
  await expect(page.getByText('Rs.3600/-')).toBeVisible();
});
