import { checksumOf } from '@app/providers/aadhaar';
import { changesIn, merge } from '@app/providers/records/changes';
import type { SentRequest } from '@app/providers/records/sent-request';
import { Values } from '@app/ui/fields/fields';
import {
  FormFields,
  Typed,
  asKnown,
  changesOf,
  choosable,
  followed,
  typedOf,
  valuesOf,
  withSentKeys,
  withValues,
} from './changes';
import {
  NO_OWNER,
  OwnerTyped,
  newKey,
  numberOf,
  numbered,
  ownersIn,
  underKeysOf,
  toSend,
  withNumbers,
  without,
} from './owners';

const LISTS: FormFields = {
  usage: [{ asmnt_usg_id: 1, asmnt_usg_nm: 'Shop' }],
  wrd_lst: [
    { wrd_id: '31', wrd_nm: 'Lake', wrd_nu: '1' },
    { wrd_id: '32', wrd_nm: 'Hill', wrd_nu: '2' },
  ],
  blck_lst: [{ blck_id: 41, blck_nm: 'A', blck_nu: '1' }],
  lclty_lst: [{ lclty_id: 51, lclty_nm: 'Temple Street', lclty_nu: '7' }],
  admn_wrd_lst: [],
};
const SITA = { ownr_id: 9, aadhaar_nu: '', ownr_nm: 'Sita', ph_nu: '9000010001' };
const BEFORE = typedOf({
  asmnt_nu: '108',
  flr_ct: 2,
  asmnt_wrd_id: 31,
  asmnt_blck_id: 41,
  owners: [SITA],
  attachments: [{ atcht_url_tx: '/a.jpg' }, { file_url: '/b.jpg' }],
});
const [[, LOADED]] = ownersIn(BEFORE.record);
const owned = (owners: Record<string, OwnerTyped>) => ({ record: { ...BEFORE.record, ...owners } });
const photo = (url: string) => ({ url, fl_type: 'image/jpeg', fl_name: '' });
const attachments = [photo('/a.jpg'), photo('/b.jpg')];

describe('what an update sends', () => {
  it.each<[string, Partial<Typed>, object | undefined]>([
    ['nothing', {}, undefined],
    ['the same number, typed', { record: { ...BEFORE.record, flr_ct: '2' } }, undefined],
    ['the same ward by a text', { record: { ...BEFORE.record, asmnt_wrd_id: '31' } }, undefined],
    ['a number', { record: { ...BEFORE.record, flr_ct: '3' } }, { flr_ct: '3' }],
    [
      'a ward, whole',
      { record: { ...BEFORE.record, asmnt_wrd_id: '32' } },
      { asmnt_wrd_id: LISTS.wrd_lst[1], asmnt_wrd_nm: 'Hill', asmnt_wrd_nu: '2' },
    ],
    [
      "an owner's identity number alone",
      owned({ 'owner 9': { ...LOADED, ...numbered('123412341234') } }),
      { owners: [{ ...toSend(LOADED), aadhaar_nu: '123412341234' }] },
    ],
    [
      'a new owner, who has no id here yet',
      owned({ 'owner new1': { ...NO_OWNER, ownr_id: 5 } }),
      { owners: [toSend(LOADED), { ...NO_OWNER, ownr_id: null }] },
    ],
    ['a photo less', { photos: ['/b.jpg'] }, { attachments: [photo('/b.jpg')] }],
    ['the last photo gone', { photos: [] }, { attachments: [] }],
  ])('%s', (_, change, sent) => {
    const body = sent && { attachments, ...sent };
    expect(changesOf(BEFORE, { ...BEFORE, ...change }, LISTS)).toEqual(body);
  });
});

it('leaves an owner whom nobody has touched as they stand on record', () => {
  const ravi = { ownr_id: 10, aadhaar_nu: null, ownr_nm: 'Ravi ', ph_nu: 9000010002 as never };
  const before = typedOf({ owners: [SITA, ravi] });
  const sita = { ...(before.record['owner 9'] as OwnerTyped), ph_nu: '9000010003' };
  const sent = changesOf(before, { ...before, record: { ...before.record, 'owner 9': sita } }, LISTS);
  expect(sent).toMatchObject({ owners: [{ ph_nu: '9000010003' }, { ownr_nm: 'Ravi ', ph_nu: 9000010002 }] });
});

it('makes the address of the place chosen, and forgets a block of another ward', () => {
  const before = BEFORE.record;
  expect(followed(before, { ...before, asmnt_lclty_id: 51 }, LISTS)['adrs_txt']).toBe(
    'Temple Street, A, Lake',
  );
  expect(followed(before, { ...before, asmnt_wrd_id: 32 }, LISTS)['asmnt_blck_id']).toBe('');
  const typed = { ...before, asmnt_admn_wrd_id: 31, adrs_txt: 'Behind the temple' };
  expect(followed(before, typed, LISTS)['adrs_txt']).toBe('Behind the temple');
});

it('asks anew for a choice that its list lacks', () => {
  const record = { asmnt_wrd_id: '33', asmnt_blck_id: '41', hs_nu: '4-5' };
  expect(choosable(record, LISTS)).toEqual({ ...record, asmnt_wrd_id: '' });
  const without = { ...LISTS, blck_lst: [] };
  expect(choosable(record, without, record)['asmnt_blck_id']).toBe('41');
  expect(choosable(record, without)['asmnt_blck_id']).toBe('');
});

it('keeps an owner who stands there twice', () => {
  const { record } = typedOf({ owners: [SITA, SITA] });
  expect(ownersIn(record).map(([, { ownr_id }]) => ownr_id)).toEqual([9, 9]);
});

describe('owners whom a colleague has changed meanwhile', () => {
  const ownedBy = (...names: [id: number, name: string, phone?: string][]) =>
    typedOf({ owners: names.map(([ownr_id, ownr_nm, ph_nu = '1']) => ({ ownr_id, ownr_nm, ph_nu })) }).record;
  const before = ownedBy([1, 'Anand'], [2, 'Sita']);
  const [ANAND, SITA] = ownersIn(before).map(([, owner]) => owner);
  const LEELA = { 'owner new5': { ...NO_OWNER, ownr_nm: 'Leela', ph_nu: '1', ownerFieldsEnabled: true } };

  it.each<[string, Record<string, unknown>, Record<string, unknown>, string[], asked?: string]>([
    [
      'come in beside the new one',
      { ...before, ...LEELA },
      ownedBy([1, 'Anand'], [2, 'Sita'], [3, 'Ravi']),
      ['1 Anand 1', '2 Sita 1', '3 Ravi 1', ' Leela 1'],
    ],
    ['go', { ...before, ...LEELA }, ownedBy([1, 'Anand']), ['1 Anand 1', ' Leela 1']],
    [
      'are no second ones where the user sent them before',
      { ...before, ...LEELA },
      ownedBy([1, 'Anand'], [2, 'Sita'], [3, 'Leela']),
      ['1 Anand 1', '2 Sita 1', '3 Leela 1'],
    ],
    [
      'are asked about as one person: no buyer gets the phone of who has sold',
      { ...before, 'owner 1': { ...ANAND, ph_nu: '5' } },
      ownedBy([1, 'Ravi'], [2, 'Sita']),
      ['1 Anand 5', '2 Sita 1'],
      'owner 1',
    ],
    [
      'are asked about where they are gone, and the user has corrected them',
      { ...before, 'owner 2': { ...SITA, ph_nu: '5' } },
      ownedBy([1, 'Anand']),
      ['1 Anand 1', '2 Sita 5'],
      'owner 2',
    ],
    [
      'are asked about where the user has taken them out',
      without(before, 'owner 2'),
      ownedBy([1, 'Anand'], [2, 'Sita Rao']),
      ['1 Anand 1'],
      'owner 2',
    ],
  ])('%s', (_, typed, now, result, asked) => {
    const stored = asKnown({ record: now, photos: [] }, { ...before, ...typed });
    const [was, mine] = [before, typed].map((record) => valuesOf({ record, photos: [] }));
    const { mine: agreed, conflicts } = merge(was, changesIn(mine, was), valuesOf(stored));
    expect(conflicts).toEqual([asked].filter(Boolean));
    const { record } = withValues(stored, agreed);
    expect(ownersIn(record).map(([, it]) => `${it.ownr_id ?? ''} ${it.ownr_nm} ${it.ph_nu}`)).toEqual(result);
  });
});

describe("an owner's Aadhaar number after a restart", () => {
  const owner = (number: string): OwnerTyped => ({
    ...{ ownr_id: 9, ...numbered(number), ownr_nm: 'Sita', ph_nu: '1' },
    ownerFieldsEnabled: true,
  });
  const [OLD, MINE, THEIRS] = ['111122223333', '444455556666', '777788889999'];
  /** Only what JSON contains is stored on the phone. */
  const stored = (values: Values): Values => JSON.parse(JSON.stringify(values));

  it.each<[string, key: string, typed: string, now: string | undefined, back: string | undefined]>([
    ['is the one on record', 'owner 9', OLD, OLD, OLD],
    ['is asked for again where another one is on record by now', 'owner 9', OLD, THEIRS, undefined],
    ['is asked for again where the user has corrected it', 'owner 9', MINE, OLD, undefined],
    ['is there where the correction is saved by now', 'owner 9', MINE, MINE, MINE],
    ['is asked for again where the user has emptied it', 'owner 9', '', OLD, undefined],
    ['stays empty where the user has saved it so', 'owner 9', '', '', ''],
    ['stays empty if the owner is new', 'owner new1', '', OLD, ''],
    ['is asked for again where the owner is gone', 'owner 9', MINE, undefined, undefined],
    ['is asked for again if the owner is new', 'owner new1', MINE, OLD, undefined],
    ['is there where the new owner is saved by now', 'owner new1', MINE, MINE, MINE],
  ])('%s', (_, key, typed, now, back) => {
    const draft = stored({ [key]: owner(typed) });
    expect(JSON.stringify(draft)).not.toMatch(/\d{12}/);
    const record = now !== undefined ? { 'owner 9': owner(now) } : {};
    const restored = withNumbers(draft, record);
    const [[, it]] = ownersIn(restored);
    expect([numberOf(it) || undefined, it.ownerFieldsEnabled]).toEqual([
      back || undefined,
      back !== undefined,
    ]);
    expect(withNumbers(stored(restored), record), 'after another restart').toEqual(restored);
  });

  it('does not spare a new owner the search if somebody on record has it', () => {
    const draft = stored({ 'owner new1': { ...NO_OWNER, ...numbered(OLD) } });
    const [[, it]] = ownersIn(withNumbers(draft, { 'owner 9': owner(OLD) }));
    expect([numberOf(it), it.ownerFieldsEnabled]).toEqual([OLD, false]);
  });
});

describe('a new owner who was saved without a reply', () => {
  const NEW = 'owner new1';
  /** The key of a new owner if owner 9 was on record before. */
  const LATER = newKey({ 'owner 9': { ownr_id: 9 } });
  const [ONE, OTHER] = ['111122223333', '444455556666'];
  const ravi = (aadhaar_nu: string) => ({ aadhaar_nu, ownr_nm: 'Ravi', ph_nu: '1' });

  it.each<[string, saved: string, sent: string, sentBefore: string | undefined, key: string, string?]>([
    ['is known by the number', ONE, ONE, undefined, NEW],
    ['is known by the name if there is no number', '', '', undefined, NEW],
    ['is known by what the save before has stored', ONE, OTHER, ONE, NEW],
    ['is not somebody of the same name with another number', ONE, OTHER, undefined, 'owner 9'],
    ['is not somebody of the same name without a number', '', ONE, undefined, 'owner 9'],
    ['is not somebody with the same number who was there before', ONE, ONE, ONE, 'owner 9', LATER],
    ['is not somebody of the same name who was there before', '', '', '', 'owner 9', LATER],
  ])('%s', (_, saved, sent, sentBefore, key, typed = NEW) => {
    const values = (number?: string) => (number === undefined ? {} : { [typed]: ravi(checksumOf(number)) });
    const now = typedOf({ owners: [{ ...ravi(saved), ownr_id: 9 }] });
    const { record } = withSentKeys(now, {
      changedValues: values(sent),
      valuesOfEarlierTries: values(sentBefore),
    } as SentRequest);
    expect(ownersIn(record).map(([it]) => it)).toEqual([key]);
  });

  it('is known if the user has removed an earlier try, who had no number', () => {
    const now = typedOf({ owners: [{ ...ravi(ONE), ownr_id: 9 }] });
    const to = { [NEW]: null, 'owner new2': ravi(checksumOf(ONE)) };
    const { record } = withSentKeys(now, {
      changedValues: to,
      valuesOfEarlierTries: { [NEW]: ravi('') },
    } as unknown as SentRequest);
    expect(ownersIn(record).map(([it]) => it)).toEqual(['owner new2']);
  });
});

describe('whom a new owner is by now', () => {
  const person = (number: string, name = 'Ravi', ownr_id?: number) =>
    ({ ...NO_OWNER, ownr_id, aadhaar_nu: number, ownr_nm: name, ph_nu: '1' }) as OwnerTyped;
  const NEW = 'owner new1';
  const theirs = (...owners: OwnerTyped[]) => typedOf({ owners }).record;

  it.each<[string, string | undefined, mine: Values, now: Values, sent?: Values]>([
    [
      'the same number, whatever the name',
      'owner 3',
      { [NEW]: person('11', 'R.') },
      theirs(person('11', 'Ravi', 3)),
    ],
    ['two numbers', undefined, { [NEW]: person('12') }, theirs(person('11', 'Ravi', 3))],
    ['one number missing', 'owner 3', { [NEW]: person('12') }, theirs(person('', 'Ravi', 3))],
    [
      'one number missing, but both stand in the form',
      undefined,
      { [NEW]: person('12'), 'owner 3': person('', 'Ravi', 3) },
      theirs(person('', 'Ravi', 3)),
    ],
    [
      'the number that the other one has just got back',
      undefined,
      { [NEW]: person('11'), 'owner 3': person('12', 'Ravi', 3) },
      theirs(person('11', 'Ravi', 3)),
    ],
    [
      'corrected since it was sent',
      'owner 3',
      { [NEW]: person('12', 'R.') },
      theirs(person('11', 'Ravi', 3)),
      { [NEW]: person('11') },
    ],
    [
      'corrected by a colleague since it was sent',
      'owner 3',
      { [NEW]: person('') },
      theirs({ ...person('', 'Ravi', 3), ph_nu: '2' }),
      { [NEW]: person('') },
    ],
    [
      'a relative with the same phone, whom a colleague has added since it was sent',
      undefined,
      { [NEW]: person('') },
      theirs(person('', 'Hari', 3)),
      { [NEW]: person('') },
    ],
    [
      'the same phone, but another number than was sent',
      undefined,
      { [NEW]: person('12') },
      theirs(person('11', 'Ravi’s father', 3)),
      { [NEW]: person('12') },
    ],
  ])('%s', (_, known, mine, now, sent = {}) => {
    const match = underKeysOf(mine, sent, now)[NEW] as OwnerTyped | undefined;
    expect(match && `owner ${match.ownr_id}`).toBe(known);
  });
});
