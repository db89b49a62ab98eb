import { expect as soon } from '@playwright/test';
import type { Browser, BrowserContext, Page, Route } from '@playwright/test';
import { changes } from '../e2e/changes.ts';
import { settling } from '../e2e/screen-checks.ts';
import { logIn, signIn } from '../e2e/session.ts';
import type { AccountName } from '../e2e/session.ts';

/** A busy machine is slow, not wrong. */
export const expect = soon.configure({ timeout: 20_000 });

/** What happens to a request: headers that the stand-in follows, or what the phone does. */
const FAULTS = {
  'is lost': { 'x-reply': 'lost' },
  'is stored, its reply is lost': { 'x-reply': 'stored-then-lost' },
  'is stored, the connection breaks': { 'x-reply': 'stored-then-cut' },
  'is refused': { 'x-reply': '{"status":500,"message":"The office is closed"}' },
  'finds the session ended': { 'x-access-token': '' },
  'finds no connection': 'offline',
  'has begun as the app is closed': 'closed',
  'is stored as the app is closed': { 'x-reply': 'stored-then-silent' },
} as const;
export const HOW = Object.keys(FAULTS) as (keyof typeof FAULTS)[];

/** Which request after a tap goes wrong, and how. */
export interface Fault {
  at: number;
  how?: (typeof HOW)[number];
}

const textOf = (it: Element) => {
  const { header, message } = it as HTMLIonAlertElement;
  return [header, message].filter(Boolean).join(': ');
};

/** A user's phone, with the app as towns serve it. */
export class Phone {
  page!: Page;
  /** what the app has said since the last tap */
  heard: string[] = [];
  /** all that has happened */
  steps: string[] = [];
  private settle!: () => Promise<void>;
  private fault?: Fault;
  private requests = 0;
  private readonly context: BrowserContext;
  private readonly account: AccountName;
  /** answers a question with the name of a button */
  private readonly answer: (question: string) => Promise<string | undefined>;

  private constructor(context: BrowserContext, account: AccountName, answer: Phone['answer']) {
    this.context = context;
    this.account = account;
    this.answer = answer;
  }

  static async of(browser: Browser, baseURL: string, account: AccountName, answer: Phone['answer']) {
    const context = await browser.newContext({
      baseURL,
      viewport: { width: 360, height: 740 },
      hasTouch: true,
      isMobile: true,
      permissions: ['geolocation'],
      geolocation: { latitude: 16.506, longitude: 80.628 },
    });
    context.setDefaultTimeout(20_000);
    const phone = new Phone(context, account, answer);
    await context.exposeFunction('hear', (text: string) => {
      phone.heard.push(text);
      phone.steps.push(`reads "${text}"`);
    });
    await context.addInitScript(() => {
      for (const kind of ['Toast', 'Alert'])
        document.addEventListener(`ion${kind}WillPresent`, ({ target }) => {
          const { header, message } = target as HTMLIonAlertElement;
          const { hear } = window as unknown as { hear(text: string): void };
          hear([header, message].filter(Boolean).join(': '));
        });
    });
    await phone.start((page) => signIn(page, account));
    return phone;
  }

  /** Closes the app, and opens it anew. */
  async start(before?: (page: Page) => Promise<unknown>) {
    await this.page?.close();
    this.fault = undefined;
    this.page = await this.context.newPage();
    this.settle = await settling(this.page);
    this.page.on('pageerror', ({ message }) => this.steps.push(`THROWS ${message}`));
    this.page.on('requestfailed', (asked) => {
      const { pathname } = new URL(asked.url());
      if (pathname.endsWith('.js'))
        this.steps.push(`${pathname} doesn't come: ${asked.failure()?.errorText}`);
    });
    await this.page.route('**/apiv1/**', (route) => this.pass(route).catch(() => undefined));
    await before?.(this.page);
    // The app begins there, with the user's secretariat.
    await this.visit('/app/tabs/tickets');
  }

  /** Opens a screen as another one would, with a record. */
  async visit(address: string, record?: object) {
    const handed = { record, id: crypto.randomUUID() };
    if (record)
      await this.page.addInitScript(({ record, id }) => {
        if (sessionStorage.getItem(id)) return;
        sessionStorage.setItem(id, 'handed over');
        history.replaceState({ record, login: Number(sessionStorage.getItem('login')) }, '');
      }, handed);
    do {
      await this.logInAgain();
      await this.page.goto(address);
      await this.settle();
      await this.reload();
    } while (this.isOut());
    return this.page;
  }

  /** Presses the last button of a form, while a request goes wrong, and waits until the app has said how it ended. */
  async send(name: string, fault: Fault) {
    [this.heard, this.requests, this.fault] = [[], 0, fault];
    const { page } = this;
    const path = page.url();
    this.steps.push(`taps "${name}"`);
    const isTold = async () => {
      if (page.isClosed()) return true;
      await this.stopWaiting();
      return this.heard.length > 0 || page.url() !== path;
    };
    try {
      await page.getByRole('button', { name, exact: true }).filter({ visible: true }).last().click();
      await expect.poll(isTold, 'the app says something').toBe(true);
      await this.talk();
    } catch (error) {
      if (!page.isClosed()) throw error;
    }
    this.fault = undefined;
    await this.context.setOffline(false);
    return !page.isClosed();
  }

  /** Answers what the app asks, until it asks no more. */
  async talk() {
    for (;;) {
      const alert = this.page.locator('ion-alert').first();
      const isCovered = async () => {
        await this.stopWaiting();
        return !(await alert.count()) && (await this.page.locator('app-loading').count());
      };
      // A question comes a little after the reply that it is about.
      for (let times = 0; times < 2; times++) {
        await this.settle();
        await expect.poll(isCovered, 'the app is covered').toBeFalsy();
        await this.page.waitForTimeout(200);
      }
      if (!(await alert.count())) return;
      const id = await alert.getAttribute('id');
      const answer = await this.answer(await alert.evaluate(textOf));
      // What opens takes no tap at once.
      await this.page.waitForTimeout(400);
      const button = answer
        ? alert.getByRole('button', { name: answer, exact: true })
        : alert.locator('button');
      this.steps.push(`answers "${answer ?? 'OK'}"`);
      await button.last().click();
      await expect(this.page.locator(`ion-alert[id="${id}"]`)).toHaveCount(0);
    }
  }

  /** Whether the session has ended. */
  readonly isOut = () => this.page.url().endsWith('/userlogin');

  /** A reply can stay away for long; the app offers a way out then. */
  private async stopWaiting() {
    const button = this.page.getByRole('button', { name: 'Stop waiting' });
    if (!(await button.count())) return;
    this.steps.push('taps "Stop waiting"');
    // It may go by itself just now.
    await button.click({ timeout: 2000 }).catch(() => undefined);
  }

  /** A file of the app can fail to come; the app says so then. */
  private async reload() {
    const button = this.page.getByRole('button', { name: 'Reload' });
    if (!(await button.count())) return;
    this.steps.push('taps "Reload"');
    await Promise.all([this.page.waitForEvent('load'), button.click()]);
    await this.settle();
  }

  private async logInAgain() {
    if (!this.isOut()) return;
    this.steps.push('logs in again');
    await logIn(this.page, this.account);
    await this.page.waitForURL((url) => !url.pathname.endsWith('/userlogin'));
    await this.settle();
  }

  private async pass(route: Route) {
    const { at, how } = this.fault ?? {};
    if (++this.requests !== at || !how) return route.continue();
    const asked = route.request();
    const fault = FAULTS[how];
    this.steps.push(`request ${at}, ${new URL(asked.url()).pathname.slice(7)}, ${how}`);
    if (fault === 'offline') {
      await this.context.setOffline(true);
      return route.abort('internetdisconnected');
    }
    const isClosed = how.endsWith('closed');
    const isStored = fault !== 'closed' && (!isClosed || changes(asked));
    if (isStored) await route.continue({ headers: { ...asked.headers(), ...fault } });
    if (isClosed && isStored) await asked.response();
    if (isClosed) await this.page.close();
  }
}
