import { expect as soon } from '@playwright/test';
import type { Browser, BrowserContext, Page, Request, Route } from '@playwright/test';
import { changes } from '../e2e/changes.ts';
import { settling } from '../e2e/screen-checks.ts';
import { logIn, signIn } from '../e2e/session.ts';
import type { AccountName } from '../e2e/session.ts';

/** Waits up to 20 s, because the app is slow on a busy machine. */
export const expect = soon.configure({ timeout: 20_000 });

/** What can go wrong with a request. The objects are headers for the mock server. */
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

/** A tap on a form's button, and what goes wrong after that. */
export interface Tap {
  /** which request goes wrong: the one that saves, or a number, such as 2 for the second after the tap */
  at?: 'save' | number;
  how?: (typeof HOW)[number];
  /** whether all later requests fail, too, until the next tap */
  alone?: boolean;
  twice?: boolean;
}

/** A request that goes wrong as a form opens. `list`: a part of its route. */
export interface Missing {
  list: string;
  how: 'is late' | 'is refused' | 'is lost';
}

/** An alert or toast. A toast's colour tells success from failure. */
interface Message {
  text: string;
  colour?: string;
}

const NETWORK = /^Internet connection is back|^No Internet Connection/;

export interface Question {
  text: string;
  buttons: string[];
}

const questionIn = (it: Element): Question => {
  const { header, message } = it as HTMLIonAlertElement;
  const buttons = [...it.querySelectorAll('button')].map((button) => button.innerText.trim());
  return { text: [header, message].filter(Boolean).join(': '), buttons };
};

/** Simulates a user with a phone, who sends forms while requests go wrong, and answers the app's questions. */
export class Phone {
  page!: Page;
  /** the app's messages since the last tap */
  heard: Message[] = [];
  /** what has happened so far, in words, for the report */
  steps: string[] = [];
  /** how often the server has stored the current form */
  taken = 0;
  refuses?: 500 | 403;
  missing?: Missing;
  /** whether the server refuses reads, so that the app can't see colleagues' changes */
  isBlind = false;
  /** whether the next `visit()` keeps a screen that is already open */
  stays = false;
  hasCrashed = false;
  private settle!: () => Promise<void>;
  private fault?: Tap;
  private requests = 0;
  private isCutOff = false;
  /** resolves once the app has reacted to the tap */
  private seen = Promise.withResolvers<void>();
  private counted?: Promise<unknown>;
  private readonly context: BrowserContext;
  private readonly account: AccountName;
  /** returns the button to tap in an alert; undefined: the last one */
  private readonly answer: (question: Question) => Promise<string | undefined>;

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
    await context.exposeFunction('hear', (message: Message) => {
      if (!NETWORK.test(message.text)) phone.heard.push(message);
      phone.steps.push(`reads "${message.text}"`);
    });
    await context.addInitScript(() => {
      for (const kind of ['Toast', 'Alert'])
        document.addEventListener(`ion${kind}WillPresent`, ({ target }) => {
          const { header, message, color } = target as HTMLIonToastElement;
          const { hear } = window as unknown as { hear(message: object): void };
          hear({ text: [header, message].filter(Boolean).join(': '), colour: color });
        });
    });
    await phone.start((page) => signIn(page, account));
    return phone;
  }

  /** Closes the app and starts it again. */
  async start(before?: (page: Page) => Promise<unknown>) {
    await this.page?.close();
    this.forgetFault();
    this.hasCrashed = false;
    this.page = await this.context.newPage();
    this.page.on('crash', () => (this.hasCrashed = true));
    this.settle = await settling(this.page, false, (request) => this.isMissing(request));
    this.page.on('pageerror', ({ message }) => this.steps.push(`THROWS ${message}`));
    this.page.on('requestfailed', (request) => {
      const { pathname } = new URL(request.url());
      if (pathname.endsWith('.js'))
        this.steps.push(`${pathname} doesn't come: ${request.failure()?.errorText}`);
    });
    await this.page.route('**/apiv1/**', (route) => this.handle(route).catch(() => undefined));
    await before?.(this.page);
    // The dashboard chooses the user's secretariat.
    await this.visit('/app/tabs/tickets');
  }

  /** Opens a screen. `record` is what the previous screen would pass on. */
  async visit(address: string, record?: object) {
    const isOpen = this.stays && new URL(this.page.url()).pathname === address;
    this.stays = false;
    if (isOpen) return this.page;
    const passed = { record, id: crypto.randomUUID() };
    if (record)
      await this.page.addInitScript(({ record, id }) => {
        if (sessionStorage.getItem(id)) return;
        sessionStorage.setItem(id, 'handed over');
        history.replaceState({ record, login: Number(sessionStorage.getItem('login')) }, '');
      }, passed);
    do {
      await this.logInAgain();
      await this.page.goto(address);
      await this.settle();
      await this.reload();
    } while (this.isOut());
    return this.page;
  }

  /** Taps a form's button, and waits for the app's message. Resolves to false if the app was closed. */
  async send(name: string, tap: Tap) {
    [this.heard, this.requests, this.fault] = [[], 0, tap];
    const { page } = this;
    const path = page.url();
    this.steps.push(`taps "${name}"${tap.twice ? ' twice' : ''}`);
    const hasReacted = async () => {
      if (page.isClosed()) return true;
      await this.stopWaiting();
      const hasReacted = this.heard.length > 0 || page.url() !== path || !(await this.offers(name));
      if (hasReacted || (await page.locator('app-loading').count())) this.seen.resolve();
      return hasReacted;
    };
    try {
      await this.button(name).click({ clickCount: tap.twice ? 2 : 1 });
      await expect.poll(hasReacted, 'the app says something').toBe(true);
      await this.talk();
      await Promise.race([this.counted, page.waitForTimeout(3000)]);
    } catch (error) {
      if (!page.isClosed()) throw error;
    } finally {
      this.forgetFault();
      this.missing = undefined;
      this.seen = Promise.withResolvers();
      await this.context.setOffline(false);
    }
    return !page.isClosed();
  }

  readonly said = (wanted: string) => this.heard.some(({ colour }) => colour === wanted);

  readonly reads = (pattern: RegExp) => this.heard.some(({ text }) => pattern.test(text));

  /** Whether the form with this button is open. */
  readonly offers = async (name: string) =>
    !this.page.isClosed() && !this.isOut() && (await this.button(name).count()) > 0;

  async leave() {
    const buttons = this.page.getByRole('button', { name: /^(Back|Close)$/ }).filter({ visible: true });
    if (!(await buttons.count())) return;
    this.steps.push('leaves the form');
    await buttons.last().click();
    await this.talk();
  }

  private button(name: string) {
    return this.page.getByRole('button', { name, exact: true }).filter({ visible: true }).last();
  }

  private forgetFault() {
    this.fault = undefined;
    this.isCutOff = false;
  }

  /** Answers the app's alerts until no more appear. */
  async talk() {
    for (;;) {
      const alert = this.page.locator('ion-alert').first();
      const isLoading = async () => {
        await this.stopWaiting();
        return !(await alert.count()) && (await this.page.locator('app-loading').count());
      };
      // An alert may appear a little after the reply that causes it, so wait twice.
      for (let times = 0; times < 2; times++) {
        await this.settle();
        await expect.poll(isLoading, 'the loading overlay is open').toBeFalsy();
        await this.page.waitForTimeout(200);
      }
      if (!(await alert.count())) return;
      const id = await alert.getAttribute('id');
      const question = await alert.evaluate(questionIn);
      const answer = await this.answer(question);
      if (question.buttons.length > 1) this.heard = this.heard.filter(({ text }) => text !== question.text);
      // The app ignores taps on an alert that has only just appeared.
      await this.page.waitForTimeout(400);
      const button = answer
        ? alert.getByRole('button', { name: answer, exact: true })
        : alert.locator('button');
      this.steps.push(`answers "${answer ?? 'OK'}"`);
      await button
        .last()
        .click()
        .catch(async (error) => {
          // The alert may have closed, for example because the session has ended.
          if (await alert.count()) throw error;
        });
      await expect(this.page.locator(`ion-alert[id="${id}"]`)).toHaveCount(0);
    }
  }

  /** Whether the session has ended. */
  readonly isOut = () => this.page.url().endsWith('/userlogin');

  private async stopWaiting() {
    const button = this.page.getByRole('button', { name: 'Stop waiting' });
    if (!(await button.count())) return;
    this.steps.push('taps "Stop waiting"');
    await button.click({ timeout: 2000 }).catch(() => undefined);
  }

  /** Taps "Reload", which the app offers if a file can't be loaded. */
  private async reload() {
    await this.page
      .locator('ion-content, ion-toast, .app-instead')
      .filter({ visible: true })
      .first()
      .waitFor();
    const button = this.page.getByRole('button', { name: 'Reload' });
    if (!(await button.count())) return;
    this.steps.push('taps "Reload"');
    await Promise.all([this.page.waitForEvent('load'), button.click()]);
    await this.settle();
  }

  private async logInAgain() {
    if (!this.isOut()) return;
    this.steps.push('logs in again');
    const renewCaptcha = () => this.page.getByRole('button', { name: 'New captcha' }).click();
    await this.page.getByAltText('Captcha').waitFor({ timeout: 2000 }).catch(renewCaptcha);
    await logIn(this.page, this.account);
    await this.page.waitForURL((url) => !url.pathname.endsWith('/userlogin'));
    await this.settle();
  }

  private isMissing(request: Request) {
    const { list, how } = this.missing ?? {};
    if (!list || !request.url().includes(list) || changes(request)) return false;
    return !this.fault || how === 'is refused';
  }

  private async delayOrRefuse(route: Route) {
    const { how } = this.missing!;
    if (how === 'is refused') return route.fulfill({ status: 500, json: {} });
    if (how === 'is lost') return route.abort();
    await this.seen.promise;
    return route.continue();
  }

  private async noteIfStored(request: Request) {
    const reply = await request.response();
    if ((await reply?.headerValue('x-status')) === '200') this.taken++;
  }

  private async handle(route: Route) {
    const { at, how, alone } = this.fault ?? {};
    const request = route.request();
    if (this.isMissing(request)) return this.delayOrRefuse(route);
    const isSave = !!this.fault && changes(request) && !request.url().endsWith('/upload/image');
    this.requests++;
    if (this.isCutOff) return route.abort();
    // Send no 403 after a save: the app reloads its list then, and would rightly end the session.
    const isRefused = this.fault && !changes(request) && (this.refuses === 500 || !this.taken);
    if (this.refuses && isRefused && !/\/auth2\//.test(request.url()))
      return route.fulfill({ status: this.refuses, json: {} });
    if (!how || (at === 'save' ? !isSave : at !== this.requests)) {
      if (isSave && this.refuses === 403) this.refuses = undefined;
      if (isSave) this.counted = this.noteIfStored(request).catch(() => undefined);
      await route.continue();
      return undefined;
    }
    const fault = FAULTS[how];
    if (/refused|session/.test(how) && !isSave) this.isBlind = true;
    this.fault = {};
    // If the session has ended, later requests must succeed, so that the user can log in again.
    this.isCutOff = !!alone && how !== 'finds the session ended';
    const rest = this.isCutOff ? ', and nothing gets through after it' : '';
    this.steps.push(`${new URL(request.url()).pathname.slice(7)} ${how}${rest}`);
    if (fault === 'offline') {
      await this.context.setOffline(true);
      return route.abort('internetdisconnected');
    }
    const isClosed = how.endsWith('closed');
    const isStored = fault !== 'closed' && (!isClosed || changes(request));
    if (isSave && how.startsWith('is stored')) this.taken++;
    if (isStored) await route.continue({ headers: { ...request.headers(), ...fault } });
    if (isClosed && isStored) await request.response();
    if (isClosed) await this.page.close();
    return undefined;
  }
}
