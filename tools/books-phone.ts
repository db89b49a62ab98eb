import { expect as soon } from '@playwright/test';
import type { Browser, BrowserContext, Page, Request, Route } from '@playwright/test';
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

/** How a button is tapped, and what goes wrong then. */
export interface Tap {
  /** which request after it goes wrong: the one that saves, or any by its number */
  at?: 'save' | number;
  how?: (typeof HOW)[number];
  /** whether nothing else gets through until the next tap */
  alone?: boolean;
  /** whether two quick taps come in place of one */
  twice?: boolean;
}

/** Something that a form asks for as it opens, by a part of its route, and what becomes of it. */
export interface Missing {
  list: string;
  how: 'is late' | 'is refused' | 'is lost';
}

/** What the app has said; a message's colour tells how something ended. */
interface Word {
  text: string;
  colour?: string;
}

/** Tells of the connection alone, not of what was sent. */
const NETWORK = /^Internet connection is back|^No Internet Connection/;

export interface Question {
  text: string;
  /** what can be answered */
  buttons: string[];
}

const questionIn = (it: Element): Question => {
  const { header, message } = it as HTMLIonAlertElement;
  const buttons = [...it.querySelectorAll('button')].map((button) => button.innerText.trim());
  return { text: [header, message].filter(Boolean).join(': '), buttons };
};

/** A user's phone, with the app as towns serve it. */
export class Phone {
  page!: Page;
  /** what the app has said since the last tap */
  heard: Word[] = [];
  /** all that has happened */
  steps: string[] = [];
  /** how often what is being sent has reached the server, and was taken there */
  taken = 0;
  /** what the server answers to all that only asks, while a form is sent */
  refuses?: 500 | 403;
  /** what doesn't come until the button of the next form was tapped */
  missing?: Missing;
  /** whether the server has refused to tell something */
  isBlind = false;
  /** whether the next screen is gone on with as it stands, if it is open already */
  stays = false;
  /** whether the browser has given up the page, which is no fault of the app's books */
  hasCrashed = false;
  private settle!: () => Promise<void>;
  /** how the button was tapped that the app is busy with */
  private fault?: Tap;
  private requests = 0;
  private isDeaf = false;
  /** over once the user sees what the tap has done: what is late comes then */
  private seen = Promise.withResolvers<void>();
  /** over once it is known whether the last save was taken */
  private counted?: Promise<unknown>;
  private readonly context: BrowserContext;
  private readonly account: AccountName;
  /** answers a question with the name of a button */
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
    await context.exposeFunction('hear', (word: Word) => {
      if (!NETWORK.test(word.text)) phone.heard.push(word);
      phone.steps.push(`reads "${word.text}"`);
    });
    await context.addInitScript(() => {
      for (const kind of ['Toast', 'Alert'])
        document.addEventListener(`ion${kind}WillPresent`, ({ target }) => {
          const { header, message, color } = target as HTMLIonToastElement;
          const { hear } = window as unknown as { hear(word: object): void };
          hear({ text: [header, message].filter(Boolean).join(': '), colour: color });
        });
    });
    await phone.start((page) => signIn(page, account));
    return phone;
  }

  /** Closes the app, and opens it anew. */
  async start(before?: (page: Page) => Promise<unknown>) {
    await this.page?.close();
    this.forgetFault();
    this.hasCrashed = false;
    this.page = await this.context.newPage();
    this.page.on('crash', () => (this.hasCrashed = true));
    this.settle = await settling(this.page, false, (asked) => this.isMissing(asked));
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
    const isOpen = this.stays && new URL(this.page.url()).pathname === address;
    this.stays = false;
    if (isOpen) return this.page;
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
  async send(name: string, tap: Tap) {
    [this.heard, this.requests, this.fault] = [[], 0, tap];
    const { page } = this;
    const path = page.url();
    this.steps.push(`taps "${name}"${tap.twice ? ' twice' : ''}`);
    const isTold = async () => {
      if (page.isClosed()) return true;
      await this.stopWaiting();
      const isTold = this.heard.length > 0 || page.url() !== path || !(await this.offers(name));
      if (isTold || (await page.locator('app-loading').count())) this.seen.resolve();
      return isTold;
    };
    try {
      await this.button(name).click({ clickCount: tap.twice ? 2 : 1 });
      await expect.poll(isTold, 'the app says something').toBe(true);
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

  /** Whether a message of this colour was read since the last tap. */
  readonly said = (its: string) => this.heard.some(({ colour }) => colour === its);

  /** Whether something like that was read since the last tap. */
  readonly reads = (pattern: RegExp) => this.heard.some(({ text }) => pattern.test(text));

  /** Whether the form with this button is open. */
  readonly offers = async (name: string) =>
    !this.page.isClosed() && !this.isOut() && (await this.button(name).count()) > 0;

  /** Leaves what is open by its own button, if it has one. */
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
    this.isDeaf = false;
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
      const question = await alert.evaluate(questionIn);
      const answer = await this.answer(question);
      if (question.buttons.length > 1) this.heard = this.heard.filter(({ text }) => text !== question.text);
      // What opens takes no tap at once.
      await this.page.waitForTimeout(400);
      const button = answer
        ? alert.getByRole('button', { name: answer, exact: true })
        : alert.locator('button');
      this.steps.push(`answers "${answer ?? 'OK'}"`);
      await button
        .last()
        .click()
        .catch(async (error) => {
          // It goes by itself as the session ends.
          if (await alert.count()) throw error;
        });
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
    await this.page.locator('ion-content, ion-toast').filter({ visible: true }).first().waitFor();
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

  /** What the server refuses, it refuses after the tap, too. */
  private isMissing(asked: Request) {
    const { list, how } = this.missing ?? {};
    if (!list || !asked.url().includes(list) || changes(asked)) return false;
    return !this.fault || how === 'is refused';
  }

  private async miss(route: Route) {
    const { how } = this.missing!;
    if (how === 'is refused') return route.fulfill({ status: 500, json: {} });
    if (how === 'is lost') return route.abort();
    await this.seen.promise;
    return route.continue();
  }

  private async count(asked: Request) {
    const reply = await asked.response();
    if ((await reply?.headerValue('x-status')) === '200') this.taken++;
  }

  private async pass(route: Route) {
    const { at, how, alone } = this.fault ?? {};
    const asked = route.request();
    if (this.isMissing(asked)) return this.miss(route);
    const isSave = !!this.fault && changes(asked) && !asked.url().endsWith('/upload/image');
    this.requests++;
    if (this.isDeaf) return route.abort();
    // Once something is stored, a list that is renewed would end the session, and rightly so.
    const isRefused = this.fault && !changes(asked) && (this.refuses === 500 || !this.taken);
    if (this.refuses && isRefused && !/\/auth2\//.test(asked.url()))
      return route.fulfill({ status: this.refuses, json: {} });
    if (!how || (at === 'save' ? !isSave : at !== this.requests)) {
      if (isSave && this.refuses === 403) this.refuses = undefined;
      if (isSave) this.counted = this.count(asked).catch(() => undefined);
      await route.continue();
      return undefined;
    }
    const fault = FAULTS[how];
    if (/refused|session/.test(how) && !isSave) this.isBlind = true;
    this.fault = {};
    // The way back in needs the server.
    this.isDeaf = !!alone && how !== 'finds the session ended';
    const rest = this.isDeaf ? ', and nothing gets through after it' : '';
    this.steps.push(`${new URL(asked.url()).pathname.slice(7)} ${how}${rest}`);
    if (fault === 'offline') {
      await this.context.setOffline(true);
      return route.abort('internetdisconnected');
    }
    const isClosed = how.endsWith('closed');
    const isStored = fault !== 'closed' && (!isClosed || changes(asked));
    if (isSave && how.startsWith('is stored')) this.taken++;
    if (isStored) await route.continue({ headers: { ...asked.headers(), ...fault } });
    if (isClosed && isStored) await asked.response();
    if (isClosed) await this.page.close();
    return undefined;
  }
}
