import type { Page } from '@playwright/test';
import { signIn } from './session.ts';
import type { AccountName } from './session.ts';
import { expect, test } from './test.ts';

/** Returns an array that collects what the content security policy blocks. */
async function violationsOf(page: Page) {
  const violations: string[] = [];
  await page.exposeFunction('report', (violation: string) => violations.push(violation));
  await page.addInitScript(() =>
    document.addEventListener('securitypolicyviolation', ({ effectiveDirective, blockedURI }) =>
      (window as unknown as { report(it: string): void }).report(`${effectiveDirective} ${blockedURI}`),
    ),
  );
  return violations;
}

const SCREENS: [address: string, account: AccountName | '-', drawn: string][] = [
  ['/userlogin', '-', 'img[alt=Captcha]'],
  ['/app/tabs/tickets', 'secretary', 'canvas'],
  ['/grievance/map', 'secretary', '.leaflet-tile-loaded'],
];

for (const [address, account, drawn] of SCREENS) {
  test(`${address} does not violate the content security policy`, async ({ page }) => {
    const violations = await violationsOf(page);
    if (account !== '-') await signIn(page, account);
    await page.goto(address);
    await expect(page.locator(drawn).first()).toBeVisible();
    await page.waitForLoadState('networkidle');
    expect(violations).toEqual([]);
  });
}

test('the content security policy blocks injected scripts', async ({ page }) => {
  const violations = await violationsOf(page);
  await page.goto('/userlogin');
  await page.evaluate(() => {
    // Photos may be on any server.
    new Image().src = 'https://photos.example/1.jpg';
    const script = document.createElement('script');
    script.textContent = 'document.title = "smuggled"';
    document.body.append(script);
    fetch('https://elsewhere.example/').catch(() => undefined);
  });
  await expect
    .poll(() => violations)
    .toEqual(['script-src-elem inline', 'connect-src https://elsewhere.example/']);
  await expect(page).not.toHaveTitle('smuggled');
});
