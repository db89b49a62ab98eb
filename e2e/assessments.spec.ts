import { signIn } from './session.ts';
import { expect, test } from './test.ts';
import { kept, press } from './work.ts';

test('a property found by its number gets an owner and loses a photo; only that is sent', async ({
  page,
}) => {
  await signIn(page, 'secretary');
  await page.goto('/assessments');
  await page.getByLabel('Number or usage').fill('4007');
  await page.getByRole('button', { name: /^108704007/ }).click();
  await press(page, 'Edit Assessment');
  await expect(page.getByText('No changes detected')).toBeVisible();

  await press(page, 'Add Owner');
  const owner = page.getByRole('region', { name: 'Owner 2' });
  await owner.getByLabel('Aadhaar Number').fill('999900001111');
  await owner.getByRole('button', { name: 'Fetch' }).click();
  await expect(owner.getByLabel('Owner Name')).toHaveValue('Meena Kumari');
  await page
    .getByRole('button', { name: /remove/i })
    .first()
    .click();

  const sent = page.waitForRequest(/assessments\/update/);
  await press(page, 'Update Assessment');
  const { data } = (await sent).postDataJSON();
  expect(Object.keys(data).toSorted()).toEqual(['asmnt_id', 'attachments', 'owners']);
  expect([data.attachments.length, data.owners.length]).toEqual([1, 2]);

  await press(page, 'OK');
  await page.locator('ion-segment-button', { hasText: 'Owners' }).click();
  await expect(page.getByText('Meena Kumari')).toBeVisible();
  expect(await kept(page)).not.toContain('999900001111');
});

test('an apartment is added, three flats are linked to it, and one is taken out', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/assessments/apartments');
  await press(page, 'Add New Apartment');
  const form = page.locator('app-record-form');
  await form.getByLabel('Property Name').fill('Rose Court');
  await form.getByLabel('Address').fill('Canal Street');
  await form.getByLabel('Number of Floors').fill('3');
  await form.getByLabel('Number of Flats').fill('6');
  await press(page, 'Save Property');
  await page.getByRole('button', { name: /^Rose Court/ }).click();
  await press(page, 'Link Existing Assessments');

  const modal = page.locator('app-add-assessment-modal');
  await modal.getByLabel('Search Assessments').fill('10870402');
  for (const number of [1, 2, 3]) {
    await modal.getByRole('checkbox', { name: `10870402${number}` }).click();
    await modal
      .getByRole('region', { name: `10870402${number}` })
      .getByLabel('Flat No.')
      .fill(`${number}`);
  }
  await press(page, 'Link Assessments');
  await expect(modal).toHaveCount(0);

  await page.getByRole('button', { name: /^Rose Court/ }).click();
  await press(page, 'View Assessments');
  await expect(page.getByText('3 items')).toBeVisible();
  await press(page, 'Remove 108704022');
  await press(page, 'Remove');
  await expect(page.getByText('2 items')).toBeVisible();

  // a screen that was open before comes at once
  await press(page, 'Back');
  await page.getByRole('button', { name: /^Rose Court/ }).click();
  await press(page, 'View Assessments');
  await expect(page.getByText('2 items')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Link Existing Assessments' })).toBeHidden();
});

test('a change whose reply was lost is set back, and the server hears of it', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/assessments/edit/1015');
  const address = page.getByLabel('Address');
  await expect(address).not.toHaveValue('');
  const before = await address.inputValue();
  await address.fill('Wrong Street');
  await page.route('**/assessments/update/**', async (route) => {
    await route.fetch();
    await route.abort();
  });
  await press(page, 'Update Assessment');
  await expect(page.getByText(/It may have been saved all the same/)).toBeVisible();
  await page.unroute('**/assessments/update/**');

  await address.fill(before);
  await press(page, 'Update Assessment');
  await press(page, 'OK');
  await expect(page.getByText(before)).toBeVisible();
});
