import { FORMS } from '../tools/fuzz-forms.ts';
import { SaveChecker } from '../tools/fuzz-checker.ts';
import type { Sending } from '../tools/fuzz-checker.ts';
import { expect, test } from './test.ts';

test.use({ protocol: 'h2' });

const REPLY_LOST = { at: 'save', how: 'is stored, its reply is lost' } as const;
const REQUEST_LOST = { at: 'save', how: 'is lost' } as const;

/** What goes wrong while a user sends a form. The app must still say correctly whether it is saved. */
const CASES: Record<string, Omit<Sending, 'form'> & { form: string }> = {
  'the server refuses': { form: 'dustbin', taps: [{ at: 'save', how: 'is refused' }, {}] },
  'a request is lost': { form: 'dustbin', taps: [REQUEST_LOST, {}] },
  'a reply is lost': { form: 'dustbin', taps: [REPLY_LOST, {}] },
  'a colleague has changed the same value': {
    form: 'water test',
    theirs: { does: 'writes other notes', before: 0 },
    taps: [{}],
  },
  "the user keeps a colleague's value": {
    form: 'water test',
    theirs: { does: 'writes other notes', before: 0 },
    keepsTheirs: true,
    taps: [{}],
  },
  'a colleague has changed another value': {
    form: 'water test',
    theirs: { does: 'measures again', before: 0 },
    taps: [{}],
  },
  'a colleague has closed the request': {
    form: 'closing of a request',
    theirs: { does: 'closes it', before: 1 },
    taps: [REQUEST_LOST, {}],
  },
  'a colleague has deleted the record': {
    form: 'water test',
    theirs: { does: 'deletes it', before: 1 },
    taps: [REQUEST_LOST, {}],
  },
  'the user removes a value that an earlier save has stored': {
    form: 'property with owners',
    entersMore: true,
    taps: [{ ...REPLY_LOST, alone: true }, {}],
  },
  'the app is closed while a new owner is being saved': {
    form: 'property with owners',
    isLeft: true,
    entersMore: true,
    theirs: { does: 'corrects the address', before: 0 },
    taps: [{ at: 'save', how: 'is stored as the app is closed' }, { ...REPLY_LOST, alone: true }, {}],
  },
};

for (const [when, { form, ...sending }] of Object.entries(CASES))
  test(`the message after a save is true when ${when}`, async ({ server }) => {
    const checker = await SaveChecker.of(new URL(server).port);
    const wrong = await checker.enter({ form: FORMS.find(({ name }) => name === form)!, ...sending });
    expect([wrong, ...(await checker.close())].filter(Boolean)).toEqual([]);
  });
