import { Values, pick } from './changes';
import { Decision, PendingChange, decideAddition, decideChange, isApplied } from './decide';
import type { Arrival, SentRequest } from './sent-request';
import type { SharedRecord } from './shared-record';

const SEEN = { name: 'Oak', price: 5, state: 'grows' };
const TREE: SharedRecord<Values> = {
  seenVersion: () => SEEN,
  read: async () => SEEN,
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
  isUnchangedSince: true,
});
const corrected = (to: SentRequest['changedValues'], more?: Partial<SentRequest>) => ({
  earlierRequest: sent(to, more),
  isUnchangedSince: false,
});

function inWords(decision: Decision | undefined): string {
  if (!decision) return 'nothing';
  if (decision.is === 'asked') {
    const [header, text, , , removes] = decision.question;
    return `${header}${removes ? '!' : ''}: ${text.replace(/\s+/g, ' ')} ? ${inWords(decision.yes)} : ${inWords(decision.no)}`;
  }
  if ('why' in decision) return decision.why;
  if (!('values' in decision)) return decision.is;
  return `${decision.is} ${Object.values(decision.values).join(' ')}`;
}

it.each<[string, Partial<PendingChange>, Values | null | undefined, string]>([
  // Second column: the user's changes. Third column: a colleague's.
  ['is sent', { newValues: { price: 7 } }, {}, 'sent Oak 7 grows'],
  [
    'leaves what a colleague has changed beside it',
    { newValues: { price: 7 } },
    { name: 'Elm' },
    'sent Elm 7 grows',
  ],
  [
    'asks where a colleague has changed the same',
    { newValues: { price: 7 } },
    { price: 9 },
    'A colleague has changed this, too: Theirs: price 9 Yours: price 7 ? sent Oak 7 grows : theirs Oak 9 grows',
  ],
  [
    'sends the rest where theirs is kept',
    { newValues: { price: 7, name: 'Ash' } },
    { price: 9 },
    'A colleague has changed this, too: Theirs: price 9 Yours: price 7 ? sent Ash 7 grows : sent Ash 9 grows',
  ],
  [
    'asks also where the user has typed what stood there',
    { newValues: { price: 5 }, typedKeys: ['price'] },
    { price: 9 },
    'A colleague has changed this, too: Theirs: price 9 Yours: price 5 ?',
  ],
  [
    'asks where house 4.1 has become 4.10 for a colleague: only numbers count by what they are',
    { seenValues: { ...SEEN, name: '4.1' }, newValues: { name: '4.2' } },
    { name: '4.10' },
    'A colleague has changed this, too: Theirs: name 4.10 Yours: name 4.2',
  ],
  [
    'asks nothing where a number is only written otherwise',
    { seenValues: { ...SEEN, price: '4.5' }, newValues: { price: '7' } },
    { price: '4.50' },
    'sent Oak 7 grows',
  ],
  [
    'asks nothing where both have made the same of it',
    { newValues: { price: 7 } },
    { price: 7 },
    'sent Oak 7 grows',
  ],
  [
    'is refused where nothing can be changed',
    { newValues: { price: 7 } },
    { state: 'felled' },
    'It was felled.',
  ],
  ['of something that is gone', { newValues: { price: 7 } }, null, 'This is already deleted.'],
  ['can not be decided without a reply', { newValues: { price: 7 } }, undefined, 'unread'],

  ['is done without a question', FELL, {}, 'sent Oak 5 felled'],
  [
    'asks first where a colleague has changed it',
    FELL,
    { state: 'ill' },
    'Fell: state ill ? sent Oak 5 felled',
  ],
  [
    'shows that an action takes something away',
    { ...FELL, action: { confirmLabel: 'Fell', question: 'Fell Oak?', isDestructive: true } },
    {},
    'Fell!: Fell Oak? ? sent Oak 5 felled',
  ],
  ['takes it away after one question', DELETE, {}, 'Delete!: Delete Oak? ? sent Oak 5 grows'],
  [
    'says there what has changed, by whomever',
    DELETE,
    { price: 9 },
    'Delete!: Delete Oak? This has changed: price 9',
  ],

  // The user saves again, because no reply came the first time.
  ['has arrived', { newValues: { price: 7 }, ...lost({ price: 7 }) }, { price: 7 }, 'arrived'],
  [
    'of a tag has not arrived where another one with the same figure stands',
    { newValues: { name: '0480013' }, ...lost({ name: '0480013' }) },
    { name: '480013' },
    'A colleague has changed this, too: Theirs: name 480013 Yours: name 0480013',
  ],
  ['has not, and goes out again', { newValues: { price: 7 }, ...lost({ price: 7 }) }, {}, 'sent Oak 7 grows'],
  [
    'had arrived, and was corrected',
    { newValues: { price: 8 }, ...corrected({ price: 7 }) },
    { price: 7 },
    'sent Oak 8',
  ],
  [
    'is set back after it had arrived',
    { newValues: { price: 5 }, ...corrected({ price: 7 }) },
    { price: 7 },
    'sent Oak 5',
  ],
  [
    'has arrived, and the screen shows it by now',
    { seenValues: { ...SEEN, price: 7 }, newValues: { price: 7 }, ...lost({ price: 7 }) },
    { price: 7 },
    'arrived',
  ],
  [
    'is set back, though a try to do so was lost, too',
    { newValues: { price: 5 }, ...lost({ price: 5 }, { valuesOfEarlierTries: { price: 7 } }) },
    { price: 7 },
    'sent Oak 5',
  ],
  [
    'is set back to what the save before had stored, and the screen has loaded',
    {
      seenValues: { ...SEEN, price: 7 },
      newValues: { price: 7 },
      ...corrected({ price: 8 }, { valuesOfEarlierTries: { price: 7 } }),
    },
    { price: 8 },
    'sent Oak 7 grows',
  ],
  ['that was none has arrived where all of it stands', { newValues: SEEN, ...lost(SEEN) }, {}, 'arrived'],
  ['has taken it away', { ...DELETE, ...lost(null) }, null, 'arrived'],
  [
    'had arrived, and takes no more',
    { ...FELL, newValues: { state: 'felled', remark: 'ill' }, ...corrected({ state: 'felled' }) },
    { state: 'felled' },
    "Your earlier entry was saved. What you changed after that can't be saved any more.",
  ],
  [
    'shows only that it is done, by whomever',
    { ...FELL, newValues: { state: 'felled', remark: 'ill' }, ...lost({ state: 'felled', remark: 'ill' }) },
    { state: 'felled' },
    'name Oak, price 5, state felled. This may be done already, by you or by a colleague.',
  ],
  [
    'shows a state that anybody may have made, and takes more',
    { ...FELL, newValues: { state: 'ill', remark: 'dry' }, ...lost({ state: 'ill', remark: 'dry' }) },
    { state: 'ill' },
    'name Oak, price 5, state ill. This may be done already, by you or by a colleague.',
  ],
  [
    'shows only that it is done, and was corrected',
    {
      ...FELL,
      newValues: { state: 'felled', remark: 'old' },
      ...corrected({ state: 'felled', remark: 'ill' }),
    },
    { state: 'felled' },
    'name Oak, price 5, state felled. This may be done already, by you or by a colleague.',
  ],
  [
    'shows a part of it, and goes out whole',
    { newValues: { price: 7, remark: 'ill' }, ...lost({ price: 7, remark: 'ill' }) },
    { price: 7 },
    'sent Oak 7 grows',
  ],
  [
    'shows nothing of it',
    { action: FELL.action, newValues: { remark: 'ill' }, ...lost({ remark: 'ill' }) },
    {},
    'Send it again?: An earlier try may have arrived. ? sent Oak 5 grows',
  ],

  ['goes out over what the screen has', { newValues: { price: 7 }, isRefused: true }, {}, 'sent Oak 7 grows'],
  [
    'asks if an earlier one may have arrived',
    { newValues: { price: 7 }, isRefused: true, ...lost({ price: 7 }) },
    {},
    'Send it again?: An earlier try may have arrived. ? sent Oak 7 grows',
  ],
  [
    'asks the same where only an empty value stands there, which proves nothing',
    {
      ...{ action: FELL.action, newValues: { state: 'felled', name: '' }, isRefused: true },
      ...{ seenValues: { ...SEEN, name: '' }, ...lost({ state: 'felled', name: '' }) },
    },
    { name: '' },
    'Send it again?',
  ],

  // The screen still shows the tree from before the user's last save.
  [
    'goes over what the user has saved',
    { newValues: { price: 8 }, saved: { olderValues: [SEEN], newValues: { price: 7 } } },
    { price: 7 },
    'sent Oak 8 grows',
  ],
  [
    'goes over what the user has saved, though the list shows only by now what they had saved before that',
    {
      seenValues: { ...SEEN, price: 6 },
      newValues: { price: 8 },
      saved: { olderValues: [SEEN, { price: 6 }, SEEN], newValues: { price: 7 } },
    },
    { price: 7 },
    'sent Oak 8 grows',
  ],
  [
    'asks once the screen has shown that a colleague had changed that',
    {
      seenValues: { ...SEEN, price: 9 },
      newValues: { price: 8 },
      saved: { olderValues: [SEEN], newValues: { price: 7 } },
    },
    { price: 7 },
    'A colleague has changed this, too: Theirs: price 7 Yours: price 8 ?',
  ],
])('a change %s', (_, pending, now, expected) => {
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
  ['goes out with its place', { newValues: { photo: 'b.jpg', lat: 2 } }, { name: 'Elm' }, 'sent b.jpg 2 Elm'],
  [
    "asks where a colleague's has another place, and puts back the one that the user knows",
    { newValues: { photo: 'b.jpg', lat: 3 }, typedKeys: ['photo'] },
    { photo: 'c.jpg', lat: 3 },
    'A colleague has changed this, too: Theirs: photo c.jpg, lat 3 Yours: photo b.jpg, lat 1 ? sent b.jpg 1 Oak : theirs',
  ],
  [
    'differs alone is named alone',
    { newValues: { photo: 'b.jpg' }, typedKeys: ['photo'] },
    { photo: 'c.jpg' },
    'A colleague has changed this, too: Theirs: photo c.jpg Yours: photo b.jpg ?',
  ],
  [
    "is left as a colleague's",
    { newValues: { name: 'Elm', lat: 3 }, typedKeys: ['name'] },
    { photo: 'c.jpg', lat: 3 },
    'sent c.jpg 3 Elm',
  ],
])('a photo that %s', (_, pending, now, expected) => {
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
    'what the user has changed',
    { newValues: { ...SEEN, price: 7 } },
    { name: 'Elm' },
    { changedValues: { price: 7 } },
  ],
  ['all of a form that was saved as it is', { newValues: SEEN }, {}, { changedValues: SEEN }],
  [
    'what a colleague has done already, too',
    { ...FELL, newValues: { state: 'ill' } },
    { state: 'ill' },
    { changedValues: { state: 'ill' } },
  ],
  [
    'nothing of an action that changes nothing here',
    { ...FELL, newValues: { state: 'grows' } },
    {},
    { changedValues: {} },
  ],
  [
    'what an earlier try has left there, and the user wants no more',
    { newValues: { name: 'Elm' }, ...corrected({ price: 7 }) },
    { price: 7 },
    {
      valuesOfEarlierTries: { price: 7 },
      noticeAfterSave: 'price 7. An earlier try has saved this, too. Please check it.',
    },
  ],
  [
    'what the user is still to read of earlier ones',
    { newValues: { price: 8 }, ...corrected({ price: 7 }, { noticeAfterSave: 'name Elm.' }) },
    { price: 7 },
    { valuesOfEarlierTries: { price: 7 }, noticeAfterSave: 'name Elm.' },
  ],
])('keeps %s', (_, pending, now, expected) => {
  expect(
    decideChange(TREE, { ...SEEN, ...now }, { seenValues: SEEN, newValues: {}, ...pending }),
  ).toMatchObject(expected);
});

it('keeps only what has gone out, and knows what the user has read', () => {
  const to = { price: 7, name: 'Ash' };
  const { yes, no } = decideChange(
    TREE,
    { ...SEEN, price: 9 },
    { seenValues: SEEN, newValues: to },
  ) as Extract<Decision, { is: 'asked' }>;
  const shown = [yes, no].map(
    (it) => it && 'changedValues' in it && [it.changedValues, it.theirValues?.['price']],
  );
  expect(shown).toEqual([
    [to, 9],
    [{ name: 'Ash' }, undefined],
  ]);
});

it.each<[string, Arrival, isAsSent: boolean, Values | null | undefined, string, another?: boolean]>([
  ['is sent', false, false, {}, 'sent'],
  ['is not, where that is gone', false, false, null, 'What this belongs to was deleted.'],
  ['is not, where that takes no more', false, false, { state: 'felled' }, 'It was felled.'],
  ['is not, without a reply', false, false, undefined, 'unread'],
  ['has arrived', { data: 1 }, true, {}, 'arrived'],
  ['may have arrived', undefined, true, {}, 'Send it again?'],
  ['had arrived, and was changed', { data: 1 }, false, {}, 'Saved already'],
  ['had arrived, and is saved over', { data: 1 }, false, {}, 'sent', false],
  [
    'had arrived where no more is taken',
    { data: 1 },
    false,
    { state: 'felled' },
    'Your earlier entry was saved.',
  ],
])('something new that belongs to a tree %s', (_, found, isAsSent, row, expected, another = true) => {
  const decision = decideAddition(TREE, row, { found, isAsSent, another });
  expect(inWords(decision).slice(0, expected.length)).toBe(expected);
});

const PHOTO = [{ base64: 'data:image/jpeg;base64,AA', fl_name: '' }];
const AT_SERVER = [{ base64: '/uploads/9.jpg', fl_name: '' }];

it.each<[string, Values, SentRequest['changedValues'], boolean | undefined, photos?: string[]]>([
  ['has arrived with its reading', { photo: AT_SERVER, pH: 7.1 }, { photo: PHOTO, pH: 7.1 }, true],
  [
    "is a colleague's where its reading is missing",
    { photo: AT_SERVER, pH: '' },
    { photo: PHOTO, pH: 7.1 },
    false,
  ],
  ['has arrived where it went alone', { photo: AT_SERVER, pH: '' }, { photo: PHOTO }, true],
  ['is nothing where nothing was to change', { photo: AT_SERVER }, {}, undefined],
  [
    'has arrived with what is not shown, known by its address',
    { photo: '/7.jpg' },
    { photo: '/7.jpg', note: 'x' },
    true,
    ['/7.jpg'],
  ],
])('a photo %s', (_, now, to, expected, photos) => {
  expect(isApplied({ values: (row: Values) => row }, now, sent(to, photos && { photos }))).toBe(expected);
});
