import { signIn } from './session.ts';
import { expect, test } from './test.ts';
import { sendAsColleague, fillApartmentForm, loseReply, press } from './work.ts';

test('adding an apartment stores it once after a lost reply', async ({ page }) => {
  await fillApartmentForm(page);
  await loseReply(page, '**/addAprtmnt');
  await press(page, 'Submit');
  await expect(page.getByText('Is this the one you sent?')).toBeVisible();
  await press(page, 'Yes');
  await expect(page.getByText('Apartment Added Successfully')).toBeVisible();

  await page.getByRole('button', { name: /^Neem House/ }).click();
  await press(page, 'Select Doors');
  await page.locator('app-select-doors ion-checkbox').nth(4).click();
  await loseReply(page, '**/mapDoorsToApartments');
  await press(page, 'Add to Apartment');
  await expect(page.getByText('Doors Mapped Successfully')).toBeVisible();
  await expect(page.locator('app-apartmentdtls app-door')).toHaveCount(1);
});

test('adding a door to an apartment asks the user when a colleague has moved the door elsewhere', async ({
  page,
}) => {
  await signIn(page, 'secretary');
  await page.goto('/apartments/list');
  await page.getByRole('button', { name: /^శ్రీ సాయి టవర్స్/ }).click();
  await press(page, 'Select Doors');
  await page.locator('app-select-doors ion-checkbox').nth(3).click();
  await sendAsColleague(page, '/zelt/mapDoorsToApartments', { aprtmnt_id: 1004, doors: [501013] });
  await press(page, 'Add to Apartment');
  await expect(page.getByText(/^Theirs: Door No. 5-23 in another apartment\s+Yours: /)).toBeVisible();
  await press(page, 'Keep theirs');
  await expect(page.locator('app-select-doors')).toHaveCount(0);
  await expect(page.getByText('No doors yet')).toBeVisible();

  await page.goto('/assessments/apartments/1001/assessments');
  await expect(page.getByRole('button', { name: 'Remove 108704104' })).toBeVisible();
  const assessments = [{ assessment_id: 1104 }];
  await sendAsColleague(page, 'assessments/apartments/link/assessments', { apartment_id: 1002, assessments });
  await press(page, 'Remove 108704104');
  await expect(page.getByText('It was already taken out of this building.')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Remove 108704104' })).toHaveCount(0);
  await page.goto('/assessments/apartments/1002/assessments');
  await expect(page.getByRole('button', { name: 'Remove 108704104' })).toBeVisible();
});
