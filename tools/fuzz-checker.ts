import { chromium, request } from '@playwright/test';
import type { APIRequestContext, Browser } from '@playwright/test';
import type { AccountName } from '../e2e/session.ts';
import { AS_SERVED } from '../e2e/test.ts';
import { ACCOUNTS } from '../mock-server/accounts.ts';
import { holds } from './fuzz-forms.ts';
import type { Ask, TestForm } from './fuzz-forms.ts';
import { Phone } from './fuzz-phone.ts';
import type { Missing, Question, Tap } from './fuzz-phone.ts';

/** How to recognise the app's messages. */
const SAYS = {
  /** alerts that confirm a save */
  done: /^(Success|Ticket Created|Task details are saved)\b/,
  unsure: /may have (been saved|arrived)|may be done already|has not arrived so far/,
  back: /^What you entered is back/,
  nobodys: /may be done already, by you or by a colleague/,
  removable: /\b(remove|delete|take out|check it)\b/i,
};

/** What happens while a user fills in a form and sends it. */
export interface Sending {
  form: TestForm;
  /** whether the user leaves an unsent draft, and opens the form for another record */
  isAnother?: boolean;
  /** whether the app is closed and reopened before the first tap */
  isLeft?: boolean;
  /** what a colleague does with the record, and before which tap (0: the first) */
  theirs?: { does: string; before: number };
  /** whether the user keeps a colleague's change when the app asks */
  keepsTheirs?: boolean;
  /** whether the user also adds something, such as a second owner, and removes it again */
  entersMore?: boolean;
  /** HTTP status, if the server refuses all reads while the form is sent */
  refuses?: 500 | 403;
  missing?: Missing;
  /** whether the user changes the record once more after a save */
  isSecond?: boolean;
  /** whether the user discards the draft if all taps fail */
  discards?: boolean;
  taps: readonly Tap[];
}

type Values = Record<string, unknown>;

/** One text that a user enters, and what has become of it. */
interface Entry {
  form: TestForm;
  mine: string;
  theirs: string;
  record: unknown;
  /** what the app has told the user about the text */
  told: 'nothing' | 'saved' | 'not saved' | 'may be saved' | 'theirs is kept';
  /** whether the user has typed the text */
  isBegun?: boolean;
  /** whether the user has finished with the text */
  isOver?: boolean;
  before: Values;
  /** a colleague's change */
  changed?: { does: string; to: Values };
  /** whether the user has agreed to overwrite a colleague's change */
  isAgreed?: boolean;
  /** whether the app can't tell the user's own change from a colleague's */
  isNobodys?: boolean;
  kept?: number;
  more?: 'entered' | 'taken out';
  /** whether the app has told the user to check what is saved */
  isRemovable?: boolean;
  /** whether the server refuses reads, so that the app can't see colleagues' changes */
  isBlind?: boolean;
  /** how many stored rows contained the text before the user sent it */
  had: number;
  taken: number;
  steps: string[];
  faults: string[];
  isReported?: boolean;
}

const same = (a: unknown, b: unknown) => JSON.stringify(a) === JSON.stringify(b);

/**
 * Checks that the app tells users the truth: compares its messages with what the server has stored.
 *
 * `enter()` sends one form while things go wrong. `close()` sends all remaining drafts, and compares everything once
 * more, because requests may arrive late. Both return what was wrong. See docs/measuring.md and docs/sending.md.
 */
export class SaveChecker {
  private static count = 0;
  readonly entries: Entry[] = [];
  crashes = 0;
  private readonly phones = new Map<AccountName, Phone>();
  private browser?: Browser;
  private readonly origin: string;
  private readonly client: APIRequestContext;
  private current!: { entry: Entry; keepsTheirs?: boolean };

  private constructor(origin: string, client: APIRequestContext) {
    this.origin = origin;
    this.client = client;
  }

  /** Needs a mock server that uses HTTPS: start it with the argument `h2`. */
  static async of(port: string) {
    const checker = new SaveChecker(
      `https://town.test:${port}`,
      await request.newContext({ ignoreHTTPSErrors: true }),
    );
    await checker.launch();
    return checker;
  }

  async enter(sending: Sending): Promise<string | undefined> {
    const { form, isAnother, isSecond } = sending;
    const unfinished = this.entries.find((it) => it.form === form && !it.isOver);
    const isNew = !unfinished || (isAnother && form.make && !form.isOne);
    const last = this.entries.at(-1);
    const isAgain = isSecond && form.isChangedAgain && last?.form === form && last.told === 'saved';
    if (isAgain) {
      // Don't report this text as missing: the next save overwrites it.
      last.isReported = true;
      const phone = this.phones.get(form.by);
      if (phone) phone.stays = true;
    }
    const entry = isNew ? await this.createEntry(form, isAgain ? last.record : undefined) : unfinished;
    return entry && this.run(entry, sending);
  }

  async close(): Promise<string[]> {
    const said: (string | undefined)[] = [];
    for (const entry of this.entries)
      if (!entry.isOver) said.push(await this.run(entry, { form: entry.form, taps: [{}] }));
    for (const entry of this.entries) said.push(await this.compare(entry));
    await this.browser?.close();
    return said.filter((it) => it !== undefined);
  }

  private async run(entry: Entry, sending: Sending) {
    this.current = { entry, keepsTheirs: sending.keepsTheirs };
    entry.steps.push('---');
    await this.runStep(entry, () => this.send(entry, sending));
    return entry.isOver ? this.compare(entry) : undefined;
  }

  private readonly ask: Ask = async (path, data, by = 'commissioner', method = data ? 'POST' : 'GET') => {
    const headers = { 'x-access-token': ACCOUNTS.find(({ name }) => name === by)!.token };
    const url = `${this.origin.replace('town.test', 'localhost')}/apiv1/${path}`;
    const reply = await this.client.fetch(url, { method, headers, data: data ? { data } : undefined });
    const { status, message, data: found } = await reply.json();
    if (status !== 200) throw new Error(`${path}: ${message}`);
    return found;
  };

  private async createEntry(form: TestForm, known?: unknown): Promise<Entry | undefined> {
    const n = SaveChecker.count++;
    const [text, other] = [2001, 5001].map((from) => ((from + 2 * n) / 100).toFixed(2));
    const [mine, theirs] = form.words?.(text, other) ?? [text, other];
    const record = known ?? (await form.make?.(this.ask, text));
    if (form.make && !record) return undefined;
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
      steps.push(`each re-read is refused from now on: ${refuses}`);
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

  /** Whether a colleague has closed or deleted the record. */
  private isEnded = ({ form, changed }: Entry) => !!changed && !!form.ends?.[changed.does];

  private async discard(entry: Entry, phone: Phone) {
    await phone.leave();
    // If a modal was open, the first `leave()` has only closed that.
    if (!entry.isOver) await phone.leave();
    if (!entry.isOver) return;
    await entry.form.open(phone, entry.record);
    if ((await holds(entry.form, phone.page, entry.mine)) && !(await this.stored(entry, entry.mine)))
      entry.faults.push(`"${entry.mine}" was discarded, and is back`);
  }

  private async tap(entry: Entry, phone: Phone, tap: Tap) {
    const { form } = entry;
    if (!['may be saved', 'theirs is kept'].includes(entry.told)) entry.told = 'not saved';
    const isOpen = await phone.send(form.send, tap);
    entry.taken += phone.taken;
    entry.isBlind ||= phone.isBlind;
    phone.isBlind = false;
    phone.taken = 0;
    const isDone = await this.readMessages(entry, phone);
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

  /** Returns whether the user is finished with the entry. */
  private async readMessages(entry: Entry, phone: Phone) {
    const { form } = entry;
    entry.isRemovable ||= phone.reads(SAYS.removable);
    if (phone.reads(SAYS.nobodys)) entry.isNobodys = true;
    const isSeen = !phone.page.isClosed() && !phone.isOut();
    if (entry.told === 'theirs is kept')
      return (entry.isOver = isSeen && !(phone.said('danger') && (await phone.offers(form.send))));
    const isShown = isSeen && (await form.proof?.(phone.page).count());
    // If a form closes without a message, users believe that it is saved.
    const isGone = isSeen && !phone.heard.length && !(await phone.offers(form.send));
    if (phone.said('success') || phone.reads(SAYS.done) || isShown || isGone) entry.told = 'saved';
    else if (phone.reads(SAYS.unsure)) entry.told = 'may be saved';
    return (entry.isOver = entry.told === 'saved');
  }

  /** Opens a form, and checks that its draft is still there. */
  private async open(entry: Entry, phone: Phone) {
    const { form, record, mine, steps, faults } = entry;
    steps.push('opens the form');
    phone.heard = [];
    try {
      await form.open(phone, record);
      if (form.isChosen) await form.fill(phone.page, mine, record);
    } catch (error) {
      if (entry.told !== 'may be saved') throw error;
      entry.isOver = true;
      return;
    }
    await phone.talk();
    // The app ignores taps on a screen that has only just opened.
    await phone.page.waitForTimeout(500);
    if (!entry.isBegun) return;
    if (entry.told === 'theirs is kept') {
      entry.isOver = !(await holds(entry.form, phone.page, entry.mine));
      return;
    }
    const isBack = phone.reads(SAYS.back);
    entry.isRemovable ||= phone.reads(SAYS.removable);
    if (entry.told === 'may be saved' && !isBack && (await this.stored(entry, mine))) {
      entry.isOver = true;
      return;
    }
    entry.isOver = phone.said('success') || !!(await form.proof?.(phone.page).count());
    if (entry.isOver) entry.told = 'saved';
    else if (form.isChosen || (await holds(entry.form, phone.page, entry.mine)))
      await form.more?.complete?.(phone.page);
    else if (entry.told === 'may be saved' && (await this.isSaved(entry, phone))) entry.isOver = true;
    else faults.push(`"${mine}" is gone from its form`);
  }

  private isSaved = async (entry: Entry, phone: Phone) =>
    !(await phone.offers(entry.form.send)) || (await this.stored(entry, entry.mine)) > 0;

  /** Changes the record as a colleague would. */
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

  private async stateOf({ form, record }: Pick<Entry, 'form' | 'record'>): Promise<Values> {
    const state = form.state
      ? await form.state(this.ask, record)
      : (await form.rows!(this.ask, record)).at(0);
    return state ? { ...state, isThere: true } : { isThere: false };
  }

  private async answer({ text, buttons }: Question) {
    const { entry } = this.current;
    const { form, mine, told } = entry;
    const keepsTheirs = this.current.keepsTheirs || told === 'theirs is kept';
    if (buttons.length < 2 || form.confirms?.test(text)) return buttons.at(-1);
    if (buttons.includes('Discard')) entry.isOver = true;
    if (buttons.includes('Discard')) return 'Discard';
    const isThere = async () => (await this.stored(entry, mine)) > 0;
    if (buttons.includes('No')) return (await isThere()) ? 'Yes' : 'No';
    if (buttons.some((it) => /^(Send again|Save another one)$/.test(it))) {
      if (!(await isThere())) return buttons.at(-1);
      // The text is saved already, so the user doesn't send it again.
      entry.isNobodys = true;
      return buttons[0];
    }
    // The first button keeps the colleague's change, the last one overwrites it.
    if (!entry.changed) entry.faults.push('the app takes for a colleague what nobody else has done');
    entry.kept = await this.stored(entry, mine);
    if (keepsTheirs) entry.told = 'theirs is kept';
    else entry.isAgreed = true;
    return keepsTheirs ? buttons[0] : buttons.at(-1);
  }

  /** Returns how often the server has stored a text. */
  private async stored(entry: Entry, text: string) {
    const { form, record } = entry;
    if (!form.rows) return entry.taken + (this.phones.get(form.by)?.taken ?? 0);
    const rows = await form.rows(this.ask, record);
    return rows.filter((row) => JSON.stringify(row).includes(text)).length - entry.had;
  }

  /** Compares what the app has said with what is stored. Returns what was wrong. */
  private async compare(entry: Entry): Promise<string | undefined> {
    const { form, told, mine, steps, faults, before, changed, isAgreed } = entry;
    // If the server refuses reads, the app can't know that a colleague has closed the record.
    if (entry.isReported || (entry.isBlind && this.isEnded(entry))) return undefined;
    const stored = await this.stored(entry, mine);
    const valid = { saved: [1], 'may be saved': [0, 1], 'theirs is kept': [entry.kept] }[told as string] ?? [
      0,
    ];
    if (!valid.includes(stored)) faults.push(`"${mine}" was told as "${told}" and is stored ${stored} times`);
    if (changed && !isAgreed && !entry.isBlind) {
      const now = await this.stateOf(entry);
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
    const phone = known ?? (await Phone.of(this.browser!, this.origin, account, (it) => this.answer(it)));
    this.phones.set(account, phone);
    return phone;
  }

  /** Starts a new browser. That deletes all drafts, so the test no longer expects them to be sent. */
  private async launch() {
    for (const entry of this.entries) if (!entry.isOver) entry.isOver = entry.isReported = true;
    this.phones.clear();
    await this.browser?.close();
    this.browser = await chromium.launch(AS_SERVED.launchOptions);
  }

  /** Runs a step. Reports an error as the app's fault, but not a crash of the browser. */
  private async runStep(entry: Entry, work: () => Promise<unknown>) {
    try {
      await work();
    } catch (error) {
      entry.isOver = true;
      const phone = this.phones.get(entry.form.by);
      if (!this.browser!.isConnected() || phone?.hasCrashed) {
        this.crashes++;
        entry.isReported = true;
      } else {
        const path = `test-results/fuzz-${this.entries.indexOf(entry) + 1}.png`;
        await phone?.page.screenshot({ path }).catch(() => undefined);
        entry.faults.push(`can't go on, see ${path}: ${String(error).split('\n').slice(0, 4).join(' ')}`);
      }
      await phone?.start().catch(() => this.launch());
    }
  }
}
