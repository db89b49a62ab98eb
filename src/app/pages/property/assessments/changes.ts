import { sameId } from '@app/providers/api-service/same-id';
import { Values, isNothing } from '@app/ui/fields/fields';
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
  record: Values;
  owners: readonly OwnerTyped[];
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

/** With the ids that the server has given to those who were added. */
export const recognised = (owners: readonly OwnerTyped[], stored: readonly OwnerTyped[]) =>
  owners.map(
    (owner) =>
      (!owner.ownr_id && stored.find((it) => it.ownr_nm === owner.ownr_nm && it.ph_nu === owner.ph_nu)) ||
      owner,
  );

/** With what colleagues have changed since: whom they added, took out or renamed while the user didn't. */
export function merged(
  owners: readonly OwnerTyped[],
  before: readonly OwnerTyped[],
  stored: readonly OwnerTyped[],
): OwnerTyped[] {
  const find = (all: readonly OwnerTyped[], { ownr_id }: OwnerTyped) =>
    ownr_id ? all.find((it) => sameId(it.ownr_id, ownr_id)) : undefined;
  const isUntouched = (owner: OwnerTyped) => same(owner, find(before, owner));
  return [
    ...owners.flatMap((owner) => (isUntouched(owner) ? (find(stored, owner) ?? []) : owner)),
    ...stored.filter((owner) => owner.ownr_id && !find(before, owner) && !find(owners, owner)),
  ];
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
  const owners = (its.owners ?? []).map(({ ownr_id, aadhaar_nu, ownr_nm, ph_nu }) => ({
    ownr_id: ownr_id ?? '',
    aadhaar_nu: aadhaar_nu ?? '',
    ownr_nm: ownr_nm ?? '',
    ph_nu: ph_nu ?? '',
    ownerFieldsEnabled: true,
  }));
  return {
    record: Object.fromEntries(keys.map((key) => [key, `${(its as Values)[key] || ''}`])),
    owners: owners.length ? owners : [NO_OWNER],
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
export function addition({ record, owners, photos }: Typed, lists: FormFields): Values {
  return {
    ...Object.fromEntries(TYPED.map((key) => [key, record[key] ?? ''])),
    ...chosen(record, lists),
    asmnt_usg_nm: '',
    apartmentId: '',
    apartmentName: '',
    apartmentUnitNumber: '',
    isApartmentUnit: false,
    owners,
    ...(photos.length && { attachments: attached(photos) }),
  };
}

/** What differs from the record as it was loaded; undefined when nothing does. */
export function changesOf(before: Typed, now: Typed, lists: FormFields): Values | undefined {
  const typed = TYPED.filter((key) => `${before.record[key] ?? ''}` !== `${now.record[key] ?? ''}`);
  const [was, is] = [chosen(before.record, lists), chosen(now.record, lists)];
  const picked = Object.keys(is).filter((key) => !same(was[key], is[key]));
  const changes = {
    ...Object.fromEntries(typed.map((key) => [key, now.record[key]])),
    ...Object.fromEntries(picked.map((key) => [key, is[key]])),
    ...(!same(before.owners, now.owners) && {
      owners: now.owners.map((owner) => ({ ...owner, ownr_id: owner.ownr_id || null })),
    }),
    ...(!same(before.photos, now.photos) && { attachments: attached(now.photos) }),
  };
  return Object.keys(changes).length ? changes : undefined;
}
