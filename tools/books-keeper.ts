import { chromium, request } from '@playwright/test';
import type { APIRequestContext, Browser } from '@playwright/test';
import type { AccountName } from '../e2e/session.ts';
import { AS_SERVED } from '../e2e/test.ts';
import { ACCOUNTS } from '../sandbox/accounts.ts';
import { holds } from './books-forms.ts';
import type { Ask, BookForm } from './books-forms.ts';
import { Phone } from './books-phone.ts';
import type { Missing, Question, Tap } from './books-phone.ts';

/** What the app says where neither colour nor button tells it. All else is judged by what is seen and stored. */
const SAYS = {
  /** a window that tells of a success has no colour */
  done: /^(Success|Ticket Created|Task details are saved)\b/,
  /** nobody knows whether it has arrived */
  unsure: /may have (been saved|arrived)|may be done already|has not arrived so far/,
  /** a form that was cut off */
  back: /^What you entered is back/,
  /** a state shows, but not whose doing it is: then nothing is sent again */
  nobodys: /may be done already, by you or by a colleague/,
  /** where to take away what was stored by an earlier try */
  removable: /\b(remove|delete|take out|check it)\b/i,
};

/** One time that a user enters something, and all that comes between. */
export interface Sending {
  form: BookForm;
  /** whether it is about another record than the one that the form still holds, if it can be */
  isAnother?: boolean;
  /** whether the app is closed while the form is half filled */
  isLeft?: boolean;
  /** what a colleague does with the same record, by its name in the form, and before which tap */
  theirs?: { does: string; before: number };
  /** how the user decides where a colleague was quicker */
  keepsTheirs?: boolean;
  /** whether more is entered at first, and taken out again before the second tap */
  entersMore?: boolean;
  /** what the server answers to each look at how things are by now */
  refuses?: 500 | 403;
  /** what doesn't come until the form's button was tapped */
  missing?: Missing;
  /** whether the record is changed again that was saved last, from the screen as it stands */
  isSecond?: boolean;
  /** whether the user gives it up after the last tap */
  discards?: boolean;
  taps: readonly Tap[];
}

type Values = Record<string, unknown>;

/** A text on its way into the books. */
interface Entry {
  form: BookForm;
  mine: string;
  theirs: string;
  record: unknown;
  /** what the user has been told of it last */
  told: 'nothing' | 'saved' | 'not saved' | 'may be saved' | 'theirs is kept';
  /** whether it was entered, or is to be no more */
  isBegun?: boolean;
  isOver?: boolean;
  /** the record before the user has sent anything */
  before: Values;
  /** what a colleague has made of it, and whether the user has let their own go over that */
  changed?: { does: string; to: Values };
  isAgreed?: boolean;
  /** whether only a state shows: then nobody can tell whose doing it is */
  isNobodys?: boolean;
  /** how often the user's own was stored when they were asked about that */
  kept?: number;
  /** what became of more than the text, and whether the user knows where to remove what an earlier try has stored */
  more?: 'entered' | 'taken out';
  isRemovable?: boolean;
  /** whether looks were refused: then a colleague's change can't be seen */
  isBlind?: boolean;
  /** how often a report that says the same stood there before */
  had: number;
  /** how often it reached the server, for what doesn't show whose it was */
  taken: number;
  steps: string[];
  faults: string[];
  isReported?: boolean;
}

const same = (a: unknown, b: unknown) => JSON.stringify(a) === JSON.stringify(b);

/** Compares what users are told with what the server holds. */
export class Books {
  /** How many entries there were, also in other books: no text is entered twice at a server. */
  private static begun = 0;
  readonly entries: Entry[] = [];
  crashes = 0;
  private readonly phones = new Map<AccountName, Phone>();
  private browser?: Browser;
  private readonly town: string;
  private readonly office: APIRequestContext;
  /** What is being sent, and how the user decides. */
  private now!: { entry: Entry; keepsTheirs?: boolean };

  private constructor(town: string, office: APIRequestContext) {
    this.town = town;
    this.office = office;
  }

  /** For a stand-in that was started with `h2`. */
  static async of(port: string) {
    const books = new Books(
      `https://town.test:${port}`,
      await request.newContext({ ignoreHTTPSErrors: true }),
    );
    await books.launch();
    return books;
  }

  /** Enters something new, or goes on with what a form still holds, and says what doesn't agree. */
  async enter(sending: Sending): Promise<string | undefined> {
    const { form, isAnother, isSecond } = sending;
    const waiting = this.entries.find((it) => it.form === form && !it.isOver);
    const isNew = !waiting || (isAnother && form.make && !form.isOne);
    const last = this.entries.at(-1);
    const isAgain = isSecond && form.isChangedAgain && last?.form === form && last.told === 'saved';
    if (isAgain) {
      // What was saved first is replaced now.
      last.isReported = true;
      const phone = this.phones.get(form.by);
      if (phone) phone.stays = true;
    }
    const entry = isNew ? await this.begin(form, isAgain ? last.record : undefined) : waiting;
    return entry && this.goOn(entry, sending);
  }

  /** Sends what forms still hold, and compares all: something may have arrived late, or gone over it since. */
  async close(): Promise<string[]> {
    const said: (string | undefined)[] = [];
    for (const entry of this.entries)
      if (!entry.isOver) said.push(await this.goOn(entry, { form: entry.form, taps: [{}] }));
    for (const entry of this.entries) said.push(await this.compare(entry));
    await this.browser?.close();
    return said.filter((it) => it !== undefined);
  }

  private async goOn(entry: Entry, sending: Sending) {
    this.now = { entry, keepsTheirs: sending.keepsTheirs };
    entry.steps.push('---');
    await this.attempt(entry, () => this.send(entry, sending));
    return entry.isOver ? this.compare(entry) : undefined;
  }

  private readonly ask: Ask = async (path, data, by = 'commissioner', method = data ? 'POST' : 'GET') => {
    const headers = { 'x-access-token': ACCOUNTS.find(({ name }) => name === by)!.token };
    const url = `${this.town.replace('town.test', 'localhost')}/apiv1/${path}`;
    const reply = await this.office.fetch(url, { method, headers, data: data ? { data } : undefined });
    const { status, message, data: found } = await reply.json();
    if (status !== 200) throw new Error(`${path}: ${message}`);
    return found;
  };

  private async begin(form: BookForm, known?: unknown): Promise<Entry | undefined> {
    const n = Books.begun++;
    const [text, other] = [2001, 5001].map((from) => ((from + 2 * n) / 100).toFixed(2));
    const [mine, theirs] = form.words?.(text, other) ?? [text, other];
    const record = known ?? (await form.make?.(this.ask, text));
    if (form.make && !record) return undefined; // there are only so many of them
    const about = { form, record };
    const before = await this.stateOf(about);
    const entry: Entry = {
      ...about,
      mine,
      theirs,
      before,
      told: 'nothing',
      had: 0,
      taken: 0,
      steps: [],
      faults: [],
    };
    entry.had = form.make ? await this.stored(entry, mine) : 0;
    this.entries.push(entry);
    return entry;
  }

  private async send(
    entry: Entry,
    { isLeft, theirs, entersMore, discards, refuses, missing, taps }: Sending,
  ) {
    const { form, steps } = entry;
    const phone = await this.phoneOf(form.by);
    phone.steps = steps;
    phone.missing = missing;
    if (missing) steps.push(`${missing.list} ${missing.how}`);
    await this.open(entry, phone);
    if (!entry.isBegun) {
      if (!form.isChosen) await form.fill(phone.page, entry.mine, entry.record);
      if (entersMore && form.more) {
        await form.more.enter(phone.page, entry.record);
        entry.more = 'entered';
      }
      steps.push(`enters "${entry.mine}"${entry.more ? ' and more' : ''}`);
      entry.isBegun = true;
      await phone.page.waitForTimeout(300);
      if (isLeft) {
        steps.push('closes the app');
        await phone.start();
        await this.open(entry, phone);
      }
    }
    phone.refuses = refuses;
    if (refuses) {
      entry.isBlind = true;
      steps.push(`each look is refused from now on: ${refuses}`);
    }
    for (const [n, tap] of taps.entries()) {
      if (entry.isOver) return;
      if (theirs?.before === n && !entry.changed) await this.change(entry, theirs.does);
      if (entry.more === 'entered' && n) {
        await form.more!.takeOut(phone.page, entry.record);
        steps.push('takes out what was more');
        entry.more = 'taken out';
      }
      await this.tap(entry, phone, tap);
    }
    if (entry.isOver) return;
    if (this.isEnded(entry)) entry.isOver = true;
    else if (discards) await this.discard(entry, phone);
  }

  /** Whether a colleague has left nothing to enter: its form may not open any more. */
  private isEnded = ({ form, changed }: Entry) => !!changed && !!form.ends?.[changed.does];

  private async discard(entry: Entry, phone: Phone) {
    await phone.leave();
    // What stands in a sheet goes with the screen below it.
    if (!entry.isOver) await phone.leave();
    // Some forms stay half done, and nobody is asked.
    if (!entry.isOver) return;
    await entry.form.open(phone, entry.record);
    if ((await holds(entry.form, phone.page, entry.mine)) && !(await this.stored(entry, entry.mine)))
      entry.faults.push(`"${entry.mine}" was discarded, and is back`);
  }

  private async tap(entry: Entry, phone: Phone, tap: Tap) {
    const { form } = entry;
    // A doubt stays until the app can tell.
    if (!['may be saved', 'theirs is kept'].includes(entry.told)) entry.told = 'not saved';
    const isOpen = await phone.send(form.send, tap);
    entry.taken += phone.taken;
    entry.isBlind ||= phone.isBlind;
    phone.isBlind = false;
    phone.taken = 0;
    const isDone = await this.listen(entry, phone);
    if (!isOpen) {
      if (!isDone && entry.told !== 'theirs is kept') entry.told = 'may be saved';
      await phone.start();
    }
    if (!tap.how && !entry.isOver && !entry.isNobodys && !this.isEnded(entry)) {
      entry.faults.push('nothing was in the way, and it is not saved');
      entry.isOver = true;
    }
    if (entry.isOver) return;
    if (this.isEnded(entry)) entry.isOver = !(await phone.offers(form.send));
    else if (!isOpen || phone.isOut()) await this.open(entry, phone);
  }

  /** Takes in what the user has read, and what they see of the form; whether that is its end. */
  private async listen(entry: Entry, phone: Phone) {
    const { form } = entry;
    entry.isRemovable ||= phone.reads(SAYS.removable);
    if (phone.reads(SAYS.nobodys)) entry.isNobodys = true;
    const isSeen = !phone.page.isClosed() && !phone.isOut();
    // What else was entered may still have to go out.
    if (entry.told === 'theirs is kept')
      return (entry.isOver = isSeen && !(phone.said('danger') && (await phone.offers(form.send))));
    const isShown = isSeen && (await form.proof?.(phone.page).count());
    // A form that closes without a word is saved for whoever sees that.
    const isGone = isSeen && !phone.heard.length && !(await phone.offers(form.send));
    if (phone.said('success') || phone.reads(SAYS.done) || isShown || isGone) entry.told = 'saved';
    else if (phone.reads(SAYS.unsure)) entry.told = 'may be saved';
    return (entry.isOver = entry.told === 'saved');
  }

  /** Opens the form of an entry. What was typed must be there, unless it may be saved. */
  private async open(entry: Entry, phone: Phone) {
    const { form, record, mine, steps, faults } = entry;
    steps.push('opens the form');
    phone.heard = [];
    try {
      await form.open(phone, record);
      if (form.isChosen) await form.fill(phone.page, mine, record);
    } catch (error) {
      // What stands there tells enough, such as a ticket that is closed.
      if (entry.told !== 'may be saved') throw error;
      entry.isOver = true;
      return;
    }
    await phone.talk();
    // What opens takes no tap at once.
    await phone.page.waitForTimeout(500);
    if (!entry.isBegun) return;
    if (entry.told === 'theirs is kept') {
      entry.isOver = !(await holds(entry.form, phone.page, entry.mine));
      return;
    }
    // What had arrived before the app was closed isn't the user's text any more.
    const isBack = phone.reads(SAYS.back);
    entry.isRemovable ||= phone.reads(SAYS.removable);
    if (entry.told === 'may be saved' && !isBack && (await this.stored(entry, mine))) {
      entry.isOver = true;
      return;
    }
    entry.isOver = phone.said('success') || !!(await form.proof?.(phone.page).count());
    if (entry.isOver) entry.told = 'saved';
    else if (form.isChosen || (await holds(entry.form, phone.page, entry.mine))) return;
    else if (entry.told === 'may be saved' && (await this.isDone(entry, phone))) entry.isOver = true;
    else faults.push(`"${mine}" is gone from its form`);
  }

  /** Whether nothing is left to enter, or it had arrived before the app was closed. */
  private isDone = async (entry: Entry, phone: Phone) =>
    !(await phone.offers(entry.form.send)) || (await this.stored(entry, entry.mine)) > 0;

  /** A colleague does something with the record, if that is still possible. */
  private async change(entry: Entry, does: string) {
    const { form, record, theirs, mine } = entry;
    if (form.ends?.[does] && (await this.stored(entry, mine))) return;
    const before = await this.stateOf(entry);
    await { ...form.changes, ...form.ends }[does](this.ask, record, theirs);
    const after = await this.stateOf(entry);
    const to = Object.fromEntries(Object.entries(after).filter(([key, value]) => !same(value, before[key])));
    entry.steps.push(`a colleague ${does}: ${JSON.stringify(to)}`);
    entry.changed = { does, to };
  }

  /** What can be seen of the record, one value each. One that is gone has none. */
  private async stateOf({ form, record }: Pick<Entry, 'form' | 'record'>): Promise<Values> {
    const state = form.state
      ? await form.state(this.ask, record)
      : (await form.rows!(this.ask, record)).at(0);
    return state ? { ...state, isThere: true } : { isThere: false };
  }

  private async answer({ text, buttons }: Question) {
    const { entry } = this.now;
    const { form, mine, told } = entry;
    const keepsTheirs = this.now.keepsTheirs || told === 'theirs is kept';
    if (buttons.length < 2 || form.confirms?.test(text)) return buttons.at(-1);
    if (buttons.includes('Discard')) entry.isOver = true;
    if (buttons.includes('Discard')) return 'Discard';
    const isThere = async () => (await this.stored(entry, mine)) > 0;
    if (buttons.includes('No')) return (await isThere()) ? 'Yes' : 'No';
    if (buttons.some((it) => /^(Send again|Save another one)$/.test(it))) {
      if (!(await isThere())) return buttons.at(-1);
      // Who looks where it is listed, and finds it, lets it be.
      entry.isNobodys = true;
      return buttons[0];
    }
    // What is left is about a colleague: the first button leaves theirs, the last one goes over it.
    if (!entry.changed) entry.faults.push('the app takes for a colleague what nobody else has done');
    entry.kept = await this.stored(entry, mine);
    if (keepsTheirs) entry.told = 'theirs is kept';
    else entry.isAgreed = true;
    return keepsTheirs ? buttons[0] : buttons.at(-1);
  }

  /** How often the server has a text. */
  private async stored(entry: Entry, text: string) {
    const { form, record } = entry;
    if (!form.rows) return entry.taken + (this.phones.get(form.by)?.taken ?? 0);
    const rows = await form.rows(this.ask, record);
    return rows.filter((row) => JSON.stringify(row).includes(text)).length - entry.had;
  }

  /** Compares the books with what the user knows, and says what doesn't agree, once. */
  private async compare(entry: Entry): Promise<string | undefined> {
    const { form, told, mine, steps, faults, before, changed, isAgreed } = entry;
    // Where looks are refused, nobody is told that it is gone.
    if (entry.isReported || (entry.isBlind && this.isEnded(entry))) return undefined;
    const stored = await this.stored(entry, mine);
    const right = { saved: [1], 'may be saved': [0, 1], 'theirs is kept': [entry.kept] }[told as string] ?? [
      0,
    ];
    if (!right.includes(stored)) faults.push(`"${mine}" was told as "${told}" and is stored ${stored} times`);
    if (changed && !isAgreed && !entry.isBlind) {
      const now = await this.stateOf(entry);
      // A value that is put back looks as if the user's own had never arrived.
      const isSeen = (key: string) => !same(changed.to[key], before[key]);
      const lost = Object.keys(changed.to).filter((key) => isSeen(key) && !same(now[key], changed.to[key]));
      const why = told === 'theirs is kept' ? 'though it was to be kept' : 'without a question';
      if (this.isEnded(entry) && stored) lost.push('all of it');
      if (lost.length) faults.push(`what a colleague did (${changed.does}) is gone ${why}: ${lost}`);
    }
    if (
      entry.more === 'taken out' &&
      told === 'saved' &&
      !entry.isRemovable &&
      (await form.more!.isStored(this.ask, entry.record))
    )
      faults.push('what was taken out again is stored');
    if (!faults.length) return undefined;
    entry.isReported = true;
    return `${form.name}: ${faults.join('; ')}\n  ${steps.join('\n  ')}`;
  }

  private async phoneOf(account: AccountName) {
    const known = this.phones.get(account);
    const phone = known ?? (await Phone.of(this.browser!, this.town, account, (it) => this.answer(it)));
    this.phones.set(account, phone);
    return phone;
  }

  /** A browser that begins takes all phones with it, and what they held. */
  private async launch() {
    for (const entry of this.entries) if (!entry.isOver) entry.isOver = entry.isReported = true;
    this.phones.clear();
    await this.browser?.close();
    this.browser = await chromium.launch(AS_SERVED.launchOptions);
  }

  /** Whatever keeps the user from going on is a fault, too, but not a browser that breaks down. */
  private async attempt(entry: Entry, work: () => Promise<unknown>) {
    try {
      await work();
    } catch (error) {
      entry.isOver = true;
      const phone = this.phones.get(entry.form.by);
      if (!this.browser!.isConnected() || phone?.hasCrashed) {
        this.crashes++;
        entry.isReported = true;
      } else {
        const path = `test-results/books-${this.entries.indexOf(entry) + 1}.png`;
        await phone?.page.screenshot({ path }).catch(() => undefined);
        entry.faults.push(`can't go on, see ${path}: ${String(error).split('\n').slice(0, 4).join(' ')}`);
      }
      await phone?.start().catch(() => this.launch());
    }
  }
}
