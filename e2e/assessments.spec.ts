import { expect, test } from '@playwright/test';
import { signIn } from './session.ts';
import { press } from './work.ts';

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
  const kept = await page.evaluate(() => JSON.stringify({ ...localStorage, ...sessionStorage }));
  expect(kept).not.toContain('999900001111');
});
