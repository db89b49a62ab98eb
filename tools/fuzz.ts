/**
 * Sends random forms while things go wrong, and compares what the app says with what the server has stored. Run it
 * after `npm run build`:
 *
 * node tools/fuzz.ts [seed] [how many] [forms …]
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { APP } from '../e2e/test.ts';
import { FORMS } from './fuzz-forms.ts';
import type { TestForm } from './fuzz-forms.ts';
import { SaveChecker } from './fuzz-checker.ts';
import type { Sending } from './fuzz-checker.ts';
import { HOW } from './fuzz-phone.ts';
import type { Tap } from './fuzz-phone.ts';

const [seed = 7, count = 100] = process.argv.slice(2, 4).map(Number);
const only = process.argv.slice(4);
const forms = FORMS.filter(({ name }) => !only.length || only.includes(name));

let state = seed;
function random() {
  state = (state + 0x6d2b79f5) | 0;
  let it = Math.imul(state ^ (state >>> 15), 1 | state);
  it = (it + Math.imul(it ^ (it >>> 7), 61 | it)) ^ it;
  return ((it ^ (it >>> 14)) >>> 0) / 2 ** 32;
}
const pick = <T>(from: readonly T[]) => from[Math.floor(random() * from.length)];
const happens = (chance: number) => random() < chance;

let lastForm: TestForm | undefined;

/** Chooses at random what happens while one form is sent. */
function plan(): Sending {
  const form = (lastForm?.isChangedAgain && happens(0.4) && lastForm) || pick(forms);
  lastForm = form;
  const refuses = happens(0.15) ? pick([500, 403] as const) : undefined;
  const does = pick(Object.keys({ ...form.changes, ...form.ends }));
  return {
    form,
    isLeft: happens(0.3),
    // If the server refuses reads, the app can't see a colleague's change.
    theirs: happens(0.5) && does && !refuses ? { does, before: pick([0, 1]) } : undefined,
    keepsTheirs: happens(0.5),
    isAnother: happens(0.5),
    entersMore: happens(0.5),
    discards: happens(0.1),
    refuses,
    isSecond: happens(0.5),
    taps: [1, 2, 3].map((tap): Tap => ({
      at: pick(['save', 'save', 'save', 1, 2, 3]),
      how: happens(1 / tap) ? pick(HOW) : undefined,
      alone: happens(0.3),
      twice: happens(0.2),
    })),
  };
}

const server = spawn(process.execPath, ['mock-server/server.ts', '0', APP, 'h2'], {
  // Hides the server's errors: it reports every broken connection.
  stdio: ['ignore', 'pipe', 'ignore'],
});
const [greeting] = (await once(server.stdout, 'data')) as [Buffer];
const checker = await SaveChecker.of(/\d+/.exec(String(greeting))![0]);
const problems: string[] = [];
const report = (...found: (string | undefined)[]) => {
  for (const it of found) if (it && problems.push(it)) console.log(`\n${it}`);
};
for (let n = 0; n < count; n++) report(await checker.enter(plan()));
report(...(await checker.close()));

const { crashes, entries } = checker;
console.log(
  `\n${count} sendings from seed ${seed}: ${problems.length} of ${entries.length} entries disagree.`,
);
if (crashes) console.log(`The browser has crashed ${crashes} times; what was sent then isn't checked.`);
server.kill();
process.exit(problems.length ? 1 : 0);
