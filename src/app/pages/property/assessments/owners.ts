import { HALF_TYPED_CHECKSUM, checksumOf, isChecksum } from '@app/providers/aadhaar';
import { sameId, sameValue, toComparableText } from '@app/providers/compare';
import { Values } from '@app/ui/fields/fields';
import { Owner } from './assessments.records';

/**
 * Key of an owner's Aadhaar number while the form is open. By law, a phone must not store the number. Neither drafts nor
 * JSON contain values whose key is a symbol: they only have the checksum in `aadhaar_nu`.
 */
export const AADHAAR_NUMBER_KEY = Symbol('Aadhaar number');

export interface FormOwner extends Owner {
  [AADHAAR_NUMBER_KEY]?: string;
  /** False until a new owner is looked up by Aadhaar number, or until a number missing in the draft is entered. */
  ownerFieldsEnabled: boolean;
  /** The name and phone number found by a new Aadhaar number, such as `['Sita 9000010001', '9000010001']`. */
  found?: readonly string[];
}

export const EMPTY_OWNER: FormOwner = {
  ownr_id: '',
  aadhaar_nu: '',
  ownr_nm: '',
  ph_nu: '',
  ownerFieldsEnabled: false,
};

const OWNER_KEY = /^owner \S+$/;
export const ownerKeyOf = ({ ownr_id }: Owner, index: number) => `owner ${ownr_id || `new${index}`}`;
export const isNewOwner = (key: string) => key.startsWith(ownerKeyOf({}, 0).slice(0, -1));

/** Returns the owners among a property's values, without removed ones, which are null. */
export const ownersIn = (record: Values) =>
  Object.entries(record).filter((it): it is [string, FormOwner] => OWNER_KEY.test(it[0]) && !!it[1]);

/**
 * Returns the key of an owner whom the user adds, such as `owner new1798675200000/9/10`. It ends with the ids of all
 * owners on record (`stored`): none of them can be the new one, even with the same name or number.
 */
export const createOwnerKey = (stored: Values) =>
  [ownerKeyOf({}, Date.now()), ...ownersIn(stored).map(([, { ownr_id }]) => ownr_id)].join('/');
/** Whether an owner was already on record when the user added the new one. */
const existedBefore = ({ ownr_id }: Owner, newOwnerKey: string) =>
  newOwnerKey.split('/').some((id) => sameId(id, ownr_id));

/** Removes an owner from the form. For a stored owner, null marks the removal. */
export function omitOwner(record: Values, key: string): Values {
  const { [key]: removed, ...others } = record;
  return isNewOwner(key) ? others : { ...record, [key]: null };
}

/** Returns an owner's Aadhaar number; undefined if the owner is from a draft, which has only its checksum. */
export const aadhaarNumberOf = (owner: Owner & Partial<FormOwner>): string | undefined =>
  owner[AADHAAR_NUMBER_KEY] ??
  (isChecksum(owner.aadhaar_nu) ? undefined : toComparableText(owner.aadhaar_nu));

/** Returns the checksum of an owner's number; undefined if the record doesn't have that owner. */
const findChecksum = (record: Values, key: string) =>
  (record[key] as FormOwner | null | undefined)?.aadhaar_nu;

export const createAadhaarValues = (number?: string) => ({
  aadhaar_nu: checksumOf(number),
  [AADHAAR_NUMBER_KEY]: number,
});

/** Returns an owner for a request, with the Aadhaar number instead of its checksum. */
export const toRequestOwner = (owner: FormOwner): FormOwner => ({
  ownr_id: owner.ownr_id,
  aadhaar_nu: aadhaarNumberOf(owner),
  ownr_nm: owner.ownr_nm,
  ph_nu: owner.ph_nu,
  ownerFieldsEnabled: owner.ownerFieldsEnabled,
});

/** Returns an owner's number, name and phone as texts, to compare them. */
export const toComparableOwner = (owner: Owner) => ({
  aadhaar_nu: checksumOf(toComparableText(owner.aadhaar_nu)),
  [AADHAAR_NUMBER_KEY]: aadhaarNumberOf(owner),
  ownr_nm: toComparableText(owner.ownr_nm),
  ph_nu: toComparableText(owner.ph_nu),
});

/**
 * Completes owners from a draft, which lacks their Aadhaar numbers. A number comes from the `stored` property if it is
 * still the same there. Any other number may be somebody else's.
 */
export function restoreAadhaarNumbers(record: Values, stored: Values): Values {
  // An empty number is checked, too: the user may have been about to enter another one.
  const owners = ownersIn(record).filter(
    ([key, owner]) =>
      owner[AADHAAR_NUMBER_KEY] === undefined && (owner.aadhaar_nu || findChecksum(stored, key)),
  );
  const completed = owners.map(([key, owner]): [string, FormOwner] => {
    // A new owner may be saved by now, under another key. With the number from there, the form notices the duplicate.
    const twin = ownersIn(stored).find(([, it]) => it.aadhaar_nu === owner.aadhaar_nu)?.[1];
    const now = (stored[key] ?? twin) as FormOwner | null | undefined;
    const isKnown = !!now && now.aadhaar_nu === owner.aadhaar_nu;
    // A new owner without a name may not have been looked up yet.
    const ownerFieldsEnabled = isKnown && (key in stored || !!owner.ownr_nm);
    return [key, { ...owner, ...(isKnown && createAadhaarValues(aadhaarNumberOf(now))), ownerFieldsEnabled }];
  });
  return { ...record, ...Object.fromEntries(completed) };
}

/** Whether two owners have the same Aadhaar number. After a restart, only checksums can be compared. */
export function haveSameAadhaarNumber(a: Owner, b: Owner): boolean {
  const [one, other] = [a, b].map(aadhaarNumberOf);
  if (one !== undefined && other !== undefined) return !!one && one === other;
  const checksum = checksumOf(a.aadhaar_nu);
  return checksum !== HALF_TYPED_CHECKSUM && checksum === checksumOf(b.aadhaar_nu);
}

/** Whether two owners without an Aadhaar number have the same name and phone number. */
export const haveSameNameAndPhone = (a: Owner, b: Owner) =>
  !a.aadhaar_nu && !b.aadhaar_nu && sameValue(a.ownr_nm, b.ownr_nm) && sameValue(a.ph_nu, b.ph_nu);

/** Ways to tell whether two records describe the same owner, the surest first. */
const OWNER_MATCHERS: ((a: Owner, b: Owner, isSent: boolean) => boolean)[] = [
  haveSameAadhaarNumber,
  (a, b, isSent) =>
    sameValue(a.ownr_nm, b.ownr_nm) &&
    sameValue(a.ph_nu, b.ph_nu) &&
    (isSent || !haveDifferentAadhaarNumbers(a, b)),
  // A colleague may have corrected the phone number. The name must be the same: families share phones.
  (a, b, isSent) => isSent && !haveDifferentAadhaarNumbers(a, b) && sameValue(a.ownr_nm, b.ownr_nm),
];
const haveDifferentAadhaarNumbers = (a: Owner, b: Owner) =>
  !!a.aadhaar_nu && !!b.aadhaar_nu && !haveSameAadhaarNumber(a, b);

/** Gives the stored owners the same keys as in the form, so that nobody appears twice. */
export function matchOwnerKeys(mine: Values, sent: Values, now: Values, checks = OWNER_MATCHERS): Values {
  const added = ownersIn({ ...mine, ...sent }).filter(([key]) => isNewOwner(key) && !(key in now));
  const formKeys = new Map<string, string>();
  for (const isLike of checks)
    for (const [key, owner] of added) {
      const candidates = ownersIn(now).filter(
        ([other, it]) => !(other in mine) && !formKeys.has(other) && !existedBefore(it, key),
      );
      const match = candidates.find(([, it]) => isLike(it, owner, key in sent));
      if (match && ![...formKeys.values()].includes(key)) formKeys.set(match[0], key);
    }
  return Object.fromEntries(Object.entries(now).map(([key, value]) => [formKeys.get(key) ?? key, value]));
}

/** Describes changes of owners, such as "Owner Sita: removed". */
export const describeOwnerChanges = (keys: readonly string[], before: Values, values: Values) =>
  keys
    .filter((key) => OWNER_KEY.test(key))
    .map((key) => {
      const [was, is] = [before[key], values[key]] as (FormOwner | null | undefined)[];
      const text = is ? [is.ownr_nm, is.ph_nu, aadhaarNumberOf(is)].filter(Boolean).join(' ') : 'removed';
      return `${['Owner', was?.ownr_nm].filter(Boolean).join(' ')}: ${text}`;
    });
