/**
 * Sends random forms while things go wrong, and compares what the app says with what the server has stored. Run it
 * after `npm run build`:
 *
 * node tools/fuzz.ts [seed] [how many] [forms …]
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { APP_FOLDER } from '../e2e/test.ts';
import { FORMS } from './fuzz-forms.ts';
import type { TestForm } from './fuzz-forms.ts';
import { SaveChecker } from './fuzz-checker.ts';
import type { Scenario } from './fuzz-checker.ts';
import { FAULT_NAMES } from './fuzz-phone.ts';
import type { Tap } from './fuzz-phone.ts';

const [seed = 7, count = 100] = process.argv.slice(2, 4).map(Number);
const selectedNames = process.argv.slice(4);
const forms = FORMS.filter(({ name }) => !selectedNames.length || selectedNames.includes(name));

let state = seed;
function random() {
  state = (state + 0x6d2b79f5) | 0;
  let it = Math.imul(state ^ (state >>> 15), 1 | state);
  it = (it + Math.imul(it ^ (it >>> 7), 61 | it)) ^ it;
  return ((it ^ (it >>> 14)) >>> 0) / 2 ** 32;
}
const pickRandom = <T>(values: readonly T[]) => values[Math.floor(random() * values.length)];
const happens = (chance: number) => random() < chance;

let lastForm: TestForm | undefined;

/** Chooses at random what happens while one form is sent. */
function planScenario(): Scenario {
  const form = (lastForm?.canChangeAgain && happens(0.4) && lastForm) || pickRandom(forms);
  lastForm = form;
  const refusedReadStatus = happens(0.15) ? pickRandom([500, 403] as const) : undefined;
  const action = pickRandom(Object.keys({ ...form.colleagueChanges, ...form.colleagueClosings }));
  return {
    form,
    restartsApp: happens(0.3),
    // If the server refuses reads, the app can't see a colleague's change.
    colleagueChange:
      happens(0.5) && action && !refusedReadStatus ? { action, beforeTap: pickRandom([0, 1]) } : undefined,
    keepsColleagueChange: happens(0.5),
    opensAnotherRecord: happens(0.5),
    addsExtraInput: happens(0.5),
    discardsDraft: happens(0.1),
    refusedReadStatus,
    changesAgain: happens(0.5),
    taps: [1, 2, 3].map((tap): Tap => ({
      failingRequest: pickRandom(['save', 'save', 'save', 1, 2, 3]),
      fault: happens(1 / tap) ? pickRandom(FAULT_NAMES) : undefined,
      failsUntilNextTap: happens(0.3),
      isDoubleTap: happens(0.2),
    })),
  };
}

const server = spawn(process.execPath, ['mock-server/server.ts', '0', APP_FOLDER, 'h2'], {
  // Hides the server's errors: it reports every broken connection.
  stdio: ['ignore', 'pipe', 'ignore'],
});
const [greeting] = (await once(server.stdout, 'data')) as [Buffer];
const checker = await SaveChecker.create(/\d+/.exec(String(greeting))![0]);
const problems: string[] = [];
const report = (...found: (string | undefined)[]) => {
  for (const it of found) if (it && problems.push(it)) console.log(`\n${it}`);
};
for (let n = 0; n < count; n++) report(await checker.runScenario(planScenario()));
report(...(await checker.close()));

const { crashCount, enteredTexts } = checker;
console.log(
  `\n${count} sendings from seed ${seed}: ${problems.length} of ${enteredTexts.length} entries disagree.`,
);
if (crashCount) console.log(`The browser has crashed ${crashCount} times; what was sent then isn't checked.`);
server.kill();
process.exit(problems.length ? 1 : 0);
