import {
  findAccessibilityErrors,
  findBrokenWords,
  findControlsUnderNotch,
  enlargeTexts,
  collectErrors,
  findCutTexts,
  createIdleWaiter,
} from './screen-checks.ts';
import { signIn } from './session.ts';
import { loadScreens } from './screen.ts';
import { expect, test as base } from './test.ts';

/** These tests store nothing, so each worker runs them on one server and one page: a new page takes far longer. */
const test = base.extend<object, { address: string }>({
  address: [
    async ({ takeNextServer }, use) => {
      const { address, stop } = takeNextServer();
      await use(await address);
      await stop();
    },
    { scope: 'worker' },
  ],
  baseURL: ({ address }, use) => use(address),
});
test.use({ reuseContext: true });

/** Width, height and text size (%) of the viewports. */
const VIEWPORTS = [
  [320, 640, 130],
  [360, 740, 200],
  [740, 360, 100],
] as const;

/** Bad replies that each screen has to cope with, as `x-reply` headers. */
const TROUBLES = {
  refusals: '{ "status": 500, "message": "The server refused this." }',
  'a broken connection': 'lost',
  'empty data': '{ "status": 200, "data": [] }',
  'records without names': 'nameless',
};

for (const [address, account, expectedText, { taps = [], record } = {}] of await loadScreens()) {
  const name = `${[address, ...taps].join(' → ')} (${account === '-' ? 'logged out' : account})`;
  test(`${name} shows "${expectedText}" and handles bad replies`, async ({ page }) => {
    const errors = collectErrors(page);
    const settled = await createIdleWaiter(page);
    if (account !== '-') await signIn(page, account);
    const state = { record, login: 0 };
    if (record)
      await page.addInitScript((state) => {
        sessionStorage.setItem('login', '0');
        history.replaceState(state, '');
      }, state);

    /** Opens the screen. All requests get `trouble` as the reply; with `taps`, only those after the last tap. */
    async function open(trouble = '') {
      const setReply = (reply: string) => page.setExtraHTTPHeaders({ 'x-reply': reply });
      await setReply(taps.length ? '' : trouble);
      await page.goto(address);
      for (const [i, tap] of taps.entries()) {
        await settled();
        if (i === taps.length - 1) await setReply(trouble);
        const button = page.getByRole('button', { name: tap, exact: true });
        const target = button.or(page.getByText(tap, { exact: true })).first();
        await target.click();
      }
      await settled();

      expect(new URL(page.url()).pathname).toBe(address.split('?')[0]);
      const busy = page.locator('app-loading, ion-spinner, [aria-busy=true]').filter({ visible: true });
      await expect(busy).toHaveCount(0);
      expect(await findCutTexts(page)).toEqual([]);
      expect(await page.locator('body').ariaSnapshot()).not.toMatch(/\b(null|undefined|NaN)\b/);
      expect(errors).toEqual([]);
    }

    await test.step('the screen is readable and accessible when the server replies as expected', async () => {
      await open();
      await expect(page.getByText(expectedText).filter({ visible: true }).first()).toBeVisible();
      const found = await findAccessibilityErrors(page);
      for (const [width, height, letters] of VIEWPORTS) {
        await page.setViewportSize({ width, height });
        await enlargeTexts(page, letters);
        await settled();
        const faults = [...(await findCutTexts(page)), ...(await findBrokenWords(page))];
        found.push(...faults.map((it) => `${it} (${width} x ${height}, ${letters}%)`));
      }
      await enlargeTexts(page, 100);
      found.push(...(await findControlsUnderNotch(page)));
      expect(found, 'Faults').toEqual([]);
      await page.setViewportSize({ width: 360, height: 740 });
    });
    for (const [kind, trouble] of Object.entries(TROUBLES)) await test.step(kind, () => open(trouble));
  });
}
