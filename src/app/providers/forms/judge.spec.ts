import { Values, part } from './changes';
import { Verdict, Wish, judge, judgeNew, stands } from './judge';
import type { Found, Sent } from './sent';
import type { Shared } from './shared';

/** A tree as the user has seen it. The server shows its state, and takes remarks that it never shows. */
const SEEN = { name: 'Oak', price: 5, state: 'grows' };
const TREE: Shared<Values> = {
  seen: () => SEEN,
  read: async () => SEEN,
  whyNot: ({ state }) => (state === 'felled' ? 'It was felled.' : undefined),
  values: (row) => part(row, Object.keys(SEEN)),
  words: (keys, values) => keys.map((key) => `${key} ${values[key]}`).join(', '),
};
const FELL = { step: { yes: 'Fell' }, to: { state: 'felled' } };
const DELETE = { step: { yes: 'Delete', question: 'Delete Oak?' }, to: null };

const sent = (to: Sent['to'], more: Partial<Sent> = {}): Sent => ({
  rte: '',
  body: {},
  photos: [],
  to,
  ...more,
});
/** What went out before without a reply; the form says the same still, or something else by now. */
const lost = (to: Sent['to'], more?: Partial<Sent>) => ({ earlier: sent(to, more), isAsSent: true });
const corrected = (to: Sent['to'], more?: Partial<Sent>) => ({ earlier: sent(to, more), isAsSent: false });

/** What becomes of it, to be read: what goes out, why not, or the question with what its answers lead to. */
function told(verdict: Verdict | undefined): string {
  if (!verdict) return 'nothing';
  if (verdict.is === 'asked') {
    const [header, text] = verdict.question;
    return `${header}: ${text.replace(/\s+/g, ' ')} ? ${told(verdict.yes)} : ${told(verdict.no)}`;
  }
  if ('why' in verdict) return verdict.why;
  if (!('values' in verdict)) return verdict.is;
  return `${verdict.is} ${Object.values(verdict.values).join(' ')}`;
}

it.each<[string, Partial<Wish>, Values | null | undefined, string]>([
  // what has become of the record
  ['is sent', { to: { price: 7 } }, {}, 'sent Oak 7 grows'],
  [
    'leaves what a colleague has changed beside it',
    { to: { price: 7 } },
    { name: 'Elm' },
    'sent Elm 7 grows',
  ],
  [
    'asks where a colleague has changed the same',
    { to: { price: 7 } },
    { price: 9 },
    'A colleague has changed this, too: Theirs: price 9 Yours: price 7 ? sent Oak 7 grows : theirs Oak 9 grows',
  ],
  [
    'sends the rest where theirs is kept',
    { to: { price: 7, name: 'Ash' } },
    { price: 9 },
    'A colleague has changed this, too: Theirs: price 9 Yours: price 7 ? sent Ash 7 grows : sent Ash 9 grows',
  ],
  [
    'asks nothing where both have made the same of it',
    { to: { price: 7 } },
    { price: 7 },
    'sent Oak 7 grows',
  ],
  ['is refused where nothing can be changed', { to: { price: 7 } }, { state: 'felled' }, 'It was felled.'],
  ['of something that is gone', { to: { price: 7 } }, null, 'This was deleted meanwhile.'],
  [
    'can not be judged without a reply',
    { to: { price: 7 } },
    undefined,
    'Nothing was sent. What a colleague',
  ],

  // a step that is done or not, and taking it away
  ['is done without a question', FELL, {}, 'sent Oak 5 felled'],
  [
    'asks first where a colleague has changed it',
    FELL,
    { state: 'ill' },
    'Fell: state ill ? sent Oak 5 felled',
  ],
  ['takes it away after one question', DELETE, {}, 'Delete: Delete Oak? ? sent Oak 5 grows'],
  [
    'says there what a colleague has changed',
    DELETE,
    { price: 9 },
    'Delete: Delete Oak? A colleague has changed',
  ],

  // an earlier try had no reply
  ['has arrived', { to: { price: 7 }, ...lost({ price: 7 }) }, { price: 7 }, 'arrived'],
  ['has not, and goes out again', { to: { price: 7 }, ...lost({ price: 7 }) }, {}, 'sent Oak 7 grows'],
  [
    'had arrived, and was corrected',
    { to: { price: 8 }, ...corrected({ price: 7 }) },
    { price: 7 },
    'sent Oak 8',
  ],
  [
    'is set back after it had arrived',
    { to: { price: 5 }, ...corrected({ price: 7 }) },
    { price: 7 },
    'sent Oak 5',
  ],
  ['has taken it away', { ...DELETE, ...lost(null) }, null, 'arrived'],
  [
    'had arrived, and takes no more',
    { ...FELL, to: { state: 'felled', remark: 'ill' }, ...corrected({ state: 'felled' }) },
    { state: 'felled' },
    'Yours had arrived. What you added since can not be sent any more.',
  ],
  [
    'shows only that it is done, by whomever',
    { ...FELL, to: { state: 'felled', remark: 'ill' }, ...lost({ state: 'felled', remark: 'ill' }) },
    { state: 'felled' },
    'name Oak, price 5, state felled. Whether you did that or a colleague can not be seen here.',
  ],
  [
    'shows nothing of it',
    { step: FELL.step, to: { remark: 'ill' }, ...lost({ remark: 'ill' }) },
    {},
    'Send it again?: The last one may have been saved already. ? sent Oak 5 grows',
  ],
  [
    'was kept by a version that noted less',
    { ...FELL, ...corrected(undefined) },
    {},
    'Send it again?: The last one may have been saved already. ? sent Oak 5 felled',
  ],

  // the server refuses to tell
  ['goes out over what the screen has', { to: { price: 7 }, isRefused: true }, {}, 'sent Oak 7 grows'],
  [
    'asks if an earlier one may have arrived',
    { to: { price: 7 }, isRefused: true, ...lost({ price: 7 }) },
    {},
    'Send it again?: The last one may have been saved already. ? sent Oak 7 grows',
  ],

  // the screen doesn't show yet what was saved last
  [
    'goes over what the user has saved',
    { to: { price: 8 }, saved: { price: 7 } },
    { price: 7 },
    'sent Oak 8 grows',
  ],
])('a change %s', (_, wish, now, expected) => {
  const verdict = judge(TREE, now && { ...SEEN, ...now }, { seen: SEEN, to: {}, typed: undefined, ...wish });
  expect(told(verdict)).toContain(expected);
});

it.each<[string, Found, isAsSent: boolean, Values | null | undefined, string]>([
  ['is sent', false, false, {}, 'sent'],
  ['is not, where that is gone', false, false, null, 'This was deleted meanwhile.'],
  ['is not, where that takes no more', false, false, { state: 'felled' }, 'It was felled.'],
  ['is not, without a reply', false, false, undefined, 'Nothing was sent.'],
  ['has arrived', { data: 1 }, true, {}, 'arrived'],
  ['may have arrived', undefined, true, {}, 'Send it again?'],
  ['had arrived, and was changed', { data: 1 }, false, {}, 'Saved already'],
  ['had arrived where no more is taken', { data: 1 }, false, { state: 'felled' }, 'Yours had arrived.'],
])('something new that belongs to a tree %s', (_, found, isAsSent, row, expected) => {
  expect(told(judgeNew(TREE, row, { found, isAsSent, another: true }))).toContain(expected);
});

const PHOTO = [{ base64: 'data:image/jpeg;base64,AA', fl_name: '' }];
const AT_SERVER = [{ base64: '/uploads/9.jpg', fl_name: '' }];

it.each([
  ['has arrived with its reading', { photo: AT_SERVER, pH: 7.1 }, { photo: PHOTO, pH: 7.1 }, true],
  [
    "is a colleague's where its reading is missing",
    { photo: AT_SERVER, pH: '' },
    { photo: PHOTO, pH: 7.1 },
    false,
  ],
  ['has arrived where it went alone', { photo: AT_SERVER, pH: '' }, { photo: PHOTO }, true],
  ['is nothing where nothing was to change', { photo: AT_SERVER }, {}, undefined],
])('a photo that travels in its record %s', (_, now, to, expected) => {
  expect(stands({ values: (row: typeof now) => row }, now, sent(to))).toBe(expected);
});
