import { expect, test } from '@playwright/test';
import { signIn } from './session.ts';

test('opens', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/blank');
  await expect(page.getByText('Yo')).toBeVisible();
});
