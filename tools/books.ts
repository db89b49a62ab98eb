// Sends forms while replies are lost, sessions end, colleagues are quicker and the app is closed, and compares what the
// app has said with what the server holds. After `npm run build`: node tools/books.ts [seed] [how many] [forms …]
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { APP } from '../e2e/test.ts';
import { FORMS } from './books-forms.ts';
import type { BookForm } from './books-forms.ts';
import { Books } from './books-keeper.ts';
import type { Sending } from './books-keeper.ts';
import { HOW } from './books-phone.ts';
import type { Tap } from './books-phone.ts';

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
const isDrawn = (chance: number) => random() < chance;

/** What was sent last: now and then it is changed again right after that. */
let last: BookForm | undefined;

/** All that chance decides about a sending. Half of what goes wrong hits the save itself. */
function plan(): Sending {
  const form = (last?.isChangedAgain && isDrawn(0.4) && last) || drawn(forms);
  last = form;
  const refuses = isDrawn(0.15) ? drawn([500, 403] as const) : undefined;
  const does = drawn(Object.keys({ ...form.changes, ...form.ends }));
  return {
    form,
    isLeft: isDrawn(0.3),
    // What a colleague does can't be seen then.
    theirs: isDrawn(0.5) && does && !refuses ? { does, before: drawn([0, 1]) } : undefined,
    keepsTheirs: isDrawn(0.5),
    isAnother: isDrawn(0.5),
    entersMore: isDrawn(0.5),
    discards: isDrawn(0.1),
    refuses,
    isSecond: isDrawn(0.5),
    taps: [1, 2, 3].map((tap): Tap => ({
      at: drawn(['save', 'save', 'save', 1, 2, 3]),
      how: isDrawn(1 / tap) ? drawn(HOW) : undefined,
      alone: isDrawn(0.3),
      twice: isDrawn(0.2),
    })),
  };
}

const server = spawn(process.execPath, ['sandbox/server.ts', '0', APP, 'h2'], {
  // It tells of each connection that breaks.
  stdio: ['ignore', 'pipe', 'ignore'],
});
const [greeting] = (await once(server.stdout, 'data')) as [Buffer];
const books = await Books.of(/\d+/.exec(String(greeting))![0]);
const wrong: string[] = [];
const tell = (...found: (string | undefined)[]) => {
  for (const it of found) if (it && wrong.push(it)) console.log(`\n${it}`);
};
for (let n = 0; n < count; n++) tell(await books.enter(plan()));
tell(...(await books.close()));

const { crashes, entries } = books;
console.log(`\n${count} sendings from seed ${seed}: ${wrong.length} of ${entries.length} entries disagree.`);
if (crashes) console.log(`The browser has crashed ${crashes} times; what was sent then isn't judged.`);
server.kill();
process.exit(wrong.length ? 1 : 0);
