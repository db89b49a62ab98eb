import { sameId, sameValue } from '@app/providers/same';
import { Field, Values, isNothing } from '@app/ui/fields/fields';
import { Assessment, Id, Owner } from './assessments.records';

type Entry = Readonly<Record<string, Id>>;

/** The lists that a property's usage and place are chosen from. */
export interface FormFields {
  usage: Entry[];
  wrd_lst: Entry[];
  blck_lst: Entry[];
  lclty_lst: Entry[];
  admn_wrd_lst: Entry[];
}

export interface OwnerTyped extends Owner {
  /** Name and phone can be typed once the number has been looked up. */
  ownerFieldsEnabled: boolean;
}

/** A property as the form holds it: texts, of what is chosen the ids, of photos the addresses. */
export interface Typed {
  /** Each value of an owner stands for itself here, so that colleagues may change the others. */
  record: Values;
  photos: readonly string[];
}

export const NO_OWNER: OwnerTyped = {
  ownr_id: '',
  aadhaar_nu: '',
  ownr_nm: '',
  ph_nu: '',
  ownerFieldsEnabled: false,
};

const same = (a: unknown, b: unknown) => JSON.stringify(a) === JSON.stringify(b);

/** Whose value a field holds: by the owner's id, or `new0` and so on for those without one. */
const OWNER = /^owner (\S+) (\w+)$/;
const OWNER_LABELS: Record<string, string> = {
  aadhaar_nu: 'Aadhaar Number',
  ownr_nm: 'Owner Name',
  ph_nu: 'Phone Number',
};

const valuesOf = (id: unknown, owner: object): Values =>
  Object.fromEntries(Object.entries(owner).map(([field, value]) => [`owner ${id} ${field}`, value]));
const idsIn = (record: Values) => [
  ...new Set(Object.keys(record).flatMap((key) => OWNER.exec(key)?.[1] ?? [])),
];
const ownerIn = (record: Values, id: string): Values =>
  Object.fromEntries(
    Object.entries(record).flatMap(([key, value]) => {
      const [, its, field] = OWNER.exec(key) ?? [];
      return its === id ? [[field, value]] : [];
    }),
  );

/** The owners of an assessment, without those who were taken out. */
export const ownersIn = (record: Values): OwnerTyped[] =>
  idsIn(record)
    .map((id) => ownerIn(record, id))
    .filter((owner) => 'ownerFieldsEnabled' in owner && !owner['isGone'])
    .map((owner) => ({ ...NO_OWNER, ...owner }));

/** What others among these fields are called. */
export const ownerFields = (keys: readonly string[]): Field[] =>
  keys.flatMap((key) => ({ key, label: OWNER_LABELS[OWNER.exec(key)?.[2] ?? ''] })).filter((it) => it.label);

/** With the owners of an earlier record who are gone since. */
export function withGone(record: Values, before: Values): Values {
  const there = idsIn(record);
  const gone = idsIn(before).filter((id) => !there.includes(id) && !id.startsWith('new'));
  return Object.assign(
    {},
    record,
    ...gone.map((id) => valuesOf(id, { ...ownerIn(before, id), isGone: true })),
  );
}

/** With the owners as the user has them now. */
export function withOwners(record: Values, owners: readonly OwnerTyped[]): Values {
  const others = Object.fromEntries(Object.entries(record).filter(([key]) => !OWNER.test(key)));
  const known = idsIn(record);
  const idOf = ({ ownr_id }: OwnerTyped, i: number) => (known.includes(`${ownr_id}`) ? ownr_id : `new${i}`);
  return withGone(Object.assign(others, ...owners.map((it, i) => valuesOf(idOf(it, i), it))), record);
}

/** The ids that the server has given to owners who were sent as new ones. */
export function idsGiven(sent: Values, now: Values): ReadonlyMap<string, string> {
  const isLike = (a: Values, b: Values) => ['ownr_nm', 'ph_nu'].every((key) => sameValue(a[key], b[key]));
  const given = idsIn(sent)
    .filter((id) => id.startsWith('new'))
    .map((id) => [id, idsIn(now).find((it) => isLike(ownerIn(now, it), ownerIn(sent, id)))] as const);
  return new Map(given.filter((it): it is [string, string] => !!it[1]));
}

export function renamed(record: Values, ids: ReadonlyMap<string, string>): Values {
  return Object.fromEntries(
    Object.entries(record).flatMap(([key, value]) => {
      const [, id, field] = OWNER.exec(key) ?? [];
      const given = ids.get(id);
      if (!given) return [[key, value]];
      return field in OWNER_LABELS ? [[`owner ${given} ${field}`, value]] : [];
    }),
  );
}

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
  const owners = (its.owners ?? []).map(({ ownr_id, aadhaar_nu, ownr_nm, ph_nu }, i) =>
    valuesOf(ownr_id || `new${i}`, {
      ownr_id: ownr_id ?? '',
      aadhaar_nu: aadhaar_nu ?? '',
      ownr_nm: ownr_nm ?? '',
      ph_nu: ph_nu ?? '',
      ownerFieldsEnabled: true,
    }),
  );
  const values = keys.map((key) => [key, `${(its as Values)[key] || ''}`]);
  return {
    record: Object.assign(Object.fromEntries(values), ...owners),
    photos: (its.attachments ?? []).map((it) => it.atcht_url_tx || it.file_url || '').filter(Boolean),
  };
}

/** With what follows from a choice: blocks lie in a ward, localities in a block, and make the address. */
export function followed(before: Values, now: Values, lists: FormFields): Values {
  const isNew = (key: string) => !!now[key] && !sameId(before[key], now[key]);
  if (isNew('asmnt_wrd_id')) return { ...now, asmnt_blck_id: '', asmnt_lclty_id: '' };
  if (isNew('asmnt_blck_id')) return { ...now, asmnt_lclty_id: '' };
  // An admin ward is no part of the address.
  const lacksAddress = isNew('asmnt_admn_wrd_id') && isNothing(now['adrs_txt']);
  if (!isNew('asmnt_lclty_id') && !lacksAddress) return now;
  const { lclty_nm, blck_nm, asmnt_wrd_nm } = chosen(now, lists);
  return { ...now, adrs_txt: [lclty_nm, blck_nm, asmnt_wrd_nm].filter(Boolean).join(', ') };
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
    asmnt_usg_nm: '',
    apartmentId: '',
    apartmentName: '',
    apartmentUnitNumber: '',
    isApartmentUnit: false,
    owners: ownersIn(record),
    ...(photos.length && { attachments: attached(photos) }),
  };
}

/** What differs from the record as it was loaded; undefined when nothing does. */
export function changesOf(before: Typed, now: Typed, lists: FormFields): Values | undefined {
  const typed = TYPED.filter((key) => `${before.record[key] ?? ''}` !== `${now.record[key] ?? ''}`);
  const [was, is] = [chosen(before.record, lists), chosen(now.record, lists)];
  const picked = Object.keys(is).filter((key) => !same(was[key], is[key]));
  const [had, owners] = [ownersIn(before.record), ownersIn(now.record)];
  const changes = {
    ...Object.fromEntries(typed.map((key) => [key, now.record[key]])),
    ...Object.fromEntries(picked.map((key) => [key, is[key]])),
    ...(!same(had, owners) && {
      owners: owners.map((owner) => ({ ...owner, ownr_id: owner.ownr_id || null })),
    }),
    ...(!same(before.photos, now.photos) && { attachments: attached(now.photos) }),
  };
  return Object.keys(changes).length ? changes : undefined;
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
    (!owners || sameOnes(textsOf(ownersIn(record)), textsOf(owners as Owner[]))) &&
    (!attachments ||
      sameOnes(
        photos,
        (attachments as { url: string }[]).map(({ url }) => url),
      ))
  );
}
