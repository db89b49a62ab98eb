import type { Together } from '@app/providers/records/changes';
import { sameId } from '@app/providers/same';
import { Values, isNothing } from '@app/ui/fields/fields';
import { Assessment, Id, Owner } from './assessments.records';
import { isNew, keyOf, ownersIn, personOf, underKeysOf } from './owners';

type FieldOption = Readonly<Record<string, Id>>;

/** The lists that a property's usage and place are chosen from. */
export interface FormFields {
  usage: FieldOption[];
  wrd_lst: FieldOption[];
  blck_lst: FieldOption[];
  lclty_lst: FieldOption[];
  admn_wrd_lst: FieldOption[];
}

/** A property as the form holds it: texts, of what is chosen the ids, of photos the addresses. */
export interface Typed {
  record: Values;
  photos: readonly string[];
  /** the owners as they stand on record, by their keys */
  stored?: Readonly<Record<string, Owner>>;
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

/** The form shows no 0; one that was `sent` is found again. */
export function typedOf(its: Assessment, sent?: Values | null): Typed {
  const keys = [...TYPED, ...CHOSEN.map(([key]) => key)];
  const stored = (its.owners ?? []).map((owner, i, all) => {
    const isAgain = all.slice(0, i).some((it) => sameId(it.ownr_id, owner.ownr_id));
    return [`${keyOf(owner, i)}${isAgain ? `.${i}` : ''}`, owner] as const;
  });
  const owners = stored.map(([key, owner]) => [
    key,
    { ownr_id: owner.ownr_id ?? '', ...personOf(owner), ownerFieldsEnabled: true },
  ]);
  const values = keys.map((key) => [key, `${(its as Values)[key] || (sent?.[key] === '0' && '0') || ''}`]);
  return {
    record: Object.fromEntries([...values, ...owners]),
    photos: (its.attachments ?? []).map((it) => it.atcht_url_tx || it.file_url || '').filter(Boolean),
    stored: Object.fromEntries(stored),
  };
}

/** A place is chosen from above, and makes the address. */
export const TOGETHER: Together = [['asmnt_wrd_id', 'asmnt_blck_id', 'asmnt_lclty_id', 'adrs_txt']];

const PHOTO = 'photo ';

/** What colleagues change each for itself, owners and photos one by one. */
export const valuesOf = ({ record, photos }: Typed): Values => ({
  ...record,
  ...Object.fromEntries(
    // A new one has no id before others know them.
    ownersIn(record).map(([key, owner]) => [
      key,
      { ...personOf(owner), ...(!isNew(key) && { ownr_id: owner.ownr_id }) },
    ]),
  ),
  ...Object.fromEntries(photos.map((url) => [`${PHOTO}${url}`, url])),
});

/** The property with these values. */
export const withValues = ({ record }: Typed, values: Values): Typed => ({
  record: {
    ...values,
    ...Object.fromEntries(
      ownersIn(values).map(([key, person]) => [
        key,
        { ...(record[key] as Owner | null), ...person, ownerFieldsEnabled: true },
      ]),
    ),
  },
  photos: Object.entries(values).flatMap(([key, url]) => (key.startsWith(PHOTO) && url ? `${url}` : [])),
});

/** For what was known and isn't there any more: nothing. */
export const gone = (values: Values, known: Values): Values =>
  Object.fromEntries(Object.keys(known).flatMap((key) => (key in values ? [] : [[key, null]])));

/** A property on record as the form, or what was `sent` from it, knows it. */
export function asKnown(now: Typed, known: Values, sent: Values = {}): Typed {
  const record = underKeysOf(known, sent, now.record);
  return { ...now, record: { ...record, ...gone(valuesOf({ ...now, record }), { ...known, ...sent }) } };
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

/** What is still said of an owner as it stands on record: a number stays one. */
const untouched = (typed: Owner, stored: Owner = {}) =>
  Object.fromEntries(
    Object.entries(personOf(stored)).flatMap(([key, text]) =>
      text && text === typed[key as keyof Owner] ? [[key, stored[key as keyof Owner]]] : [],
    ),
  );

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
      owners: owners.map(([key, owner]) => {
        // What was looked up for a new one isn't the id on record.
        const its = isNew(key) ? (before.record[key] as Owner | undefined) : owner;
        return { ...owner, ...untouched(owner, before.stored?.[key]), ownr_id: its?.ownr_id || null };
      }),
    }),
  };
  if (!Object.keys(changes).length && !hasOtherPhotos) return undefined;
  return { ...changes, ...((now.photos.length || hasOtherPhotos) && { attachments: attached(now.photos) }) };
}
