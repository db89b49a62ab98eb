// Sends forms while replies are lost, sessions end, colleagues are quicker and the app is closed, and compares what the
// app has said with what the server holds. After `npm run build`: node tools/books.ts [seed] [how many] [forms …]
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { chromium, request } from '@playwright/test';
import type { Page } from '@playwright/test';
import type { AccountName } from '../e2e/session.ts';
import { APP, AS_SERVED } from '../e2e/test.ts';
import { ACCOUNTS } from '../sandbox/accounts.ts';
import { FORMS } from './books-forms.ts';
import type { Ask, BookForm } from './books-forms.ts';
import { HOW, Phone } from './books-phone.ts';

const [seed = 7, count = 100] = process.argv.slice(2, 4).map(Number);
const only = process.argv.slice(4);
const forms = FORMS.filter(({ name }) => !only.length || only.includes(name));

/** The same draws for the same seed. */
let state = seed;
function random() {
  state = (state + 0x6d2b79f5) | 0;
  let it = Math.imul(state ^ (state >>> 15), 1 | state);
  it = (it + Math.imul(it ^ (it >>> 7), 61 | it)) ^ it;
  return ((it ^ (it >>> 14)) >>> 0) / 2 ** 32;
}
const drawn = <T>(from: readonly T[]) => from[Math.floor(random() * from.length)];

/** All that chance decides about a sending. */
const plan = () => ({
  form: drawn(forms),
  /** whether the app is closed while the form is half filled */
  isLeft: random() < 0.3,
  /** whether a colleague enters something in the same place meanwhile */
  isChanged: random() < 0.4,
  answer: drawn(['Save mine', 'Keep theirs']),
  taps: [1, 2, 3].map((tap) => ({
    at: drawn([1, 1, 1, 2, 2, 3, 4]),
    how: random() < 1 / tap ? drawn(HOW) : undefined,
  })),
});

/** A text on its way into the books. */
interface Entry {
  form: BookForm;
  mine: string;
  theirs: string;
  record: unknown;
  /** what the user has been told of it last */
  told: 'nothing' | 'saved' | 'not saved' | 'may be saved' | 'theirs is kept';
  /** whether a colleague has changed the record, and the user was asked about that */
  isChanged?: boolean;
  isAsked?: boolean;
  steps: string[];
  faults: string[];
  isReported?: boolean;
}

const server = spawn(process.execPath, ['sandbox/server.ts', '0', APP, 'h2'], {
  // It tells of each connection that breaks.
  stdio: ['ignore', 'pipe', 'ignore'],
});
const [greeting] = (await once(server.stdout, 'data')) as [Buffer];
const port = /\d+/.exec(String(greeting))![0];
const office = await request.newContext({ ignoreHTTPSErrors: true });
const ask: Ask = async (path, data, by = 'commissioner') => {
  const headers = { 'x-access-token': ACCOUNTS.find(({ name }) => name === by)!.token };
  const url = `https://localhost:${port}/apiv1/${path}`;
  const reply = await (data ? office.post(url, { headers, data: { data } }) : office.get(url, { headers }));
  const { status, message, data: found } = await reply.json();
  if (status !== 200) throw new Error(`${path}: ${message}`);
  return found;
};
const rowsWith = async ({ form, record }: Entry, text: string) =>
  (await form.rows(ask, record)).filter((row) => JSON.stringify(row).includes(text)).length;

const browser = await chromium.launch(AS_SERVED.launchOptions);
const phones = new Map<AccountName, Phone>();
/** What is being sent, and how the user decides where a colleague was quicker. */
let now: { entry: Entry; answer: string };

async function answer(question: string) {
  const { entry, answer } = now;
  if (/^A colleague has changed this/.test(question)) {
    entry.isAsked = true;
    if (answer === 'Keep theirs') entry.told = 'theirs is kept';
    return answer;
  }
  const isThere = async () => (await rowsWith(entry, entry.mine)) > 0;
  if (/^No reply came/.test(question)) return (await isThere()) ? 'Yes' : 'No';
  if (/^Send it again/.test(question)) return (await isThere()) ? 'Cancel' : 'Send again';
  return undefined;
}

async function phoneOf(account: AccountName) {
  const known = phones.get(account);
  const phone = known ?? (await Phone.of(browser, `https://town.test:${port}`, account, answer));
  phones.set(account, phone);
  return phone;
}

/** Whether the open form still has what was entered. */
const holds = async (page: Page, { form, mine }: Entry) =>
  form.shown
    ? (await form.shown(page).count()) > 0
    : page.evaluate(
        (text) =>
          [...document.querySelectorAll('input, textarea')].some((it) => 'value' in it && it.value === text),
        mine,
      );

/** Takes in what the app has said of an entry; whether that is saved. */
async function isSaved(entry: Entry, { heard, page }: Phone) {
  const { told, form } = entry;
  if (told === 'theirs is kept') return true;
  const isShown = !page.isClosed() && (await form.proof?.(page).count());
  if (isShown || heard.some((it) => form.done.test(it) || it === 'What you entered last was saved.'))
    entry.told = 'saved';
  else if (heard.some((it) => it.includes('may have been saved'))) entry.told = 'may be saved';
  return entry.told === 'saved';
}

/** Opens the form of an entry. What was typed must be there, unless it turns out to be saved. */
async function open(entry: Entry, phone: Phone, isBegun = true) {
  entry.steps.push('opens the form');
  phone.heard = [];
  await entry.form.open(phone, entry.record);
  await phone.talk();
  // What opens takes no tap at once.
  await phone.page.waitForTimeout(500);
  if (!isBegun || (await isSaved(entry, phone))) return;
  if (!(await holds(phone.page, entry))) entry.faults.push(`"${entry.mine}" is gone from its form`);
}

async function send(entry: Entry, { isLeft, isChanged, taps }: ReturnType<typeof plan>) {
  const { form, record, theirs, steps } = entry;
  const phone = await phoneOf(form.by);
  phone.steps = steps;
  const isNew = entry.told === 'nothing';
  await open(entry, phone, !isNew);
  if (isNew) {
    await form.fill(phone.page, entry.mine);
    steps.push(`enters "${entry.mine}"`);
    await phone.page.waitForTimeout(300);
    if (isLeft) {
      steps.push('closes the app');
      await phone.start();
    }
    if (isChanged && form.change) {
      steps.push(`a colleague enters "${theirs}"`);
      await form.change(ask, record, theirs);
      entry.isChanged = true;
    }
    if (isLeft) await open(entry, phone);
  }
  for (const fault of taps) {
    if (entry.told === 'saved' || entry.told === 'theirs is kept') return;
    entry.told = 'not saved';
    const isOpen = await phone.send(form.send, fault);
    if (await isSaved(entry, phone)) return isOpen || phone.start();
    if (!isOpen) {
      entry.told = 'may be saved';
      await phone.start();
    }
    if (!isOpen || phone.isOut()) await open(entry, phone);
  }
}

let wrong = 0;

/** Compares the books with what the user knows, and prints what doesn't agree, once. */
async function compare(entry: Entry) {
  const { form, told, mine, theirs, steps, faults, isChanged, isAsked } = entry;
  if (entry.isReported) return;
  const stored = await rowsWith(entry, mine);
  const isRight = told === 'saved' ? stored === 1 : told === 'may be saved' ? stored < 2 : !stored;
  if (!isRight) faults.push(`"${mine}" was told as "${told}" and is stored ${stored} times`);
  if (isChanged && !isAsked && !(await rowsWith(entry, theirs)))
    faults.push(`a colleague's "${theirs}" went without a question`);
  if (!faults.length) return;
  entry.isReported = true;
  wrong++;
  console.log(`\n${form.name}: ${faults.join('; ')}\n  ${steps.join('\n  ')}`);
}

const entries: Entry[] = [];
/** What isn't saved yet, by its form: that one goes on when the form is opened next. */
const waiting = new Map<BookForm, Entry>();

async function begin(form: BookForm, n: number) {
  const [text, other] = [20.01, 50.01].map((from) => (from + n / 50).toFixed(2));
  const [mine, theirs] = form.words ?? [text, other];
  const record = await form.make?.(ask, text);
  const entry: Entry = { form, mine, theirs, record, told: 'nothing', steps: [], faults: [] };
  entries.push(entry);
  return entry;
}

/** Whatever keeps the user from going on is a fault, too. */
async function attempt(entry: Entry, work: () => Promise<unknown>) {
  try {
    await work();
  } catch (error) {
    const phone = phones.get(entry.form.by);
    const path = `test-results/books-${seed}-${entries.indexOf(entry) + 1}.png`;
    await phone?.page.screenshot({ path }).catch(() => undefined);
    entry.faults.push(`can't go on, see ${path}: ${String(error).split('\n').slice(0, 4).join(' ')}`);
    await phone?.start().catch(() => undefined);
  }
}

for (let n = 0; n < count; n++) {
  const chance = plan();
  const { form, answer } = chance;
  const entry = waiting.get(form) ?? (await begin(form, n));
  now = { entry, answer };
  entry.steps.push(`Sending ${n + 1}`);
  await attempt(entry, () => send(entry, chance));
  const isOver = ['saved', 'theirs is kept'].includes(entry.told) || entry.faults.length;
  if (isOver) waiting.delete(form);
  else waiting.set(form, entry);
  if (isOver) await compare(entry);
}
for (const entry of waiting.values()) {
  now = { entry, answer: 'Save mine' };
  await attempt(entry, async () => open(entry, await phoneOf(entry.form.by)));
}

// Something may have arrived late, or gone over it since.
for (const entry of entries) await compare(entry);
console.log(`\n${count} sendings from seed ${seed}: ${wrong} of ${entries.length} entries disagree.`);
await browser.close();
server.kill();
process.exit(wrong ? 1 : 0);
