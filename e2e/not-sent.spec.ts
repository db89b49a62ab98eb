import { signIn } from './session.ts';
import { expect, test } from './test.ts';
import { press, readPhoneStorage } from './work.ts';

test('each unsent draft is stored with a text that describes it', async ({ page }) => {
  await signIn(page, 'secretary');
  const begun = async (text: string) => expect.poll(() => readPhoneStorage(page)).toContain(text);
  for (const road of ['Lake Road', 'New Bypass']) {
    await page.goto('/green-coverage');
    await page.getByRole('button', { name: new RegExp(road) }).click();
    await page
      .getByRole('group', { name: 'Left', exact: true })
      .getByRole('button', { name: 'No tree' })
      .click();
    await begun(`"text":"${road}"`);
  }
  for (const [i, mark] of ['Beside the old well', 'Behind the vegetable market'].entries()) {
    await page.goto('/BlackSpotMonitoring');
    await page.getByRole('button', { name: 'Edit', exact: true }).nth(i).click();
    await page.getByRole('button', { name: /^Select Category/ }).click();
    await press(page, 'Market Waste');
    await begun(`"text":"Select Road: Canal Bund Road, Select Category: Market Waste, Landmark: ${mark}"`);
  }
  for (const vehicle of ['Auto AT-07', 'Tipper TP-14']) {
    await page.goto('/app/tabs/vehicles');
    await page.getByRole('searchbox').fill(vehicle);
    await press(page, 'Escalate');
    await page.getByText('Farid Khan').click();
    await begun(`"text":"${vehicle}, Farid Khan"`);
  }
  await page.goto('/grievance/Category');
  await page.getByText('Garbage Not Collected').click();
  await page.getByLabel('Name', { exact: true }).fill('Padma');
  await page.getByLabel('Address', { exact: true }).fill('14-2, Weavers Street');
  await begun('"text":"Padma, 14-2, Weavers Street"');
  await page.goto('/app/tabs/services');
  await press(page, 'Create');
  await page.locator('app-create-ulbservices').getByText('SEPTIC TANK CLEANING').click();
  await begun('"text":"Service: SEPTIC TANK CLEANING"');
  await page.goto('/app/tabs/services');
  await page.getByRole('button', { name: 'Redressed' }).click();
  await page.getByText('310001').click();
  await press(page, 'Feedback');
  await page.getByRole('radio', { name: '4 stars' }).press('ArrowRight');
  await begun('"text":"310001, Your rating: 5"');
});

test('the alert before discarding a draft names the form when no text was typed', async ({ page }) => {
  await signIn(page, 'commissioner');
  await page.goto('/app/tabs/commisioners/field/visit');
  await page.getByRole('checkbox', { name: 'Drains' }).click();
  await expect.poll(() => readPhoneStorage(page)).toContain('"text":""');
  await page.goto('/not-sent/userlogin');
  await press(page, 'Discard');
  await expect(page.locator('ion-alert .alert-message')).toHaveText('Commissioner Field Visit');
});
