import { simulatePhone, simulateKeyboard } from './phone.ts';
import { signIn } from './session.ts';
import type { AccountName } from './session.ts';
import { expect, test } from './test.ts';

interface Kind {
  /** where the field is, such as "a form" (for the test's name) */
  in: string;
  /** the user's account, or '-' without a login; default: `secretary` */
  as?: AccountName | '-';
  at: string;
  taps?: string[];
  field: string;
  /** the button to tap after typing */
  save: string;
  /** text that must appear after the tap */
  then: string;
}

const KINDS: Kind[] = [
  {
    in: 'the login',
    as: '-',
    at: '/userlogin',
    field: 'Password',
    save: 'Employee login',
    then: 'Please enter valid captcha.',
  },
  { in: 'a form', at: '/dustbin/add', field: 'Location of bin', save: 'ADD BIN', then: 'Please' },
  {
    in: 'the comment bar of a ticket',
    at: '/grievance/details?tckt_id=240072',
    field: 'Comment',
    save: 'Send',
    then: 'Comment saved successfully.',
  },
  {
    in: 'the comment bar of a road work',
    at: '/footpath',
    taps: ['Works', 'Repair, Temple Street', 'Timeline'],
    field: 'Comment',
    save: 'Send',
    then: 'Behind the well',
  },
  {
    in: 'a footer',
    at: '/app/tabs/alerts/session/1',
    field: 'Message',
    save: 'Send',
    then: 'Not available yet',
  },
  {
    in: 'a bottom sheet',
    at: '/grievance/details?tckt_id=240003',
    as: 'commissioner',
    taps: ['Reopen'],
    field: 'Your Comment',
    save: 'Submit',
    then: 'Comment saved successfully.',
  },
  {
    in: 'a dialog',
    at: '/public-wells',
    taps: ['Add'],
    field: 'Remarks (Optional)',
    save: 'Save Public Well',
    then: 'Enter location name',
  },
  {
    in: 'the search bar',
    at: '/dustbin',
    taps: ['Search'],
    field: 'Search',
    save: 'End search',
    then: 'Bus Stand gate',
  },
];

for (const { in: place, as = 'secretary', at, taps = [], field: name, save, then } of KINDS)
  test(`the phone's keyboard does not cover a field in ${place}`, async ({ page }) => {
    await simulatePhone(page);
    await simulateKeyboard(page);
    if (as !== '-') await signIn(page, as);
    await page.goto(at);
    for (const tap of taps)
      await page
        .getByText(tap, { exact: true })
        .or(page.getByRole('button', { name: tap, exact: true }))
        .first()
        .click();
    const field = page.getByLabel(name, { exact: true });
    await field.tap();
    await expect.poll(() => page.viewportSize()!.height).toBe(440);
    await page.keyboard.type('Behind the well', { delay: 30 });
    await expect(field).toHaveValue('Behind the well');
    await expect(field).toBeFocused();
    await expect(field).toBeInViewport({ ratio: 1 });
    await page.getByRole('button', { name: save, exact: true }).tap();
    await expect(page.getByText(then).first()).toBeVisible();
  });

test('a bottom sheet keeps its text when the phone is rotated', async ({ page }) => {
  await signIn(page, 'commissioner');
  await page.goto('/grievance/details?tckt_id=240009');
  await page.getByRole('button', { name: 'Reopen' }).click();
  const field = page.getByLabel('Your Comment');
  await field.click();
  await page.keyboard.type('Behind the well', { delay: 50 });
  await page.setViewportSize({ width: 740, height: 360 });
  await page.keyboard.type(', two bags', { delay: 50 });
  await expect(field).toHaveValue('Behind the well, two bags');
  await expect(field).toBeFocused();
});

test('the comment field stays visible above the keyboard when the phone is rotated', async ({ page }) => {
  await signIn(page, 'secretary');
  await page.goto('/grievance/details?tckt_id=240072');
  const field = page.getByLabel('Comment', { exact: true });
  await field.fill('Behind the well');
  await page.setViewportSize({ width: 740, height: 144 });
  await expect(field).toBeInViewport({ ratio: 1 });
  await expect(field).toBeFocused();
});
