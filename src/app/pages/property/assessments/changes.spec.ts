import { FormFields, NO_OWNER, OwnerTyped, Typed, changesOf, followed, merged, typedOf } from './changes';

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
const [LOADED] = BEFORE.owners;
const photo = (url: string) => ({ url, fl_type: 'image/jpeg', fl_name: '' });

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
      { owners: [{ ...LOADED, aadhaar_nu: '123412341234' }] },
      { owners: [{ ...LOADED, aadhaar_nu: '123412341234' }] },
    ],
    [
      'a new owner, who has no id yet',
      { owners: [LOADED, NO_OWNER] },
      { owners: [LOADED, { ...NO_OWNER, ownr_id: null }] },
    ],
    ['a photo less', { photos: ['/b.jpg'] }, { attachments: [photo('/b.jpg')] }],
    ['the last photo gone', { photos: [] }, { attachments: [] }],
  ])('%s', (_, change, sent) => {
    expect(changesOf(BEFORE, { ...BEFORE, ...change }, LISTS)).toEqual(sent);
  });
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

describe('owners whom a colleague has changed meanwhile', () => {
  const owner = (ownr_id: number, ownr_nm = `${ownr_id}`): OwnerTyped => ({ ...NO_OWNER, ownr_id, ownr_nm });
  const before = [owner(1), owner(2)];
  it.each<[string, OwnerTyped[], OwnerTyped[], OwnerTyped[]]>([
    [
      'come in beside the new one',
      [...before, NO_OWNER],
      [...before, owner(3)],
      [...before, NO_OWNER, owner(3)],
    ],
    ['go', [...before, NO_OWNER], [owner(1)], [owner(1), NO_OWNER]],
    ['stay away when the user took them out', [owner(1)], [owner(1), owner(2, 'Sita')], [owner(1)]],
    [
      'are as the user has them',
      [owner(1, 'Ravi'), owner(2)],
      [owner(1, 'Rao'), owner(2)],
      [owner(1, 'Ravi'), owner(2)],
    ],
  ])('%s', (_, mine, stored, result) => {
    expect(merged(mine, before, stored)).toEqual(result);
  });
});
