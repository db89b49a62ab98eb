import { checksumOf } from '@app/providers/aadhaar';
import { findChangedValues, merge } from '@app/providers/records/changes';
import type { SentRequest } from '@app/providers/records/sent-request';
import { Values } from '@app/ui/fields/fields';
import {
  OptionLists,
  FormValues,
  matchStoredOwnersToForm,
  findChanges,
  clearMissingOptions,
  updateDependentFields,
  toFormValues,
  toMergeValues,
  assignSentOwnerKeys,
  fromMergeValues,
} from './form-values';
import {
  EMPTY_OWNER,
  FormOwner,
  createOwnerKey,
  aadhaarNumberOf,
  createAadhaarValues,
  ownersIn,
  matchOwnerKeys,
  toRequestOwner,
  restoreAadhaarNumbers,
  omitOwner,
} from './owners';

const LISTS: OptionLists = {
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
const BEFORE = toFormValues({
  asmnt_nu: '108',
  flr_ct: 2,
  asmnt_wrd_id: 31,
  asmnt_blck_id: 41,
  owners: [SITA],
  attachments: [{ atcht_url_tx: '/a.jpg' }, { file_url: '/b.jpg' }],
});
const [[, LOADED]] = ownersIn(BEFORE.record);
const owned = (owners: Record<string, FormOwner>) => ({ record: { ...BEFORE.record, ...owners } });
const photo = (url: string) => ({ url, fl_type: 'image/jpeg', fl_name: '' });
const attachments = [photo('/a.jpg'), photo('/b.jpg')];

describe('findChanges()', () => {
  it.each<[string, Partial<FormValues>, object | undefined]>([
    ['nothing when no value has changed', {}, undefined],
    ['nothing when the same number is typed', { record: { ...BEFORE.record, flr_ct: '2' } }, undefined],
    [
      'nothing when the same ward id is a text instead of a number',
      { record: { ...BEFORE.record, asmnt_wrd_id: '31' } },
      undefined,
    ],
    ['a changed number', { record: { ...BEFORE.record, flr_ct: '3' } }, { flr_ct: '3' }],
    [
      'the whole record of a changed ward',
      { record: { ...BEFORE.record, asmnt_wrd_id: '32' } },
      { asmnt_wrd_id: LISTS.wrd_lst[1], asmnt_wrd_nm: 'Hill', asmnt_wrd_nu: '2' },
    ],
    [
      "an owner's changed Aadhaar number",
      owned({ 'owner 9': { ...LOADED, ...createAadhaarValues('123412341234') } }),
      { owners: [{ ...toRequestOwner(LOADED), aadhaar_nu: '123412341234' }] },
    ],
    [
      'a new owner without the id that the search has found',
      owned({ 'owner new1': { ...EMPTY_OWNER, ownr_id: 5 } }),
      { owners: [toRequestOwner(LOADED), { ...EMPTY_OWNER, ownr_id: null }] },
    ],
    ['the remaining photos when one was removed', { photos: ['/b.jpg'] }, { attachments: [photo('/b.jpg')] }],
    ['an empty list when the last photo was removed', { photos: [] }, { attachments: [] }],
  ])('returns %s', (_, change, sent) => {
    const body = sent && { attachments, ...sent };
    expect(findChanges(BEFORE, { ...BEFORE, ...change }, LISTS)).toEqual(body);
  });
});

it('findChanges() returns unchanged owners exactly as the server sent them', () => {
  const ravi = { ownr_id: 10, aadhaar_nu: null, ownr_nm: 'Ravi ', ph_nu: 9000010002 as never };
  const before = toFormValues({ owners: [SITA, ravi] });
  const sita = { ...(before.record['owner 9'] as FormOwner), ph_nu: '9000010003' };
  const sent = findChanges(before, { ...before, record: { ...before.record, 'owner 9': sita } }, LISTS);
  expect(sent).toMatchObject({ owners: [{ ph_nu: '9000010003' }, { ownr_nm: 'Ravi ', ph_nu: 9000010002 }] });
});

it('updateDependentFields() fills in the address when a locality is selected', () => {
  const before = BEFORE.record;
  expect(updateDependentFields(before, { ...before, asmnt_lclty_id: 51 }, LISTS)['adrs_txt']).toBe(
    'Temple Street, A, Lake',
  );
  expect(updateDependentFields(before, { ...before, asmnt_wrd_id: 32 }, LISTS)['asmnt_blck_id']).toBe('');
  const typed = { ...before, asmnt_admn_wrd_id: 31, adrs_txt: 'Behind the temple' };
  expect(updateDependentFields(before, typed, LISTS)['adrs_txt']).toBe('Behind the temple');
});

it('clearMissingOptions() empties a field whose option is no longer in its list', () => {
  const record = { asmnt_wrd_id: '33', asmnt_blck_id: '41', hs_nu: '4-5' };
  expect(clearMissingOptions(record, LISTS)).toEqual({ ...record, asmnt_wrd_id: '' });
  const without = { ...LISTS, blck_lst: [] };
  expect(clearMissingOptions(record, without, record)['asmnt_blck_id']).toBe('41');
  expect(clearMissingOptions(record, without)['asmnt_blck_id']).toBe('');
});

it('toFormValues() keeps both entries of an owner who is listed twice', () => {
  const { record } = toFormValues({ owners: [SITA, SITA] });
  expect(ownersIn(record).map(([, { ownr_id }]) => ownr_id)).toEqual([9, 9]);
});

describe("merging a colleague's changes to the owners of a property", () => {
  const ownedBy = (...names: [id: number, name: string, phone?: string][]) =>
    toFormValues({ owners: names.map(([ownr_id, ownr_nm, ph_nu = '1']) => ({ ownr_id, ownr_nm, ph_nu })) })
      .record;
  const before = ownedBy([1, 'Anand'], [2, 'Sita']);
  const [ANAND, SITA] = ownersIn(before).map(([, owner]) => owner);
  const LEELA = { 'owner new5': { ...EMPTY_OWNER, ownr_nm: 'Leela', ph_nu: '1', ownerFieldsEnabled: true } };

  it.each<[string, Record<string, unknown>, Record<string, unknown>, string[], asked?: string]>([
    [
      'keeps both new owners when the user and a colleague have each added one',
      { ...before, ...LEELA },
      ownedBy([1, 'Anand'], [2, 'Sita'], [3, 'Ravi']),
      ['1 Anand 1', '2 Sita 1', '3 Ravi 1', ' Leela 1'],
    ],
    [
      'removes the owner whom the colleague has removed',
      { ...before, ...LEELA },
      ownedBy([1, 'Anand']),
      ['1 Anand 1', ' Leela 1'],
    ],
    [
      'adds no second owner when the new one is saved already',
      { ...before, ...LEELA },
      ownedBy([1, 'Anand'], [2, 'Sita'], [3, 'Leela']),
      ['1 Anand 1', '2 Sita 1', '3 Leela 1'],
    ],
    [
      'reports a conflict when the colleague has replaced an owner whom the user has corrected',
      { ...before, 'owner 1': { ...ANAND, ph_nu: '5' } },
      ownedBy([1, 'Ravi'], [2, 'Sita']),
      ['1 Anand 5', '2 Sita 1'],
      'owner 1',
    ],
    [
      'reports a conflict when the colleague has removed an owner whom the user has corrected',
      { ...before, 'owner 2': { ...SITA, ph_nu: '5' } },
      ownedBy([1, 'Anand']),
      ['1 Anand 1', '2 Sita 5'],
      'owner 2',
    ],
    [
      'reports a conflict when the colleague has corrected an owner whom the user has removed',
      omitOwner(before, 'owner 2'),
      ownedBy([1, 'Anand'], [2, 'Sita Rao']),
      ['1 Anand 1'],
      'owner 2',
    ],
  ])('the merge %s', (_, typed, now, result, asked) => {
    const stored = matchStoredOwnersToForm({ record: now, photos: [] }, { ...before, ...typed });
    const [was, mine] = [before, typed].map((record) => toMergeValues({ record, photos: [] }));
    const { mine: agreed, conflicts } = merge(was, findChangedValues(mine, was), toMergeValues(stored));
    expect(conflicts).toEqual([asked].filter(Boolean));
    const { record } = fromMergeValues(stored, agreed);
    expect(ownersIn(record).map(([, it]) => `${it.ownr_id ?? ''} ${it.ownr_nm} ${it.ph_nu}`)).toEqual(result);
  });
});

describe('restoreAadhaarNumbers() after a restart', () => {
  const owner = (number: string): FormOwner => ({
    ...{ ownr_id: 9, ...createAadhaarValues(number), ownr_nm: 'Sita', ph_nu: '1' },
    ownerFieldsEnabled: true,
  });
  const [OLD, MINE, THEIRS] = ['111122223333', '444455556666', '777788889999'];
  /** Only what JSON contains is stored on the phone. */
  const stored = (values: Values): Values => JSON.parse(JSON.stringify(values));

  it.each<[string, key: string, typed: string, now: string | undefined, back: string | undefined]>([
    ['is restored when it is unchanged on the server', 'owner 9', OLD, OLD, OLD],
    ['must be entered again when a colleague has changed it', 'owner 9', OLD, THEIRS, undefined],
    ['must be entered again when the user has corrected it', 'owner 9', MINE, OLD, undefined],
    ['is restored when the correction is saved already', 'owner 9', MINE, MINE, MINE],
    ['must be entered again when the user has emptied it', 'owner 9', '', OLD, undefined],
    ['stays empty when it is empty on the server, too', 'owner 9', '', '', ''],
    ['stays empty when the user has entered none for a new owner', 'owner new1', '', OLD, ''],
    ['must be entered again when the owner was removed', 'owner 9', MINE, undefined, undefined],
    ['must be entered again when the owner is new', 'owner new1', MINE, OLD, undefined],
    ['is restored when the new owner is saved already', 'owner new1', MINE, MINE, MINE],
  ])('the Aadhaar number %s', (_, key, typed, now, back) => {
    const draft = stored({ [key]: owner(typed) });
    expect(JSON.stringify(draft)).not.toMatch(/\d{12}/);
    const record = now !== undefined ? { 'owner 9': owner(now) } : {};
    const restored = restoreAadhaarNumbers(draft, record);
    const [[, it]] = ownersIn(restored);
    expect([aadhaarNumberOf(it) || undefined, it.ownerFieldsEnabled]).toEqual([
      back || undefined,
      back !== undefined,
    ]);
    expect(restoreAadhaarNumbers(stored(restored), record), 'after another restart').toEqual(restored);
  });

  it('keeps the fields of a new owner disabled until the owner is fetched by number', () => {
    const draft = stored({ 'owner new1': { ...EMPTY_OWNER, ...createAadhaarValues(OLD) } });
    const [[, it]] = ownersIn(restoreAadhaarNumbers(draft, { 'owner 9': owner(OLD) }));
    expect([aadhaarNumberOf(it), it.ownerFieldsEnabled]).toEqual([OLD, false]);
  });
});

describe('assignSentOwnerKeys() after a lost reply', () => {
  const NEW = 'owner new1';
  /** The key of a new owner if owner 9 was on record before. */
  const LATER = createOwnerKey({ 'owner 9': { ownr_id: 9 } });
  const [ONE, OTHER] = ['111122223333', '444455556666'];
  const ravi = (aadhaar_nu: string) => ({ aadhaar_nu, ownr_nm: 'Ravi', ph_nu: '1' });

  it.each<[string, saved: string, sent: string, sentBefore: string | undefined, key: string, string?]>([
    ['the key from the form when the Aadhaar number is the same', ONE, ONE, undefined, NEW],
    ['the key from the form when the name is the same and both have no number', '', '', undefined, NEW],
    ['the key from the form when an earlier request had the same number', ONE, OTHER, ONE, NEW],
    ['a different key when the number is different', ONE, OTHER, undefined, 'owner 9'],
    ['a different key when the saved owner has no number', '', ONE, undefined, 'owner 9'],
    ['a different key when the server had this number before', ONE, ONE, ONE, 'owner 9', LATER],
    ['a different key when the server had this name before', '', '', '', 'owner 9', LATER],
  ])('gives the saved owner %s', (_, saved, sent, sentBefore, key, typed = NEW) => {
    const values = (number?: string) => (number === undefined ? {} : { [typed]: ravi(checksumOf(number)) });
    const now = toFormValues({ owners: [{ ...ravi(saved), ownr_id: 9 }] });
    const { record } = assignSentOwnerKeys(now, {
      changedValues: values(sent),
      valuesOfEarlierTries: values(sentBefore),
    } as SentRequest);
    expect(ownersIn(record).map(([it]) => it)).toEqual([key]);
  });

  it('matches the saved owner by Aadhaar number when an earlier request had no number', () => {
    const now = toFormValues({ owners: [{ ...ravi(ONE), ownr_id: 9 }] });
    const to = { [NEW]: null, 'owner new2': ravi(checksumOf(ONE)) };
    const { record } = assignSentOwnerKeys(now, {
      changedValues: to,
      valuesOfEarlierTries: { [NEW]: ravi('') },
    } as unknown as SentRequest);
    expect(ownersIn(record).map(([it]) => it)).toEqual(['owner new2']);
  });
});

describe('matchOwnerKeys()', () => {
  const person = (number: string, name = 'Ravi', ownr_id?: number) =>
    ({ ...EMPTY_OWNER, ownr_id, aadhaar_nu: number, ownr_nm: name, ph_nu: '1' }) as FormOwner;
  const NEW = 'owner new1';
  const theirs = (...owners: FormOwner[]) => toFormValues({ owners }).record;

  it.each<[string, string | undefined, mine: Values, now: Values, sent?: Values]>([
    [
      'the stored owner who has the same number',
      'owner 3',
      { [NEW]: person('11', 'R.') },
      theirs(person('11', 'Ravi', 3)),
    ],
    [
      'nobody when the numbers are different',
      undefined,
      { [NEW]: person('12') },
      theirs(person('11', 'Ravi', 3)),
    ],
    [
      'the stored owner who has the same name, but no number',
      'owner 3',
      { [NEW]: person('12') },
      theirs(person('', 'Ravi', 3)),
    ],
    [
      'nobody when the stored owner without a number is in the form, too',
      undefined,
      { [NEW]: person('12'), 'owner 3': person('', 'Ravi', 3) },
      theirs(person('', 'Ravi', 3)),
    ],
    [
      'nobody when the stored owner with the same number is in the form, too',
      undefined,
      { [NEW]: person('11'), 'owner 3': person('12', 'Ravi', 3) },
      theirs(person('11', 'Ravi', 3)),
    ],
    [
      'the stored owner when the user has corrected the number since',
      'owner 3',
      { [NEW]: person('12', 'R.') },
      theirs(person('11', 'Ravi', 3)),
      { [NEW]: person('11') },
    ],
    [
      'the stored owner when a colleague has corrected the phone number since',
      'owner 3',
      { [NEW]: person('') },
      theirs({ ...person('', 'Ravi', 3), ph_nu: '2' }),
      { [NEW]: person('') },
    ],
    [
      'nobody when only the phone number is the same',
      undefined,
      { [NEW]: person('') },
      theirs(person('', 'Hari', 3)),
      { [NEW]: person('') },
    ],
    [
      'nobody when the phone number is the same, but not the Aadhaar number',
      undefined,
      { [NEW]: person('12') },
      theirs(person('11', 'Ravi’s father', 3)),
      { [NEW]: person('12') },
    ],
  ])('matches a new owner with %s', (_, known, mine, now, sent = {}) => {
    const match = matchOwnerKeys(mine, sent, now)[NEW] as FormOwner | undefined;
    expect(match && `owner ${match.ownr_id}`).toBe(known);
  });
});
