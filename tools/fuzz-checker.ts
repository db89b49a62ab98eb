import { chromium, request } from '@playwright/test';
import type { APIRequestContext, Browser } from '@playwright/test';
import type { AccountName } from '../e2e/session.ts';
import { PRODUCTION_OPTIONS } from '../e2e/test.ts';
import { ACCOUNTS } from '../mock-server/accounts.ts';
import { formContains } from './fuzz-forms.ts';
import type { CallServer, TestForm } from './fuzz-forms.ts';
import { Phone } from './fuzz-phone.ts';
import type { FailingListRequest, Question, Tap } from './fuzz-phone.ts';

/** How to recognise the app's messages. */
const MESSAGE_PATTERNS = {
  /** alerts that confirm a save */
  saved: /^(Success|Ticket Created|Task details are saved)\b/,
  maybeSaved: /may have (been saved|arrived)|may be done already|has not arrived so far/,
  draftRestored: /^What you entered is back/,
  savedByUnknownUser: /may be done already, by you or by a colleague/,
  asksToCheck: /\b(remove|delete|take out|check it)\b/i,
};

/** What happens while a user fills in a form and sends it. */
export interface Scenario {
  form: TestForm;
  /** whether the user leaves an unsent draft, and opens the form for another record */
  opensAnotherRecord?: boolean;
  /** whether the app is closed and reopened before the first tap */
  restartsApp?: boolean;
  /** what a colleague does with the record, and before which tap (0: the first) */
  colleagueChange?: { action: string; beforeTap: number };
  /** whether the user keeps a colleague's change when the app asks */
  keepsColleagueChange?: boolean;
  /** whether the user also adds something, such as a second owner, and removes it again */
  addsExtraInput?: boolean;
  /** HTTP status, if the server refuses all reads while the form is sent */
  refusedReadStatus?: 500 | 403;
  failingListRequest?: FailingListRequest;
  /** whether the user changes the record once more after a save */
  changesAgain?: boolean;
  /** whether the user discards the draft if all taps fail */
  discardsDraft?: boolean;
  taps: readonly Tap[];
}

type Values = Record<string, unknown>;

/** One text that a user enters, and what has become of it. */
interface EnteredText {
  form: TestForm;
  userText: string;
  colleagueText: string;
  record: unknown;
  /** what the app has told the user about the text */
  reportedOutcome: 'nothing' | 'saved' | 'not saved' | 'may be saved' | 'theirs is kept';
  /** whether the user has typed the text */
  isTyped?: boolean;
  /** whether the user has finished with the text */
  isFinished?: boolean;
  stateBefore: Values;
  /** a colleague's change */
  colleagueChange?: { action: string; newValues: Values };
  /** whether the user has agreed to overwrite a colleague's change */
  overwritesColleague?: boolean;
  /** whether the app can't tell the user's own change from a colleague's */
  isSavedByUnknownUser?: boolean;
  storedCountWhenAsked?: number;
  extraInputState?: 'entered' | 'taken out';
  /** whether the app has told the user to check what is saved */
  wasAskedToCheck?: boolean;
  /** whether the server refuses reads, so that the app can't see colleagues' changes */
  hadRefusedReads?: boolean;
  /** how many stored rows contained the text before the user sent it */
  countBefore: number;
  savedCount: number;
  steps: string[];
  problems: string[];
  isReported?: boolean;
}

const isSame = (a: unknown, b: unknown) => JSON.stringify(a) === JSON.stringify(b);

/**
 * Checks that the app tells users the truth: compares its messages with what the server has stored.
 *
 * `runScenario()` sends one form while things go wrong. `close()` sends all remaining drafts, and compares everything once
 * more, because requests may arrive late. Both return what was wrong. See docs/measuring.md and docs/sending.md.
 */
export class SaveChecker {
  private static count = 0;
  readonly enteredTexts: EnteredText[] = [];
  crashCount = 0;
  private readonly phones = new Map<AccountName, Phone>();
  private browser?: Browser;
  private readonly origin: string;
  private readonly client: APIRequestContext;
  private current!: { entry: EnteredText; keepsColleagueChange?: boolean };

  private constructor(origin: string, client: APIRequestContext) {
    this.origin = origin;
    this.client = client;
  }

  /** Needs a mock server that uses HTTPS: start it with the argument `h2`. */
  static async create(port: string) {
    const checker = new SaveChecker(
      `https://town.test:${port}`,
      await request.newContext({ ignoreHTTPSErrors: true }),
    );
    await checker.launchBrowser();
    return checker;
  }

  async runScenario(scenario: Scenario): Promise<string | undefined> {
    const { form, opensAnotherRecord, changesAgain } = scenario;
    const unfinished = this.enteredTexts.find((it) => it.form === form && !it.isFinished);
    const isNew = !unfinished || (opensAnotherRecord && form.prepareRecord && !form.hasSingleDraft);
    const lastText = this.enteredTexts.at(-1);
    const isAgain =
      changesAgain && form.canChangeAgain && lastText?.form === form && lastText.reportedOutcome === 'saved';
    if (isAgain) {
      // Don't report this text as missing: the next save overwrites it.
      lastText.isReported = true;
      const phone = this.phones.get(form.account);
      if (phone) phone.keepsOpenScreen = true;
    }
    const entry = isNew ? await this.createText(form, isAgain ? lastText.record : undefined) : unfinished;
    return entry && this.sendText(entry, scenario);
  }

  async close(): Promise<string[]> {
    const found: (string | undefined)[] = [];
    for (const entry of this.enteredTexts)
      if (!entry.isFinished) found.push(await this.sendText(entry, { form: entry.form, taps: [{}] }));
    for (const entry of this.enteredTexts) found.push(await this.compareWithServer(entry));
    await this.browser?.close();
    return found.filter((it) => it !== undefined);
  }

  private async sendText(entry: EnteredText, scenario: Scenario) {
    this.current = { entry, keepsColleagueChange: scenario.keepsColleagueChange };
    entry.steps.push('---');
    await this.runStep(entry, () => this.runTaps(entry, scenario));
    return entry.isFinished ? this.compareWithServer(entry) : undefined;
  }

  private readonly callServer: CallServer = async (
    path,
    data,
    account = 'commissioner',
    method = data ? 'POST' : 'GET',
  ) => {
    const headers = { 'x-access-token': ACCOUNTS.find(({ name }) => name === account)!.token };
    const url = `${this.origin.replace('town.test', 'localhost')}/apiv1/${path}`;
    const reply = await this.client.fetch(url, { method, headers, data: data ? { data } : undefined });
    const { status, message, data: result } = await reply.json();
    if (status !== 200) throw new Error(`${path}: ${message}`);
    return result;
  };

  private async createText(form: TestForm, knownRecord?: unknown): Promise<EnteredText | undefined> {
    const n = SaveChecker.count++;
    const [number, otherNumber] = [2001, 5001].map((from) => ((from + 2 * n) / 100).toFixed(2));
    const [userText, colleagueText] = form.createTexts?.(number, otherNumber) ?? [number, otherNumber];
    const record = knownRecord ?? (await form.prepareRecord?.(this.callServer, number));
    if (form.prepareRecord && !record) return undefined;
    const formAndRecord = { form, record };
    const stateBefore = await this.readState(formAndRecord);
    const entry: EnteredText = {
      ...formAndRecord,
      userText,
      colleagueText,
      stateBefore,
      reportedOutcome: 'nothing',
      countBefore: 0,
      savedCount: 0,
      steps: [],
      problems: [],
    };
    entry.countBefore = form.prepareRecord ? await this.countStored(entry, userText) : 0;
    this.enteredTexts.push(entry);
    return entry;
  }

  private async runTaps(
    entry: EnteredText,
    {
      restartsApp,
      colleagueChange: theirs,
      addsExtraInput,
      discardsDraft,
      refusedReadStatus,
      failingListRequest,
      taps,
    }: Scenario,
  ) {
    const { form, steps } = entry;
    const phone = await this.getPhone(form.account);
    phone.steps = steps;
    phone.failingListRequest = failingListRequest;
    if (failingListRequest) steps.push(`${failingListRequest.route} ${failingListRequest.fault}`);
    await this.openForm(entry, phone);
    if (!entry.isTyped) {
      if (!form.needsRefill) await form.fill(phone.page, entry.userText, entry.record);
      if (addsExtraInput && form.extraInput) {
        await form.extraInput.add(phone.page, entry.record);
        entry.extraInputState = 'entered';
      }
      steps.push(`enters "${entry.userText}"${entry.extraInputState ? ' and more' : ''}`);
      entry.isTyped = true;
      // A form that needs a refill has no draft.
      if (!form.needsRefill) await phone.waitUntilStored();
      if (restartsApp) {
        steps.push('closes the app');
        await phone.start();
        await this.openForm(entry, phone);
      }
    }
    phone.refusedReadStatus = refusedReadStatus;
    if (refusedReadStatus) {
      entry.hadRefusedReads = true;
      steps.push(`each re-read is refused from now on: ${refusedReadStatus}`);
    }
    for (const [n, tap] of taps.entries()) {
      if (entry.isFinished) return;
      if (theirs?.beforeTap === n && !entry.colleagueChange)
        await this.changeAsColleague(entry, theirs.action);
      if (entry.extraInputState === 'entered' && n) {
        await form.extraInput!.remove(phone.page, entry.record);
        steps.push('takes out what was more');
        entry.extraInputState = 'taken out';
      }
      await this.tapSendButton(entry, phone, tap);
    }
    if (entry.isFinished) return;
    if (this.isClosedByColleague(entry)) entry.isFinished = true;
    else if (discardsDraft) await this.discardDraft(entry, phone);
  }

  /** Whether a colleague has closed or deleted the record. */
  private isClosedByColleague = ({ form, colleagueChange }: EnteredText) =>
    !!colleagueChange && !!form.colleagueClosings?.[colleagueChange.action];

  private async discardDraft(entry: EnteredText, phone: Phone) {
    await phone.leave();
    // If a modal was open, the first `leave()` has only closed that.
    if (!entry.isFinished) await phone.leave();
    if (!entry.isFinished) return;
    await entry.form.open(phone, entry.record);
    if (
      (await formContains(entry.form, phone.page, entry.userText)) &&
      !(await this.countStored(entry, entry.userText))
    )
      entry.problems.push(`"${entry.userText}" was discarded, and is back`);
  }

  private async tapSendButton(entry: EnteredText, phone: Phone, tap: Tap) {
    const { form } = entry;
    if (!['may be saved', 'theirs is kept'].includes(entry.reportedOutcome))
      entry.reportedOutcome = 'not saved';
    const isOpen = await phone.send(form.sendButton, tap);
    entry.savedCount += phone.savedCount;
    entry.hadRefusedReads ||= phone.hadRefusedReads;
    phone.hadRefusedReads = false;
    phone.savedCount = 0;
    const isDone = await this.readMessages(entry, phone);
    if (!isOpen) {
      if (!isDone && entry.reportedOutcome !== 'theirs is kept') entry.reportedOutcome = 'may be saved';
      await phone.start();
    }
    if (!tap.fault && !entry.isFinished && !entry.isSavedByUnknownUser && !this.isClosedByColleague(entry)) {
      entry.problems.push('nothing was in the way, and it is not saved');
      entry.isFinished = true;
    }
    if (entry.isFinished) return;
    if (this.isClosedByColleague(entry)) entry.isFinished = !(await phone.hasButton(form.sendButton));
    else if (!isOpen || phone.isLoggedOut()) await this.openForm(entry, phone);
  }

  /** Returns whether the user is finished with the text. */
  private async readMessages(entry: EnteredText, phone: Phone) {
    const { form } = entry;
    entry.wasAskedToCheck ||= phone.showedText(MESSAGE_PATTERNS.asksToCheck);
    if (phone.showedText(MESSAGE_PATTERNS.savedByUnknownUser)) entry.isSavedByUnknownUser = true;
    const isSeen = !phone.page.isClosed() && !phone.isLoggedOut();
    if (entry.reportedOutcome === 'theirs is kept')
      return (entry.isFinished =
        isSeen && !(phone.showedColour('danger') && (await phone.hasButton(form.sendButton))));
    const isShown = isSeen && (await form.findSaveConfirmation?.(phone.page).count());
    // If a form closes without a message, users believe that it is saved.
    const isGone = isSeen && !phone.messages.length && !(await phone.hasButton(form.sendButton));
    if (phone.showedColour('success') || phone.showedText(MESSAGE_PATTERNS.saved) || isShown || isGone)
      entry.reportedOutcome = 'saved';
    else if (phone.showedText(MESSAGE_PATTERNS.maybeSaved)) entry.reportedOutcome = 'may be saved';
    return (entry.isFinished = entry.reportedOutcome === 'saved');
  }

  /** Opens a form, and checks that its draft is still there. */
  private async openForm(entry: EnteredText, phone: Phone) {
    const { form, record, userText, steps, problems } = entry;
    steps.push('opens the form');
    phone.messages = [];
    try {
      await form.open(phone, record);
      if (form.needsRefill) await form.fill(phone.page, userText, record);
    } catch (error) {
      if (entry.reportedOutcome !== 'may be saved') throw error;
      entry.isFinished = true;
      return;
    }
    await phone.answerAlerts();
    // The app ignores taps on a screen that has only just opened.
    await phone.page.waitForTimeout(500);
    if (!entry.isTyped) return;
    if (entry.reportedOutcome === 'theirs is kept') {
      entry.isFinished = !(await formContains(entry.form, phone.page, entry.userText));
      return;
    }
    const isBack = phone.showedText(MESSAGE_PATTERNS.draftRestored);
    entry.wasAskedToCheck ||= phone.showedText(MESSAGE_PATTERNS.asksToCheck);
    if (entry.reportedOutcome === 'may be saved' && !isBack && (await this.countStored(entry, userText))) {
      entry.isFinished = true;
      return;
    }
    entry.isFinished =
      phone.showedColour('success') || !!(await form.findSaveConfirmation?.(phone.page).count());
    if (entry.isFinished) entry.reportedOutcome = 'saved';
    else if (form.needsRefill || (await formContains(entry.form, phone.page, entry.userText)))
      await form.extraInput?.refill?.(phone.page);
    else if (entry.reportedOutcome === 'may be saved' && (await this.isSaved(entry, phone)))
      entry.isFinished = true;
    else {
      problems.push(`"${userText}" is gone from its form`);
      // The user wouldn't send the form without it.
      entry.isFinished = true;
    }
  }

  private isSaved = async (entry: EnteredText, phone: Phone) =>
    !(await phone.hasButton(entry.form.sendButton)) || (await this.countStored(entry, entry.userText)) > 0;

  /** Changes the record as a colleague would. */
  private async changeAsColleague(entry: EnteredText, action: string) {
    const { form, record, colleagueText, userText } = entry;
    if (form.colleagueClosings?.[action] && (await this.countStored(entry, userText))) return;
    const stateBefore = await this.readState(entry);
    await { ...form.colleagueChanges, ...form.colleagueClosings }[action](
      this.callServer,
      record,
      colleagueText,
    );
    const stateAfter = await this.readState(entry);
    const newValues = Object.fromEntries(
      Object.entries(stateAfter).filter(([key, value]) => !isSame(value, stateBefore[key])),
    );
    entry.steps.push(`a colleague ${action}: ${JSON.stringify(newValues)}`);
    entry.colleagueChange = { action, newValues };
  }

  private async readState({ form, record }: Pick<EnteredText, 'form' | 'record'>): Promise<Values> {
    const state = form.readState
      ? await form.readState(this.callServer, record)
      : (await form.readRows!(this.callServer, record)).at(0);
    return state ? { ...state, isThere: true } : { isThere: false };
  }

  private async answerQuestion({ text, buttons }: Question) {
    const { entry } = this.current;
    const { form, userText, reportedOutcome } = entry;
    const keepsTheirs = this.current.keepsColleagueChange || reportedOutcome === 'theirs is kept';
    if (buttons.length < 2 || form.expectedQuestions?.test(text)) return buttons.at(-1);
    if (buttons.includes('Discard')) entry.isFinished = true;
    if (buttons.includes('Discard')) return 'Discard';
    const isThere = async () => (await this.countStored(entry, userText)) > 0;
    if (buttons.includes('No')) return (await isThere()) ? 'Yes' : 'No';
    if (buttons.some((it) => /^(Send again|Save another one)$/.test(it))) {
      if (!(await isThere())) return buttons.at(-1);
      // The text is saved already, so the user doesn't send it again.
      entry.isSavedByUnknownUser = true;
      return buttons[0];
    }
    // The first button keeps the colleague's change, the last one overwrites it.
    if (!entry.colleagueChange)
      entry.problems.push('the app takes for a colleague what nobody else has done');
    entry.storedCountWhenAsked = await this.countStored(entry, userText);
    if (keepsTheirs) entry.reportedOutcome = 'theirs is kept';
    else entry.overwritesColleague = true;
    return keepsTheirs ? buttons[0] : buttons.at(-1);
  }

  /** Returns how often the server has stored a text. */
  private async countStored(entry: EnteredText, text: string) {
    const { form, record } = entry;
    if (!form.readRows) return entry.savedCount + (this.phones.get(form.account)?.savedCount ?? 0);
    const rows = await form.readRows(this.callServer, record);
    return rows.filter((row) => JSON.stringify(row).includes(text)).length - entry.countBefore;
  }

  /** Compares what the app has said with what is stored. Returns what was wrong. */
  private async compareWithServer(entry: EnteredText): Promise<string | undefined> {
    const {
      form,
      reportedOutcome,
      userText,
      steps,
      problems,
      stateBefore,
      colleagueChange,
      overwritesColleague,
    } = entry;
    // If the server refuses reads, the app can't know that a colleague has closed the record.
    if (entry.isReported || (entry.hadRefusedReads && this.isClosedByColleague(entry))) return undefined;
    const storedCount = await this.countStored(entry, userText);
    const valid = { saved: [1], 'may be saved': [0, 1], 'theirs is kept': [entry.storedCountWhenAsked] }[
      reportedOutcome as string
    ] ?? [0];
    if (!valid.includes(storedCount))
      problems.push(`"${userText}" was told as "${reportedOutcome}" and is stored ${storedCount} times`);
    if (colleagueChange && !overwritesColleague && !entry.hadRefusedReads) {
      const latestState = await this.readState(entry);
      const isDifferent = (key: string) => !isSame(colleagueChange.newValues[key], stateBefore[key]);
      const lostKeys = Object.keys(colleagueChange.newValues).filter(
        (key) => isDifferent(key) && !isSame(latestState[key], colleagueChange.newValues[key]),
      );
      const why = reportedOutcome === 'theirs is kept' ? 'though it was to be kept' : 'without a question';
      if (this.isClosedByColleague(entry) && storedCount) lostKeys.push('all of it');
      if (lostKeys.length)
        problems.push(`what a colleague did (${colleagueChange.action}) is gone ${why}: ${lostKeys}`);
    }
    if (
      entry.extraInputState === 'taken out' &&
      reportedOutcome === 'saved' &&
      !entry.wasAskedToCheck &&
      (await form.extraInput!.isStored(this.callServer, entry.record))
    )
      problems.push('what was taken out again is stored');
    if (!problems.length) return undefined;
    entry.isReported = true;
    return `${form.name}: ${problems.join('; ')}\n  ${steps.join('\n  ')}`;
  }

  private async getPhone(account: AccountName) {
    const existingPhone = this.phones.get(account);
    const phone =
      existingPhone ??
      (await Phone.create(this.browser!, this.origin, account, (it) => this.answerQuestion(it)));
    this.phones.set(account, phone);
    return phone;
  }

  /** Starts a new browser. That deletes all drafts, so the test no longer expects them to be sent. */
  private async launchBrowser() {
    for (const entry of this.enteredTexts) if (!entry.isFinished) entry.isFinished = entry.isReported = true;
    this.phones.clear();
    await this.browser?.close();
    this.browser = await chromium.launch(PRODUCTION_OPTIONS.launchOptions);
  }

  /** Runs a step. Reports an error as the app's fault, but not a crash of the browser. */
  private async runStep(entry: EnteredText, step: () => Promise<unknown>) {
    try {
      await step();
    } catch (error) {
      entry.isFinished = true;
      const phone = this.phones.get(entry.form.account);
      if (!this.browser!.isConnected() || phone?.hasCrashed) {
        this.crashCount++;
        entry.isReported = true;
      } else {
        const path = `test-results/fuzz-${this.enteredTexts.indexOf(entry) + 1}.png`;
        await phone?.page.screenshot({ path }).catch(() => undefined);
        entry.problems.push(`can't go on, see ${path}: ${String(error).split('\n').slice(0, 4).join(' ')}`);
      }
      await phone?.start().catch(() => this.launchBrowser());
    }
  }
}
