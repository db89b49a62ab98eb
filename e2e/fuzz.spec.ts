import { FORMS } from '../tools/fuzz-forms.ts';
import { SaveChecker } from '../tools/fuzz-checker.ts';
import type { Scenario } from '../tools/fuzz-checker.ts';
import { expect, test } from './test.ts';

test.use({ protocol: 'h2' });

const REPLY_LOST = { failingRequest: 'save', fault: 'is stored, its reply is lost' } as const;
const REQUEST_LOST = { failingRequest: 'save', fault: 'is lost' } as const;

/** What goes wrong while a user sends a form. The app must still say correctly whether it is saved. */
const CASES: Record<string, Omit<Scenario, 'form'> & { form: string }> = {
  'the server refuses': { form: 'dustbin', taps: [{ failingRequest: 'save', fault: 'is refused' }, {}] },
  'a request is lost': { form: 'dustbin', taps: [REQUEST_LOST, {}] },
  'a reply is lost': { form: 'dustbin', taps: [REPLY_LOST, {}] },
  'a colleague has changed the same value': {
    form: 'water test',
    colleagueChange: { action: 'writes other notes', beforeTap: 0 },
    taps: [{}],
  },
  "the user keeps a colleague's value": {
    form: 'water test',
    colleagueChange: { action: 'writes other notes', beforeTap: 0 },
    keepsColleagueChange: true,
    taps: [{}],
  },
  'a colleague has changed another value': {
    form: 'water test',
    colleagueChange: { action: 'measures again', beforeTap: 0 },
    taps: [{}],
  },
  'a colleague has closed the request': {
    form: 'closing of a request',
    colleagueChange: { action: 'closes it', beforeTap: 1 },
    taps: [REQUEST_LOST, {}],
  },
  'a colleague has deleted the record': {
    form: 'water test',
    colleagueChange: { action: 'deletes it', beforeTap: 1 },
    taps: [REQUEST_LOST, {}],
  },
  'the user removes a value that an earlier save has stored': {
    form: 'property with owners',
    addsExtraInput: true,
    taps: [{ ...REPLY_LOST, failsUntilNextTap: true }, {}],
  },
  'the app is closed while a new owner is being saved': {
    form: 'property with owners',
    restartsApp: true,
    addsExtraInput: true,
    colleagueChange: { action: 'corrects the address', beforeTap: 0 },
    taps: [
      { failingRequest: 'save', fault: 'is stored as the app is closed' },
      { ...REPLY_LOST, failsUntilNextTap: true },
      {},
    ],
  },
};

for (const [when, { form, ...sending }] of Object.entries(CASES))
  test(`the message after a save is true when ${when}`, async ({ server }) => {
    const checker = await SaveChecker.create(new URL(server).port);
    const wrong = await checker.runScenario({ form: FORMS.find(({ name }) => name === form)!, ...sending });
    expect([wrong, ...(await checker.close())].filter(Boolean)).toEqual([]);
  });
