import { expect as soon } from '@playwright/test';
import type { Browser, BrowserContext, Page, Request, Route } from '@playwright/test';
import { isChange } from '../e2e/changes.ts';
import { createIdleWaiter } from '../e2e/screen-checks.ts';
import { logIn, signIn } from '../e2e/session.ts';
import type { AccountName } from '../e2e/session.ts';
import { readPhoneStorage } from '../e2e/work.ts';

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
export const FAULT_NAMES = Object.keys(FAULTS) as (keyof typeof FAULTS)[];

/** A tap on a form's button, and what goes wrong after that. */
export interface Tap {
  /** which request goes wrong: the one that saves, or a number, such as 2 for the second after the tap */
  failingRequest?: 'save' | number;
  fault?: (typeof FAULT_NAMES)[number];
  /** whether all later requests fail, too, until the next tap */
  failsUntilNextTap?: boolean;
  isDoubleTap?: boolean;
}

/** A request that goes wrong as a form opens. `route`: a part of the request's route. */
export interface FailingListRequest {
  route: string;
  fault: 'is late' | 'is refused' | 'is lost';
}

/** An alert or toast. A toast's colour tells success from failure. */
interface Message {
  text: string;
  colour?: string;
}

const NETWORK_MESSAGES = /^Internet connection is back|^No Internet Connection/;

export interface Question {
  text: string;
  buttons: string[];
}

const readQuestion = (it: Element): Question => {
  const { header, message } = it as HTMLIonAlertElement;
  const buttons = [...it.querySelectorAll('button')].map((button) => button.innerText.trim());
  return { text: [header, message].filter(Boolean).join(': '), buttons };
};

/** Simulates a user with a phone, who sends forms while requests go wrong, and answers the app's questions. */
export class Phone {
  page!: Page;
  /** the app's messages since the last tap */
  messages: Message[] = [];
  /** what has happened so far, in words, for the report */
  steps: string[] = [];
  /** how often the server has stored the current form */
  savedCount = 0;
  refusedReadStatus?: 500 | 403;
  failingListRequest?: FailingListRequest;
  /** whether the server refuses reads, so that the app can't see colleagues' changes */
  hadRefusedReads = false;
  /** whether the next `visit()` keeps a screen that is already open */
  keepsOpenScreen = false;
  hasCrashed = false;
  private waitUntilIdle!: () => Promise<void>;
  private currentTap?: Tap;
  private requestCount = 0;
  private isConnectionCut = false;
  /** resolves once the app has reacted to the tap */
  private reaction = Promise.withResolvers<void>();
  private savedCountUpdate?: Promise<unknown>;
  private readonly context: BrowserContext;
  private readonly account: AccountName;
  /** returns the button to tap in an alert; undefined: the last one */
  private readonly answerQuestion: (question: Question) => Promise<string | undefined>;

  private constructor(
    context: BrowserContext,
    account: AccountName,
    answerQuestion: Phone['answerQuestion'],
  ) {
    this.context = context;
    this.account = account;
    this.answerQuestion = answerQuestion;
  }

  static async create(
    browser: Browser,
    baseURL: string,
    account: AccountName,
    answerQuestion: Phone['answerQuestion'],
  ) {
    const context = await browser.newContext({
      baseURL,
      viewport: { width: 360, height: 740 },
      hasTouch: true,
      isMobile: true,
      permissions: ['geolocation'],
      geolocation: { latitude: 16.506, longitude: 80.628 },
    });
    context.setDefaultTimeout(20_000);
    const phone = new Phone(context, account, answerQuestion);
    await context.exposeFunction('reportMessage', (message: Message) => {
      if (!NETWORK_MESSAGES.test(message.text)) phone.messages.push(message);
      phone.steps.push(`reads "${message.text}"`);
    });
    await context.addInitScript(() => {
      for (const kind of ['Toast', 'Alert'])
        document.addEventListener(`ion${kind}WillPresent`, ({ target }) => {
          const { header, message, color } = target as HTMLIonToastElement;
          const { reportMessage } = window as unknown as { reportMessage(message: object): void };
          reportMessage({ text: [header, message].filter(Boolean).join(': '), colour: color });
        });
    });
    await phone.start((page) => signIn(page, account));
    return phone;
  }

  /** Closes the app and starts it again. */
  async start(before?: (page: Page) => Promise<unknown>) {
    await this.page?.close();
    this.clearFault();
    this.hasCrashed = false;
    this.page = await this.context.newPage();
    this.page.on('crash', () => (this.hasCrashed = true));
    this.waitUntilIdle = await createIdleWaiter(this.page, false, (request) =>
      this.isForFailingList(request),
    );
    this.page.on('pageerror', ({ message }) => this.steps.push(`THROWS ${message}`));
    this.page.on('requestfailed', (request) => {
      const { pathname } = new URL(request.url());
      if (pathname.endsWith('.js'))
        this.steps.push(`${pathname} doesn't come: ${request.failure()?.errorText}`);
    });
    await this.page.route('**/apiv1/**', (route) => this.handleRequest(route).catch(() => undefined));
    await before?.(this.page);
    // The dashboard chooses the user's secretariat.
    await this.visit('/app/tabs/tickets');
  }

  /** Opens a screen. `record` is what the previous screen would pass on. */
  async visit(address: string, record?: object) {
    const isOpen = this.keepsOpenScreen && new URL(this.page.url()).pathname === address;
    this.keepsOpenScreen = false;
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
      await this.waitUntilIdle();
      await this.tapReload();
    } while (this.isLoggedOut());
    return this.page;
  }

  /** Waits until the app has stored what was typed. On a busy machine, that takes a while. */
  async waitUntilStored() {
    await this.waitUntilIdle();
    // The browser reads the storage once all earlier writes are done.
    await readPhoneStorage(this.page);
  }

  /** Taps a form's button, and waits for the app's message. Resolves to false if the app was closed. */
  async send(name: string, tap: Tap) {
    [this.messages, this.requestCount, this.currentTap] = [[], 0, tap];
    const { page } = this;
    const path = page.url();
    this.steps.push(`taps "${name}"${tap.isDoubleTap ? ' twice' : ''}`);
    const hasReacted = async () => {
      if (page.isClosed()) return true;
      await this.tapStopWaiting();
      const isDone = this.messages.length > 0 || page.url() !== path || !(await this.hasButton(name));
      if (isDone || (await page.locator('app-loading').count())) this.reaction.resolve();
      return isDone;
    };
    try {
      await this.findButton(name).click({ clickCount: tap.isDoubleTap ? 2 : 1 });
      await expect.poll(hasReacted, 'the app says something').toBe(true);
      await this.answerAlerts();
      await Promise.race([this.savedCountUpdate, page.waitForTimeout(3000)]);
    } catch (error) {
      if (!page.isClosed()) throw error;
    } finally {
      this.clearFault();
      this.failingListRequest = undefined;
      this.reaction = Promise.withResolvers();
      await this.context.setOffline(false);
    }
    return !page.isClosed();
  }

  readonly showedColour = (wanted: string) => this.messages.some(({ colour }) => colour === wanted);

  readonly showedText = (pattern: RegExp) => this.messages.some(({ text }) => pattern.test(text));

  /** Whether the form with this button is open. */
  readonly hasButton = async (name: string) =>
    !this.page.isClosed() && !this.isLoggedOut() && (await this.findButton(name).count()) > 0;

  async leave() {
    const buttons = this.page.getByRole('button', { name: /^(Back|Close)$/ }).filter({ visible: true });
    if (!(await buttons.count())) return;
    this.steps.push('leaves the form');
    await buttons.last().click();
    await this.answerAlerts();
  }

  private findButton(name: string) {
    return this.page.getByRole('button', { name, exact: true }).filter({ visible: true }).last();
  }

  private clearFault() {
    this.currentTap = undefined;
    this.isConnectionCut = false;
  }

  /** Answers the app's alerts until no more appear. */
  async answerAlerts() {
    for (;;) {
      const alert = this.page.locator('ion-alert').first();
      const isLoading = async () => {
        await this.tapStopWaiting();
        return !(await alert.count()) && (await this.page.locator('app-loading').count());
      };
      // An alert may appear a little after the reply that causes it, so wait twice.
      for (let times = 0; times < 2; times++) {
        await this.waitUntilIdle();
        await expect.poll(isLoading, 'the loading overlay is open').toBeFalsy();
        await this.page.waitForTimeout(200);
      }
      if (!(await alert.count())) return;
      const id = await alert.getAttribute('id');
      const question = await alert.evaluate(readQuestion);
      const answer = await this.answerQuestion(question);
      if (question.buttons.length > 1)
        this.messages = this.messages.filter(({ text }) => text !== question.text);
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
  readonly isLoggedOut = () => this.page.url().endsWith('/userlogin');

  private async tapStopWaiting() {
    const button = this.page.getByRole('button', { name: 'Stop waiting' });
    if (!(await button.count())) return;
    this.steps.push('taps "Stop waiting"');
    await button.click({ timeout: 2000 }).catch(() => undefined);
  }

  /** Taps "Reload", which the app offers if a file can't be loaded. */
  private async tapReload() {
    await this.page
      .locator('ion-content, ion-toast, .app-instead')
      .filter({ visible: true })
      .first()
      .waitFor();
    const button = this.page.getByRole('button', { name: 'Reload' });
    if (!(await button.count())) return;
    this.steps.push('taps "Reload"');
    await Promise.all([this.page.waitForEvent('load'), button.click()]);
    await this.waitUntilIdle();
  }

  private async logInAgain() {
    if (!this.isLoggedOut()) return;
    this.steps.push('logs in again');
    const renewCaptcha = () => this.page.getByRole('button', { name: 'New captcha' }).click();
    await this.page.getByAltText('Captcha').waitFor({ timeout: 2000 }).catch(renewCaptcha);
    await logIn(this.page, this.account);
    await this.page.waitForURL((url) => !url.pathname.endsWith('/userlogin'));
    await this.waitUntilIdle();
  }

  private isForFailingList(request: Request) {
    const { route: listRoute, fault } = this.failingListRequest ?? {};
    if (!listRoute || !request.url().includes(listRoute) || isChange(request)) return false;
    return !this.currentTap || fault === 'is refused';
  }

  private async delayOrRefuse(route: Route) {
    const { fault } = this.failingListRequest!;
    if (fault === 'is refused') return route.fulfill({ status: 500, json: {} });
    if (fault === 'is lost') return route.abort();
    await this.reaction.promise;
    return route.continue();
  }

  private async countIfSaved(request: Request) {
    const reply = await request.response();
    if ((await reply?.headerValue('x-status')) === '200') this.savedCount++;
  }

  private async handleRequest(route: Route) {
    const { failingRequest, fault, failsUntilNextTap } = this.currentTap ?? {};
    const request = route.request();
    if (this.isForFailingList(request)) return this.delayOrRefuse(route);
    const isSave = !!this.currentTap && isChange(request) && !request.url().endsWith('/upload/image');
    this.requestCount++;
    if (this.isConnectionCut) return route.abort();
    // Send no 403 after a save: the app reloads its list then, and would rightly end the session.
    const isRefused =
      this.currentTap && !isChange(request) && (this.refusedReadStatus === 500 || !this.savedCount);
    if (this.refusedReadStatus && isRefused && !/\/auth2\//.test(request.url()))
      return route.fulfill({ status: this.refusedReadStatus, json: {} });
    if (!fault || (failingRequest === 'save' ? !isSave : failingRequest !== this.requestCount)) {
      if (isSave && this.refusedReadStatus === 403) this.refusedReadStatus = undefined;
      if (isSave) this.savedCountUpdate = this.countIfSaved(request).catch(() => undefined);
      await route.continue();
      return undefined;
    }
    const effect = FAULTS[fault];
    if (/refused|session/.test(fault) && !isSave) this.hadRefusedReads = true;
    this.currentTap = {};
    // If the session has ended, later requests must succeed, so that the user can log in again.
    this.isConnectionCut = !!failsUntilNextTap && fault !== 'finds the session ended';
    const restText = this.isConnectionCut ? ', and nothing gets through after it' : '';
    this.steps.push(`${new URL(request.url()).pathname.slice(7)} ${fault}${restText}`);
    if (effect === 'offline') {
      await this.context.setOffline(true);
      return route.abort('internetdisconnected');
    }
    const isClosed = fault.endsWith('closed');
    const isStored = effect !== 'closed' && (!isClosed || isChange(request));
    if (isSave && fault.startsWith('is stored')) this.savedCount++;
    if (isStored) await route.continue({ headers: { ...request.headers(), ...effect } });
    if (isClosed && isStored) await request.response();
    if (isClosed) await this.page.close();
    return undefined;
  }
}
