/**
 * Taps twice on everything that can be tapped, and reports what the second tap does. Run it after `npm run build`, for
 * all screens or for some files of `e2e/screens/`:
 *
 * node tools/tap-twice.ts
 * node tools/tap-twice.ts potholes trees
 */
import { spawn } from 'node:child_process';
import type { ChildProcess } from 'node:child_process';
import { once } from 'node:events';
import { chromium } from '@playwright/test';
import type { Page } from '@playwright/test';
import { isChange } from '../e2e/changes.ts';
import { createIdleWaiter } from '../e2e/screen-checks.ts';
import { loadScreens } from '../e2e/screen.ts';
import type { Screen } from '../e2e/screen.ts';
import { signIn } from '../e2e/session.ts';
import { findChromium } from './chromium.mjs';

const GAPS_MS = [250, 600];
/** The app ignores a second tap within 800 ms. If the test taps more slowly, it tries again. */
const MAX_IGNORED_GAP_MS = 790;
const PHONE_COUNT = 3;
/** Buttons that nearly every screen has. */
const SKIPPED_BUTTONS = new Set(['Back', 'menu', 'Close', 'Search']);

const screens = await loadScreens(process.argv.slice(2));

/** Runs in the page: finds the controls, and records what the taps have done. */
function watchTaps() {
  const CONTROLS =
    'button, a[href], [role=button], [role=link], [role=tab], summary, .ion-activatable, ' +
    'ion-button, ion-segment-button, ion-select, ion-tab-button, ion-backdrop';
  const nameOf = (it: Element) =>
    (
      it.getAttribute('aria-label') ??
      it.shadowRoot?.querySelector('[aria-label]')?.getAttribute('aria-label') ??
      ((it as HTMLElement).innerText.trim() || it.querySelector('img')?.alt || it.localName)
    )
      .replace(/\s+/g, ' ')
      .slice(0, 60);
  const kindOf = (it: Element | null, depth = 4): string =>
    it && depth ? `${kindOf(it.parentElement, depth - 1)}>${it.localName}` : '';

  /** Returns an element's centre; undefined if something else covers it. */
  function centreOf(it: Element) {
    for (const block of ['nearest', 'center'] as const) {
      it.scrollIntoView({ block, behavior: 'instant' });
      const { x, y, width, height } = it.getBoundingClientRect();
      const point = [x + width / 2, y + height / 2] as const;
      const hit = document.elementFromPoint(...point);
      if (width && hit && (it.contains(hit) || (hit.contains(it) && hit.localName.startsWith('ion-item'))))
        return point;
    }
    return undefined;
  }

  const controls = () => [...document.querySelectorAll(CONTROLS)].filter((it) => it.checkVisibility());
  let times: number[] = [];
  let tapped: Element[] = [];
  let opened: EventTarget[] = [];
  let faults: string[] = [];
  document.addEventListener('DOMContentLoaded', () => {
    window.addEventListener('click', ({ timeStamp }) => times.push(timeStamp), { capture: true });
    // The app ignores some hurried taps. Those never get here.
    document.documentElement.addEventListener(
      'click',
      ({ target, isTrusted }) => {
        const control = (target as Element).closest(CONTROLS);
        // Ignores the UI kit's own clicks, and harmless taps in a list of options.
        if (!isTrusted || !control || control.closest('app-choices')) return;
        const name = nameOf(control);
        if (tapped.length && control !== tapped[0] && name !== nameOf(tapped[0]))
          faults.push(`taps "${name}"`);
        tapped.push(control);
      },
      { capture: true },
    );
  });
  for (const kind of ['Alert', 'ActionSheet', 'Modal', 'Popover']) {
    document.addEventListener(`ion${kind}WillPresent`, ({ target }) => {
      if (opened.push(target!) > 1) faults.push(`opens another ${kind}`);
    });
    document.addEventListener(`ion${kind}WillDismiss`, ({ target }) => {
      const isChoice = (target as Element).querySelector('app-choices');
      if (opened.includes(target!) && !isChoice) faults.push(`closes ${kind}`);
    });
  }

  Object.assign(window, {
    taps: {
      /** Lists the controls to tap: of many similar ones, such as rows, at most three. */
      list() {
        const kinds = Map.groupBy(controls().filter(centreOf), (it) => kindOf(it));
        const examples = [...kinds.values()].flatMap((all) => {
          if (all.length < 5) return all;
          all[0].scrollIntoView({ block: 'nearest', behavior: 'instant' });
          const lowest = all.findLast((it) => it.getBoundingClientRect().bottom < innerHeight - 60);
          return [...new Set([all[0], all[1], lowest ?? all[2]])];
        });
        return examples.map((it) => ({
          name: nameOf(it),
          sameNameIndex: controls()
            .filter((other) => nameOf(other) === nameOf(it))
            .indexOf(it),
        }));
      },
      prepareTap({ name, sameNameIndex }: { name: string; sameNameIndex: number }) {
        const it = controls().filter((other) => nameOf(other) === name)[sameNameIndex];
        [times, tapped, opened, faults] = [[], [], [], []];
        return it && centreOf(it);
      },
      result: () => ({ faults, gap: times.length > 1 ? times[1] - times[0] : 0 }),
    },
  });
}
interface Control {
  name: string;
  sameNameIndex: number;
}
interface TapRecorder {
  list(): Control[];
  prepareTap(control: Control): readonly [number, number] | undefined;
  result(): { faults: string[]; gap: number };
}
declare const taps: TapRecorder;

/** A phone with its own mock server, which restarts when taps have changed its data. */
class TestPhone {
  private server?: ChildProcess;
  private address = '';
  private waitUntilIdle?: () => Promise<void>;
  /** Routes of the changes that the server has accepted. */
  private savedRoutes: string[] = [];
  private readonly page: Page;

  constructor(page: Page) {
    this.page = page;
    page.on('response', async (response) => {
      if (!response.url().includes('/apiv1/') || !isChange(response.request())) return;
      const { status } = await response.json().catch(() => ({}));
      if (status === 200) this.savedRoutes.push(new URL(response.url()).pathname);
    });
  }

  async prepare([, account, , { record } = {}]: Screen) {
    this.waitUntilIdle = await createIdleWaiter(this.page, true);
    await this.page.addInitScript(() => {
      localStorage.clear();
      sessionStorage.clear();
      indexedDB.deleteDatabase('keyval-store');
    });
    if (account !== '-') await signIn(this.page, account);
    const state = { ...record, record, login: 0 };
    if (record) await this.page.addInitScript((it) => history.replaceState(it, ''), state);
    await this.page.addInitScript(watchTaps);
  }

  async open([address, , , { taps: buttonsToTap = [] } = {}]: Screen) {
    if (!this.server || this.savedRoutes.length) await this.restartServer();
    this.savedRoutes = [];
    await this.page.goto(this.address + address);
    await this.waitUntilIdle?.();
    for (const tap of buttonsToTap) {
      const button = this.page.getByRole('button', { name: tap, exact: true });
      await button
        .or(this.page.getByText(tap, { exact: true }))
        .first()
        .click();
      await this.page.waitForTimeout(1400);
      await this.waitUntilIdle?.();
    }
  }

  list = () => this.page.evaluate(() => taps.list());

  /** Taps a control twice, `gap` milliseconds apart, or only once if `gap` is 0. */
  async tap(control: Control, gap: number) {
    const point = await this.page.evaluate((it) => taps.prepareTap(it), control);
    if (!point) return undefined;
    const start = Date.now();
    await this.page.touchscreen.tap(...point);
    if (gap) {
      await this.page.waitForTimeout(Math.max(0, start + gap - Date.now()));
      await this.page.touchscreen.tap(...point);
    }
    await this.page.waitForTimeout(gap ? 900 : 1900);
    return { ...(await this.page.evaluate(() => taps.result())), sent: [...this.savedRoutes] };
  }

  private async restartServer() {
    this.end();
    this.server = spawn(process.execPath, [
      'mock-server/server.ts',
      '0',
      process.env['E2E_APP'] ?? 'dist/app/browser',
    ]);
    const [greeting] = (await once(this.server.stdout!, 'data')) as [Buffer];
    this.address = `http://localhost:${/\d+/.exec(String(greeting))![0]}`;
  }

  end() {
    this.server?.kill();
  }
}

const browser = await chromium.launch({ executablePath: findChromium() });
const testedControls = new Set<string>();
let tappedCount = 0;

async function tapAllControls(screen: Screen) {
  const [address, account, , { taps: buttonsToTap = [] } = {}] = screen;
  const context = await browser.newContext({
    viewport: { width: 360, height: 740 },
    hasTouch: true,
    isMobile: true,
    serviceWorkers: 'block',
    permissions: ['geolocation'],
    geolocation: { latitude: 16.506, longitude: 80.628 },
  });
  context.setDefaultTimeout(15_000);
  const phone = new TestPhone(await context.newPage());
  const name = [address, ...buttonsToTap].join(' → ');
  try {
    await phone.prepare(screen);
    await phone.open(screen);
    for (const control of await phone.list()) {
      const key = [address.split('?')[0], account, control.name, control.sameNameIndex].join();
      if (testedControls.has(key) || SKIPPED_BUTTONS.has(control.name)) continue;
      testedControls.add(key);
      const gap = GAPS_MS[tappedCount++ % GAPS_MS.length];
      let outcome: Awaited<ReturnType<TestPhone['tap']>>;
      let tries = 0;
      do {
        await phone.open(screen);
        outcome = await phone.tap(control, gap);
      } while (outcome && outcome.gap > MAX_IGNORED_GAP_MS && ++tries < 3);
      if (!outcome || tries === 3) {
        console.log(
          `? ${name}: "${control.name}" ${outcome ? 'was tapped too slowly' : "isn't found again"}`,
        );
        continue;
      }
      const { faults, sent } = outcome;
      if (sent.length) {
        await phone.open(screen);
        const sentByOneTap = (await phone.tap(control, 0))?.sent ?? [];
        if (sent.length > sentByOneTap.length)
          faults.push(`sends ${sent.join(', ')}, a single tap ${sentByOneTap.length} of it`);
      }
      if (faults.length)
        console.log(`${name} (${account}): "${control.name}" after ${gap} ms ${faults.join(', ')}`);
    }
  } catch (error) {
    console.log(`? ${name}: ${String(error).split('\n')[0]}`);
  } finally {
    phone.end();
    await context.close();
  }
}

const remainingScreens = [...screens];
await Promise.all(
  Array.from({ length: PHONE_COUNT }, async () => {
    for (let next = remainingScreens.shift(); next; next = remainingScreens.shift())
      await tapAllControls(next);
  }),
);
console.log(`${tappedCount} tapped twice on ${screens.length} screens.`);
await browser.close();
