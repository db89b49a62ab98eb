import { Values, pick } from './changes';
import { Decision, PendingChange, decideAddition, decideChange, hasChangeArrived } from './decide';
import type { Arrival, SentRequest } from './sent-request';
import type { SharedRecord } from './shared-record';

const SEEN = { name: 'Oak', price: 5, state: 'grows' };
const TREE: SharedRecord<Values> = {
  seenVersion: () => SEEN,
  reread: async () => SEEN,
  whyReadOnly: ({ state }) => (state === 'felled' ? 'It was felled.' : undefined),
  values: (row) => pick(row, Object.keys(SEEN)),
  numericKeys: () => ['price'],
  describe: (keys, values) => keys.map((key) => `${key} ${values[key]}`).join(', '),
};
const FELL = { action: { confirmLabel: 'Fell' }, newValues: { state: 'felled' } };
const DELETE = { action: { confirmLabel: 'Delete', question: 'Delete Oak?' }, newValues: null };

const sent = (to: SentRequest['changedValues'], more: Partial<SentRequest> = {}): SentRequest => ({
  rte: '',
  body: {},
  photos: [],
  changedValues: to,
  ...more,
});
/** The last save got no reply. `lost`: the form is unchanged since then; `corrected`: it has changed. */
const lost = (to: SentRequest['changedValues'], more?: Partial<SentRequest>) => ({
  earlierRequest: sent(to, more),
  isFormUnchanged: true,
});
const corrected = (to: SentRequest['changedValues'], more?: Partial<SentRequest>) => ({
  earlierRequest: sent(to, more),
  isFormUnchanged: false,
});

function inWords(decision: Decision | undefined): string {
  if (!decision) return 'nothing';
  if (decision.kind === 'asked') {
    const [header, text, , , removes] = decision.question;
    return `${header}${removes ? '!' : ''}: ${text.replace(/\s+/g, ' ')} ? ${inWords(decision.yes)} : ${inWords(decision.no)}`;
  }
  if ('reason' in decision) return decision.reason;
  if (!('values' in decision)) return decision.kind;
  return `${decision.kind} ${Object.values(decision.values).join(' ')}`;
}

it.each<[string, Partial<PendingChange>, Values | null | undefined, string]>([
  // Second column: the user's changes. Third column: a colleague's.
  ['sends the changed value', { newValues: { price: 7 } }, {}, 'sent Oak 7 grows'],
  [
    "keeps a colleague's change of another value",
    { newValues: { price: 7 } },
    { name: 'Elm' },
    'sent Elm 7 grows',
  ],
  [
    'asks the user when a colleague has changed the same value',
    { newValues: { price: 7 } },
    { price: 9 },
    'A colleague has changed this, too: Theirs: price 9 Yours: price 7 ? sent Oak 7 grows : theirs Oak 9 grows',
  ],
  [
    "sends the other changes when the user keeps a colleague's value",
    { newValues: { price: 7, name: 'Ash' } },
    { price: 9 },
    'A colleague has changed this, too: Theirs: price 9 Yours: price 7 ? sent Ash 7 grows : sent Ash 9 grows',
  ],
  [
    'asks the user when they have retyped a value that a colleague has changed',
    { newValues: { price: 5 }, typedKeys: ['price'] },
    { price: 9 },
    'A colleague has changed this, too: Theirs: price 9 Yours: price 5 ?',
  ],
  [
    'treats the texts 4.1 and 4.10 as different',
    { seenValues: { ...SEEN, name: '4.1' }, newValues: { name: '4.2' } },
    { name: '4.10' },
    'A colleague has changed this, too: Theirs: name 4.10 Yours: name 4.2',
  ],
  [
    'treats the numbers 4.5 and 4.50 as equal',
    { seenValues: { ...SEEN, price: '4.5' }, newValues: { price: '7' } },
    { price: '4.50' },
    'sent Oak 7 grows',
  ],
  [
    'sends without a question when a colleague has entered the same value',
    { newValues: { price: 7 } },
    { price: 7 },
    'sent Oak 7 grows',
  ],
  [
    'sends nothing when the record is read-only',
    { newValues: { price: 7 } },
    { state: 'felled' },
    'It was felled.',
  ],
  ['sends nothing when the record is deleted', { newValues: { price: 7 } }, null, 'This is already deleted.'],
  ['sends nothing when the record cannot be read', { newValues: { price: 7 } }, undefined, 'unread'],

  ['sends a one-time action without a question', FELL, {}, 'sent Oak 5 felled'],
  [
    'asks before a one-time action when a colleague has changed the same value',
    FELL,
    { state: 'ill' },
    'Fell: state ill ? sent Oak 5 felled',
  ],
  [
    'marks the question as destructive when the action removes something',
    { ...FELL, action: { confirmLabel: 'Fell', question: 'Fell Oak?', isDestructive: true } },
    {},
    'Fell!: Fell Oak? ? sent Oak 5 felled',
  ],
  ['asks before deleting a record', DELETE, {}, 'Delete!: Delete Oak? ? sent Oak 5 grows'],
  [
    "lists a colleague's changes in the question before deleting",
    DELETE,
    { price: 9 },
    'Delete!: Delete Oak? This has changed: price 9',
  ],

  // The user saves again, because no reply came the first time.
  [
    'treats the last save as arrived when the record has the new value',
    { newValues: { price: 7 }, ...lost({ price: 7 }) },
    { price: 7 },
    'arrived',
  ],
  [
    'treats the tags 0480013 and 480013 as different after a lost reply',
    { newValues: { name: '0480013' }, ...lost({ name: '0480013' }) },
    { name: '480013' },
    'A colleague has changed this, too: Theirs: name 480013 Yours: name 0480013',
  ],
  [
    'sends the change again when the last save has not arrived',
    { newValues: { price: 7 }, ...lost({ price: 7 }) },
    {},
    'sent Oak 7 grows',
  ],
  [
    'sends a correction when the last save has arrived',
    { newValues: { price: 8 }, ...corrected({ price: 7 }) },
    { price: 7 },
    'sent Oak 8',
  ],
  [
    'sends the original value when the user has changed it back after a save that has arrived',
    { newValues: { price: 5 }, ...corrected({ price: 7 }) },
    { price: 7 },
    'sent Oak 5',
  ],
  [
    'treats the last save as arrived when the screen already shows the new value',
    { seenValues: { ...SEEN, price: 7 }, newValues: { price: 7 }, ...lost({ price: 7 }) },
    { price: 7 },
    'arrived',
  ],
  [
    'sends the original value again when the save that restored it got no reply',
    { newValues: { price: 5 }, ...lost({ price: 5 }, { valuesOfEarlierTries: { price: 7 } }) },
    { price: 7 },
    'sent Oak 5',
  ],
  [
    'sends the value of an earlier try again when a later try has replaced it',
    {
      seenValues: { ...SEEN, price: 7 },
      newValues: { price: 7 },
      ...corrected({ price: 8 }, { valuesOfEarlierTries: { price: 7 } }),
    },
    { price: 8 },
    'sent Oak 7 grows',
  ],
  [
    'treats the save of an unchanged form as arrived when the record has all values of the form',
    { newValues: SEEN, ...lost(SEEN) },
    {},
    'arrived',
  ],
  ['treats a deletion as arrived when the record is deleted', { ...DELETE, ...lost(null) }, null, 'arrived'],
  [
    'refuses a correction when the last save has made the record read-only',
    { ...FELL, newValues: { state: 'felled', remark: 'ill' }, ...corrected({ state: 'felled' }) },
    { state: 'felled' },
    "Your earlier entry was saved. What you changed after that can't be saved any more.",
  ],
  [
    'sends nothing when the record is read-only and the action may be done already',
    { ...FELL, newValues: { state: 'felled', remark: 'ill' }, ...lost({ state: 'felled', remark: 'ill' }) },
    { state: 'felled' },
    'name Oak, price 5, state felled. This may be done already, by you or by a colleague.',
  ],
  [
    'sends nothing when the record can be changed and the action may be done already',
    { ...FELL, newValues: { state: 'ill', remark: 'dry' }, ...lost({ state: 'ill', remark: 'dry' }) },
    { state: 'ill' },
    'name Oak, price 5, state ill. This may be done already, by you or by a colleague.',
  ],
  [
    'refuses a corrected action when the first one may have arrived',
    {
      ...FELL,
      newValues: { state: 'felled', remark: 'old' },
      ...corrected({ state: 'felled', remark: 'ill' }),
    },
    { state: 'felled' },
    'name Oak, price 5, state felled. This may be done already, by you or by a colleague.',
  ],
  [
    'sends the whole change again when the record shows only a part of it',
    { newValues: { price: 7, remark: 'ill' }, ...lost({ price: 7, remark: 'ill' }) },
    { price: 7 },
    'sent Oak 7 grows',
  ],
  [
    'asks before repeating an action when the record does not show whether it was done',
    { action: FELL.action, newValues: { remark: 'ill' }, ...lost({ remark: 'ill' }) },
    {},
    'Send it again?: An earlier try may have arrived. ? sent Oak 5 grows',
  ],

  [
    'sends the change when the server refuses the re-read',
    { newValues: { price: 7 }, isRereadRefused: true },
    {},
    'sent Oak 7 grows',
  ],
  [
    'asks before sending again when the server refuses the re-read',
    { newValues: { price: 7 }, isRereadRefused: true, ...lost({ price: 7 }) },
    {},
    'Send it again?: An earlier try may have arrived. ? sent Oak 7 grows',
  ],
  [
    'asks before sending again when the record matches the last save only in an empty value',
    {
      ...{ action: FELL.action, newValues: { state: 'felled', name: '' }, isRereadRefused: true },
      ...{ seenValues: { ...SEEN, name: '' }, ...lost({ state: 'felled', name: '' }) },
    },
    { name: '' },
    'Send it again?',
  ],

  // The screen still shows the tree from before the user's last save.
  [
    "overwrites the user's own last save without a question",
    { newValues: { price: 8 }, savedValues: { olderValues: [SEEN], newValues: { price: 7 } } },
    { price: 7 },
    'sent Oak 8 grows',
  ],
  [
    "overwrites the user's own last save without a question when the list still shows an older value",
    {
      seenValues: { ...SEEN, price: 6 },
      newValues: { price: 8 },
      savedValues: { olderValues: [SEEN, { price: 6 }, SEEN], newValues: { price: 7 } },
    },
    { price: 7 },
    'sent Oak 8 grows',
  ],
  [
    "asks the user when the screen has shown a colleague's value since the user's last save",
    {
      seenValues: { ...SEEN, price: 9 },
      newValues: { price: 8 },
      savedValues: { olderValues: [SEEN], newValues: { price: 7 } },
    },
    { price: 7 },
    'A colleague has changed this, too: Theirs: price 7 Yours: price 8 ?',
  ],
])('decideChange() %s', (_, pending, now, expected) => {
  const decision = decideChange(TREE, now && { ...SEEN, ...now }, {
    seenValues: SEEN,
    newValues: {},
    typedKeys: undefined,
    ...pending,
  });
  expect(inWords(decision).slice(0, expected.length)).toBe(expected);
});

const PLACED = { photo: 'a.jpg', lat: 1, name: 'Oak' };
const PHOTO_OF: SharedRecord<Values> = { ...TREE, values: (row) => row, valueGroups: [['photo', 'lat']] };

it.each<[string, Partial<PendingChange>, Values, string]>([
  [
    'sends a new photo with its location',
    { newValues: { photo: 'b.jpg', lat: 2 } },
    { name: 'Elm' },
    'sent b.jpg 2 Elm',
  ],
  [
    'sends the user\'s photo without the colleague\'s location when the user chooses "Save mine"',
    { newValues: { photo: 'b.jpg', lat: 3 }, typedKeys: ['photo'] },
    { photo: 'c.jpg', lat: 3 },
    'A colleague has changed this, too: Theirs: photo c.jpg, lat 3 Yours: photo b.jpg, lat 1 ? sent b.jpg 1 Oak : theirs',
  ],
  [
    'shows only the photo in the question when the location is the same',
    { newValues: { photo: 'b.jpg' }, typedKeys: ['photo'] },
    { photo: 'c.jpg' },
    'A colleague has changed this, too: Theirs: photo c.jpg Yours: photo b.jpg ?',
  ],
  [
    "keeps a colleague's photo with its location when the user has changed another value",
    { newValues: { name: 'Elm', lat: 3 }, typedKeys: ['name'] },
    { photo: 'c.jpg', lat: 3 },
    'sent c.jpg 3 Elm',
  ],
])('decideChange() %s', (_, pending, now, expected) => {
  const decision = decideChange(
    PHOTO_OF,
    { ...PLACED, ...now },
    { seenValues: PLACED, newValues: {}, ...pending },
  );
  expect(inWords(decision).slice(0, expected.length)).toBe(expected);
});

/** What the phone stores with a request, to check later whether it has arrived. */
it.each<[string, Partial<PendingChange>, Values, Partial<Decision>]>([
  [
    'only the changed values',
    { newValues: { ...SEEN, price: 7 } },
    { name: 'Elm' },
    { changedValues: { price: 7 } },
  ],
  ['all values when the form is saved unchanged', { newValues: SEEN }, {}, { changedValues: SEEN }],
  [
    "the user's value when a colleague has entered the same value",
    { ...FELL, newValues: { state: 'ill' } },
    { state: 'ill' },
    { changedValues: { state: 'ill' } },
  ],
  [
    'no changed values when the action changes nothing',
    { ...FELL, newValues: { state: 'grows' } },
    {},
    { changedValues: {} },
  ],
  [
    'a notice when an earlier try has stored a value that the form no longer has',
    { newValues: { name: 'Elm' }, ...corrected({ price: 7 }) },
    { price: 7 },
    {
      valuesOfEarlierTries: { price: 7 },
      noticeAfterSave: 'price 7. An earlier try has saved this, too. Please check it.',
    },
  ],
  [
    'the notice of the earlier request when the user has not read it yet',
    { newValues: { price: 8 }, ...corrected({ price: 7 }, { noticeAfterSave: 'name Elm.' }) },
    { price: 7 },
    { valuesOfEarlierTries: { price: 7 }, noticeAfterSave: 'name Elm.' },
  ],
])('decideChange() returns %s', (_, pending, now, expected) => {
  expect(
    decideChange(TREE, { ...SEEN, ...now }, { seenValues: SEEN, newValues: {}, ...pending }),
  ).toMatchObject(expected);
});

it('decideChange() leaves out changed values that the user gives up with "Keep theirs"', () => {
  const to = { price: 7, name: 'Ash' };
  const { yes, no } = decideChange(
    TREE,
    { ...SEEN, price: 9 },
    { seenValues: SEEN, newValues: to },
  ) as Extract<Decision, { kind: 'asked' }>;
  const shown = [yes, no].map(
    (it) => it && 'changedValues' in it && [it.changedValues, it.theirValues?.['price']],
  );
  expect(shown).toEqual([
    [to, 9],
    [{ name: 'Ash' }, undefined],
  ]);
});

it.each<[string, Arrival, isAsSent: boolean, Values | null | undefined, string, another?: boolean]>([
  ['sends the record', false, false, {}, 'sent'],
  [
    'sends nothing when the parent record is deleted',
    false,
    false,
    null,
    'What this belongs to was deleted.',
  ],
  ['sends nothing when the parent record is read-only', false, false, { state: 'felled' }, 'It was felled.'],
  ['sends nothing when the parent record cannot be read', false, false, undefined, 'unread'],
  [
    'sends nothing when the last save has arrived and the form is unchanged since then',
    { data: 1 },
    true,
    {},
    'arrived',
  ],
  ['asks before sending again when the last save may have arrived', undefined, true, {}, 'Send it again?'],
  [
    'asks before adding a second record when the form has changed since the last save',
    { data: 1 },
    false,
    {},
    'Saved already',
  ],
  [
    'sends a correction without a question when it adds no second record',
    { data: 1 },
    false,
    {},
    'sent',
    false,
  ],
  [
    'refuses a correction when the parent record has become read-only',
    { data: 1 },
    false,
    { state: 'felled' },
    'Your earlier entry was saved.',
  ],
])('decideAddition() %s', (_, found, isAsSent, row, expected, another = true) => {
  const decision = decideAddition(TREE, row, {
    arrival: found,
    isFormUnchanged: isAsSent,
    addsSecondRecord: another,
  });
  expect(inWords(decision).slice(0, expected.length)).toBe(expected);
});

const PHOTO = [{ base64: 'data:image/jpeg;base64,AA', fl_name: '' }];
const AT_SERVER = [{ base64: '/uploads/9.jpg', fl_name: '' }];

it.each<[string, Values, SentRequest['changedValues'], boolean | undefined, photos?: string[]]>([
  [
    'the record has the photo and its reading',
    { photo: AT_SERVER, pH: 7.1 },
    { photo: PHOTO, pH: 7.1 },
    true,
  ],
  [
    'the record has a photo without the reading',
    { photo: AT_SERVER, pH: '' },
    { photo: PHOTO, pH: 7.1 },
    false,
  ],
  ['only a photo was sent and the record has one', { photo: AT_SERVER, pH: '' }, { photo: PHOTO }, true],
  ['no value was changed', { photo: AT_SERVER }, {}, undefined],
  [
    'the record has the address of the sent photo',
    { photo: '/7.jpg' },
    { photo: '/7.jpg', note: 'x' },
    true,
    ['/7.jpg'],
  ],
])('hasChangeArrived() returns $3 when %s', (_, now, to, expected, photos) => {
  expect(hasChangeArrived({ values: (row: Values) => row }, now, sent(to, photos && { photos }))).toBe(
    expected,
  );
});
