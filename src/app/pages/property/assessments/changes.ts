import { sameId, sameValue } from '@app/providers/same';
import { Values, isNothing } from '@app/ui/fields/fields';
import { Assessment, Id, Owner } from './assessments.records';
import { isNew, keyOf, ownersIn } from './owners';

type Entry = Readonly<Record<string, Id>>;

/** The lists that a property's usage and place are chosen from. */
export interface FormFields {
  usage: Entry[];
  wrd_lst: Entry[];
  blck_lst: Entry[];
  lclty_lst: Entry[];
  admn_wrd_lst: Entry[];
}

/** A property as the form holds it: texts, of what is chosen the ids, of photos the addresses. */
export interface Typed {
  record: Values;
  photos: readonly string[];
}

const same = (a: unknown, b: unknown) => JSON.stringify(a) === JSON.stringify(b);

/** What is chosen: its field, its list, the list's own id, and the fields that repeat its name and number. */
const CHOSEN = [
  ['asmnt_wrd_id', 'wrd_lst', 'wrd_id', { asmnt_wrd_nm: 'wrd_nm', asmnt_wrd_nu: 'wrd_nu' }],
  ['asmnt_blck_id', 'blck_lst', 'blck_id', { blck_nm: 'blck_nm', blck_nu: 'blck_nu' }],
  ['asmnt_lclty_id', 'lclty_lst', 'lclty_id', { lclty_nm: 'lclty_nm', lclty_nu: 'lclty_nu' }],
  ['asmnt_admn_wrd_id', 'admn_wrd_lst', 'wrd_id', { admn_wrd_nm: 'wrd_nm', admn_wrd_nu: 'wrd_nu' }],
  ['asmnt_usg_id', 'usage', 'asmnt_usg_id', {}],
] as const;

const TYPED = ['asmnt_nu', 'site_extnt_ct', 'lat', 'lng', 'flr_ct', 'plnth_ara_ct', 'hs_nu', 'adrs_txt'];

export function typedOf(its: Assessment): Typed {
  const keys = [...TYPED, ...CHOSEN.map(([key]) => key)];
  const owners = (its.owners ?? []).map((owner, i, all) => {
    const { ownr_id, aadhaar_nu, ownr_nm, ph_nu } = owner;
    const isAgain = all.slice(0, i).some((it) => sameId(it.ownr_id, ownr_id));
    const typed = { ownr_id, aadhaar_nu, ownr_nm, ph_nu };
    const texts = Object.entries(typed).map(([field, value]) => [field, value ?? '']);
    return [
      `${keyOf(owner, i)}${isAgain ? `.${i}` : ''}`,
      { ...Object.fromEntries(texts), ownerFieldsEnabled: true },
    ];
  });
  const values = keys.map((key) => [key, `${(its as Values)[key] || ''}`]);
  return {
    record: Object.fromEntries([...values, ...owners]),
    photos: (its.attachments ?? []).map((it) => it.atcht_url_tx || it.file_url || '').filter(Boolean),
  };
}

/** With what follows from a choice: blocks lie in a ward, localities in a block, and make the address. */
export function followed(before: Values, now: Values, lists: FormFields): Values {
  const isNew = (key: string) => !!now[key] && !sameId(before[key], now[key]);
  if (isNew('asmnt_wrd_id')) return { ...now, asmnt_blck_id: '' };
  if (isNew('asmnt_blck_id')) return { ...now, asmnt_lclty_id: '' };
  // An admin ward is no part of the address.
  const lacksAddress = isNew('asmnt_admn_wrd_id') && isNothing(now['adrs_txt']);
  if (!isNew('asmnt_lclty_id') && !lacksAddress) return now;
  const { lclty_nm, blck_nm, asmnt_wrd_nm } = chosen(now, lists);
  return { ...now, adrs_txt: [lclty_nm, blck_nm, asmnt_wrd_nm].filter(Boolean).join(', ') };
}

/** Without what the lists don't have: that is to be chosen anew, unless it stood there `before` an empty list. */
export function choosable(record: Values, lists: FormFields, before: Values = {}): Values {
  const gone = CHOSEN.filter(
    ([key, list, id]) =>
      record[key] &&
      (lists[list].length || !sameId(record[key], before[key])) &&
      !lists[list].some((it) => sameId(it[id], record[key])),
  );
  return { ...record, ...Object.fromEntries(gone.map(([key]) => [key, ''])) };
}

function chosen(record: Values, lists: FormFields): Values {
  return Object.fromEntries(
    CHOSEN.flatMap(([key, list, id, names]) => {
      const entry = lists[list].find((it) => sameId(it[id], record[key]));
      const repeated = Object.entries(names).map(([name, from]) => [name, entry?.[from] ?? '']);
      return [[key, entry ?? ''], ...repeated];
    }),
  );
}

const attached = (photos: readonly string[]) =>
  photos.map((url) => ({ url, fl_type: 'image/jpeg', fl_name: '' }));

/** A new property, whole. */
export function addition({ record, photos }: Typed, lists: FormFields): Values {
  return {
    ...Object.fromEntries(TYPED.map((key) => [key, record[key] ?? ''])),
    ...chosen(record, lists),
    lclty_nu: '',
    asmnt_usg_nm: '',
    apartmentId: '',
    apartmentName: '',
    apartmentUnitNumber: '',
    isApartmentUnit: false,
    owners: ownersIn(record).map(([, owner]) => owner),
    ...(photos.length && { attachments: attached(photos) }),
  };
}

/** What differs from the record as it was loaded, and all photos with it; undefined when nothing does. */
export function changesOf(before: Typed, now: Typed, lists: FormFields): Values | undefined {
  const typed = TYPED.filter((key) => `${before.record[key] ?? ''}` !== `${now.record[key] ?? ''}`);
  const [was, is] = [chosen(before.record, lists), chosen(now.record, lists)];
  const picked = Object.keys(is).filter((key) => !same(was[key], is[key]));
  const [had, owners] = [ownersIn(before.record), ownersIn(now.record)];
  const hasOtherPhotos = !same(before.photos, now.photos);
  const changes = {
    ...Object.fromEntries(typed.map((key) => [key, now.record[key]])),
    ...Object.fromEntries(picked.map((key) => [key, is[key]])),
    ...(!same(had, owners) && {
      owners: owners.map(([key, owner]) => ({ ...owner, ownr_id: (!isNew(key) && owner.ownr_id) || null })),
    }),
  };
  if (!Object.keys(changes).length && !hasOtherPhotos) return undefined;
  return { ...changes, ...((now.photos.length || hasOtherPhotos) && { attachments: attached(now.photos) }) };
}

const textsOf = (owners: readonly Owner[]) =>
  owners.map(({ aadhaar_nu, ownr_nm, ph_nu }) =>
    [aadhaar_nu, ownr_nm, ph_nu].map((it) => `${it ?? ''}`.trim()).join(),
  );
const sameOnes = (a: readonly string[], b: readonly string[]) => same(a.toSorted(), b.toSorted());

/** Whether a property on record says what was sent of it. */
export function says({ record, photos }: Typed, { owners, attachments, ...sent }: Values): boolean {
  const choice = (key: string) => CHOSEN.find(([chosen]) => chosen === key);
  const valueOf = (key: string) => (choice(key) ? (sent[key] as Entry)[choice(key)![2]] : sent[key]);
  return (
    Object.keys(sent).every((key) => !(key in record) || sameValue(record[key], valueOf(key))) &&
    (!owners || sameOnes(textsOf(ownersIn(record).map(([, owner]) => owner)), textsOf(owners as Owner[]))) &&
    (!attachments ||
      sameOnes(
        photos,
        (attachments as { url: string }[]).map(({ url }) => url),
      ))
  );
}
