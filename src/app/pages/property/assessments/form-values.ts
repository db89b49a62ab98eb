import type { ValueGroups } from '@app/providers/records/changes';
import type { SentRequest } from '@app/providers/records/sent-request';
import { sameId, toComparableText } from '@app/providers/compare';
import { Values, isBlank } from '@app/ui/fields/fields';
import { Assessment, Id, Owner } from './assessments.records';
import {
  haveSameNameAndPhone,
  haveSameAadhaarNumber,
  isNewOwner,
  ownerKeyOf,
  ownersIn,
  toComparableOwner,
  toRequestOwner,
  matchOwnerKeys,
} from './owners';

type ServerOption = Readonly<Record<string, Id>>;

/** The options for a property's usage, ward, block, locality and admin ward. */
export interface OptionLists {
  usage: ServerOption[];
  wrd_lst: ServerOption[];
  blck_lst: ServerOption[];
  lclty_lst: ServerOption[];
  admn_wrd_lst: ServerOption[];
}

/** The values in the form for a property. */
export interface FormValues {
  /** texts, ids of the chosen options, and the owners, each under a key such as `owner 9` */
  record: Values;
  photos: readonly string[];
  storedOwners?: Readonly<Record<string, Owner>>;
}

const isEqual = (a: unknown, b: unknown) => JSON.stringify(a) === JSON.stringify(b);

/** Fields with options. Requests also contain the name and number of the chosen option. */
const SELECT_FIELDS = [
  ['asmnt_wrd_id', 'wrd_lst', 'wrd_id', { asmnt_wrd_nm: 'wrd_nm', asmnt_wrd_nu: 'wrd_nu' }],
  ['asmnt_blck_id', 'blck_lst', 'blck_id', { blck_nm: 'blck_nm', blck_nu: 'blck_nu' }],
  ['asmnt_lclty_id', 'lclty_lst', 'lclty_id', { lclty_nm: 'lclty_nm', lclty_nu: 'lclty_nu' }],
  ['asmnt_admn_wrd_id', 'admn_wrd_lst', 'wrd_id', { admn_wrd_nm: 'wrd_nm', admn_wrd_nu: 'wrd_nu' }],
  ['asmnt_usg_id', 'usage', 'asmnt_usg_id', {}],
] as const;

const TEXT_KEYS = ['asmnt_nu', 'site_extnt_ct', 'lat', 'lng', 'flr_ct', 'plnth_ara_ct', 'hs_nu', 'adrs_txt'];

/** Converts a stored property to the form's values. The server's 0 becomes an empty field. */
export function toFormValues(property: Assessment, sent?: Values | null): FormValues {
  const keys = [...TEXT_KEYS, ...SELECT_FIELDS.map(([key]) => key)];
  const stored = (property.owners ?? []).map((owner, i, all) => {
    const isRepeated = all.slice(0, i).some((it) => sameId(it.ownr_id, owner.ownr_id));
    return [`${ownerKeyOf(owner, i)}${isRepeated ? `.${i}` : ''}`, owner] as const;
  });
  const owners = stored.map(([key, owner]) => [
    key,
    { ownr_id: owner.ownr_id ?? '', ...toComparableOwner(owner), ownerFieldsEnabled: true },
  ]);
  const values = keys.map((key) => [
    key,
    `${(property as Values)[key] || (sent?.[key] === '0' && '0') || ''}`,
  ]);
  return {
    record: Object.fromEntries([...values, ...owners]),
    photos: (property.attachments ?? []).map((it) => it.atcht_url_tx || it.file_url || '').filter(Boolean),
    storedOwners: Object.fromEntries(stored),
  };
}

/** A merge takes these values all from the user, or all from a colleague. */
export const VALUE_GROUPS: ValueGroups = [['asmnt_wrd_id', 'asmnt_blck_id', 'asmnt_lclty_id', 'adrs_txt']];

const PHOTO_PREFIX = 'photo ';

/** Returns a property's values by key, for comparing and merging. */
export const toMergeValues = ({ record, photos }: FormValues): Values => ({
  ...record,
  ...Object.fromEntries(
    // Don't compare the id of a new owner: only the server assigns it.
    ownersIn(record).map(([key, owner]) => [
      key,
      { ...toComparableOwner(owner), ...(!isNewOwner(key) && { ownr_id: owner.ownr_id }) },
    ]),
  ),
  ...Object.fromEntries(photos.map((url) => [`${PHOTO_PREFIX}${url}`, url])),
});

/** Turns merged values back into a property: the reverse of `toMergeValues()`. */
export const fromMergeValues = ({ record }: FormValues, values: Values): FormValues => ({
  record: {
    ...values,
    ...Object.fromEntries(
      ownersIn(values).map(([key, person]) => [
        key,
        { ...(record[key] as Owner | null), ...person, ownerFieldsEnabled: true },
      ]),
    ),
  },
  photos: Object.entries(values).flatMap(([key, url]) =>
    key.startsWith(PHOTO_PREFIX) && url ? `${url}` : [],
  ),
});

/** Returns null for each value that was removed, such as `{ 'owner 9': null }`. */
export const markRemovedAsNull = (values: Values, known: Values): Values =>
  Object.fromEntries(Object.keys(known).flatMap((key) => (key in values ? [] : [[key, null]])));

/**
 * Gives new owners who were saved without a reply the same keys as in those saves. The draft has these keys, too:
 * otherwise the owners would appear twice after a restart. Only sure matches count, because the user isn't asked.
 */
export const assignSentOwnerKeys = (now: FormValues, sent?: SentRequest): FormValues => ({
  ...now,
  record: [sent?.changedValues, sent?.valuesOfEarlierTries].reduce<Values>(
    (record, values) =>
      matchOwnerKeys(values ?? {}, {}, record, [haveSameAadhaarNumber, haveSameNameAndPhone]),
    now.record,
  ),
});

/** Gives the stored property the same keys as the form, so that the two can be compared. */
export function matchStoredOwnersToForm(stored: FormValues, known: Values, sent: Values = {}): FormValues {
  const record = matchOwnerKeys(known, sent, stored.record);
  return {
    ...stored,
    record: { ...record, ...markRemovedAsNull(toMergeValues({ ...stored, record }), { ...known, ...sent }) },
  };
}

/**
 * Choosing a ward empties the block, a block empties the locality, and a locality fills in the address. An admin ward
 * fills in the address only if that is empty.
 */
export function updateDependentFields(before: Values, now: Values, lists: OptionLists): Values {
  const isNewChoice = (key: string) => !!now[key] && !sameId(before[key], now[key]);
  if (isNewChoice('asmnt_wrd_id')) return { ...now, asmnt_blck_id: '' };
  if (isNewChoice('asmnt_blck_id')) return { ...now, asmnt_lclty_id: '' };
  const lacksAddress = isNewChoice('asmnt_admn_wrd_id') && isBlank(now['adrs_txt']);
  if (!isNewChoice('asmnt_lclty_id') && !lacksAddress) return now;
  const { lclty_nm, blck_nm, asmnt_wrd_nm } = findSelectedOptions(now, lists);
  return { ...now, adrs_txt: [lclty_nm, blck_nm, asmnt_wrd_nm].filter(Boolean).join(', ') };
}

/**
 * Empties fields whose option is no longer offered, so that the user chooses again. If a field's whole list is empty,
 * the stored value stays.
 */
export function clearMissingOptions(record: Values, lists: OptionLists, before: Values = {}): Values {
  const missing = SELECT_FIELDS.filter(
    ([key, list, id]) =>
      record[key] &&
      (lists[list].length || !sameId(record[key], before[key])) &&
      !lists[list].some((it) => sameId(it[id], record[key])),
  );
  return { ...record, ...Object.fromEntries(missing.map(([key]) => [key, ''])) };
}

function findSelectedOptions(record: Values, lists: OptionLists): Values {
  return Object.fromEntries(
    SELECT_FIELDS.flatMap(([key, list, id, names]) => {
      const option = lists[list].find((it) => sameId(it[id], record[key]));
      const repeated = Object.entries(names).map(([name, from]) => [name, option?.[from] ?? '']);
      return [[key, option ?? ''], ...repeated];
    }),
  );
}

const toAttachments = (photos: readonly string[]) =>
  photos.map((url) => ({ url, fl_type: 'image/jpeg', fl_name: '' }));

export function createNewAssessment({ record, photos }: FormValues, lists: OptionLists): Values {
  return {
    ...Object.fromEntries(TEXT_KEYS.map((key) => [key, record[key] ?? ''])),
    ...findSelectedOptions(record, lists),
    lclty_nu: '',
    asmnt_usg_nm: '',
    apartmentId: '',
    apartmentName: '',
    apartmentUnitNumber: '',
    isApartmentUnit: false,
    owners: ownersIn(record).map(([, owner]) => toRequestOwner(owner)),
    ...(photos.length && { attachments: toAttachments(photos) }),
  };
}

/** Returns the values that the user hasn't changed, exactly as the server sent them. */
const findUnchangedValues = (typed: Owner, stored: Owner = {}) =>
  Object.fromEntries(
    (['aadhaar_nu', 'ownr_nm', 'ph_nu'] as const)
      .filter((key) => toComparableText(stored[key]) && toComparableText(stored[key]) === typed[key])
      .map((key) => [key, stored[key]]),
  );

/** Returns the changed values and all photos; undefined if nothing has changed. */
export function findChanges(before: FormValues, now: FormValues, lists: OptionLists): Values | undefined {
  const typed = TEXT_KEYS.filter((key) => `${before.record[key] ?? ''}` !== `${now.record[key] ?? ''}`);
  const [chosenBefore, chosenNow] = [
    findSelectedOptions(before.record, lists),
    findSelectedOptions(now.record, lists),
  ];
  const picked = Object.keys(chosenNow).filter((key) => !isEqual(chosenBefore[key], chosenNow[key]));
  const [ownersBefore, owners] = [before, now].map(({ record }) =>
    ownersIn(record).map(([key, owner]) => [key, toRequestOwner(owner)] as const),
  );
  const hasOtherPhotos = !isEqual(before.photos, now.photos);
  const changes = {
    ...Object.fromEntries(typed.map((key) => [key, now.record[key]])),
    ...Object.fromEntries(picked.map((key) => [key, chosenNow[key]])),
    ...(!isEqual(ownersBefore, owners) && {
      owners: owners.map(([key, owner]) => {
        // For a new owner, send the id in the stored property, if any, not the one found by Aadhaar number.
        const stored = isNewOwner(key) ? (before.record[key] as Owner | undefined) : owner;
        return {
          ...owner,
          ...findUnchangedValues(owner, before.storedOwners?.[key]),
          ownr_id: stored?.ownr_id || null,
        };
      }),
    }),
  };
  if (!Object.keys(changes).length && !hasOtherPhotos) return undefined;
  return {
    ...changes,
    ...((now.photos.length || hasOtherPhotos) && { attachments: toAttachments(now.photos) }),
  };
}
