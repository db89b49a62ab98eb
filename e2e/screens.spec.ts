import { AxeBuilder } from '@axe-core/playwright';
import { expect, test } from '@playwright/test';
import type { Page } from '@playwright/test';
import { signIn } from './session.ts';
import type { AccountName } from './session.ts';

/** Every screen that has an address, and who opens it; '-' is nobody. */
const SCREENS: [address: string, account: AccountName | '-'][] = [
  ['/userlogin', '-'],
  ['/login', '-'],
  ['/otp?user=1&phonenumber=9000000011', '-'],
  ['/forgetpasswrd', '-'],
  ['/login/updatepassword', 'newcomer'],
  ['/pstn', 'officer'],
  ['/wastemanagment/selectplant', 'plant'],
  ['/wastemanagment/state-home', 'state'],
  ['/map?details={"lat":16.506,"lng":80.628}', 'secretary'],
  ['/map/current-location-fetching', 'secretary'],
  ['/grievance/map', 'secretary'],
  ['/app/tabs/tickets', 'secretary'],
  ['/app/tabs/tickets', 'commissioner'],
  ['/grievance/images', 'secretary'],
  ['/app/tabs/home', 'commissioner'],
  ['/app/tabs/notifications', 'secretary'],
  ['/app/tabs/profile', 'secretary'],
  ['/app/tabs/alerts', 'secretary'],
  ['/app/tabs/alerts/session/1', 'secretary'],
  ['/app/tabs/about', 'secretary'],
  ['/account', '-'],
  ['/signup', '-'],
  ['/support', '-'],
  ['/tutorial', '-'],
  ['/app/tabs/grievances', 'secretary'],
  ['/app/tabs/grievances', 'commissioner'],
  ['/app/tabs/grievances/Escalated', 'commissioner'],
  ['/app/tabs/tickets/Escalated', 'secretary'],
  ['/app/tabs/grievances/Ulbsvms/List', 'commissioner'],
  ['/app/tabs/grievances/Ulbsvms/List', 'state'],
  ['/app/tabs/vehicles', 'secretary'],
  ['/app/tabs/vehicles/vehicleDetails', 'commissioner'],
  ['/app/tabs/grievances/search', 'secretary'],
  ['/grievance/details?tckt_id=240026', 'commissioner'],
  ['/grievance/details', 'secretary'],
  ['/app/tabs/tavrol', 'secretary'],
  ['/app/tabs/tavrol/details', 'secretary'],
  ['/grievance/Category', 'secretary'],
  ['/app/tabs/tickets/Location-Monitoring/Construction', 'secretary'],
];

const reply = (page: Page, body: object) =>
  page.route('**/apiv1/**', (route) => route.fulfill({ json: body }));

/** What the server may do to a screen. */
const REPLIES: Record<string, (page: Page) => unknown> = {
  'good replies': () => undefined,
  refusals: (page) => reply(page, { status: 500, message: 'The server refused this.' }),
  'a broken connection': (page) => page.route('**/apiv1/**', (route) => route.abort()),
  'empty data': (page) => reply(page, { status: 200, data: [] }),
};

for (const [address, account] of SCREENS) {
  for (const [name, prepare] of Object.entries(REPLIES)) {
    test(`${address} (${account}) stands ${name}`, async ({ page }) => {
      const thrown: string[] = [];
      page.on('pageerror', (error) => thrown.push(error.message));
      page.on('console', (message) => {
        if (message.type() === 'error' && !message.text().startsWith('Failed to load'))
          thrown.push(message.text());
      });
      if (account !== '-') await signIn(page, account);
      await prepare(page);
      await page.goto(address);
      await page.waitForLoadState('networkidle');

      await expect(page.locator('app-loading')).toHaveCount(0);
      expect(new URL(page.url()).pathname).toBe(address.split('?')[0]);
      expect(thrown).toEqual([]);
      expect(await widest(page)).toBeLessThanOrEqual(360);
      const { violations } = await new AxeBuilder({ page }).analyze();
      const serious = violations.filter(({ impact }) => impact === 'serious' || impact === 'critical');
      expect(serious.map(({ id, nodes }) => `${id}: ${nodes[0].html}`)).toEqual([]);
    });
  }
}

type Content = HTMLElement & { getScrollElement(): Promise<HTMLElement> };

/** How far the shown screen reaches to the right, past the parts that may be swiped sideways. */
function widest(page: Page): Promise<number> {
  return page.evaluate(async () => {
    const contents = [...document.querySelectorAll<Content>('ion-content')].filter((it) => it.offsetParent);
    const scrolled = await Promise.all(contents.map((it) => it.getScrollElement()));
    return Math.max(document.documentElement.scrollWidth, ...scrolled.map((it) => it.scrollWidth));
  });
}
