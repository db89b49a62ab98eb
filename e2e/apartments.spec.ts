import { expect, test } from './test.ts';
import { fillApartment, loseReply, press } from './work.ts';

test('an apartment and its doors are stored once, though no reply comes', async ({ page }) => {
  await fillApartment(page);
  await loseReply(page, '**/addAprtmnt');
  await press(page, 'Submit');
  await expect(page.getByText('Is it this one?')).toBeVisible();
  await press(page, 'Yes');
  await expect(page.getByText('Apartment Added Successfully')).toBeVisible();

  await page.getByRole('button', { name: /^Neem House/ }).click();
  await press(page, 'Select Doors');
  await page.locator('app-select-doors ion-checkbox').first().click();
  await loseReply(page, '**/mapDoorsToApartments');
  await press(page, 'Add to Apartment');
  await expect(page.getByText('Doors Mapped Successfully')).toBeVisible();
  await expect(page.locator('app-apartmentdtls app-door')).toHaveCount(1);
});
