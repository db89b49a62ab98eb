import { sameValue, textOf } from '@app/providers/same';
import { Values } from '@app/ui/fields/fields';
import { Owner } from './assessments.records';

export interface OwnerTyped extends Owner {
  /** Whether name and phone can be typed. For a new owner, the Aadhaar number has to be looked up first. */
  ownerFieldsEnabled: boolean;
}

export const NO_OWNER: OwnerTyped = {
  ownr_id: '',
  aadhaar_nu: '',
  ownr_nm: '',
  ph_nu: '',
  ownerFieldsEnabled: false,
};

/**
 * Matches the keys of owners in a property's form, such as `owner 9`. Each owner is one value with name and phone, so
 * that a merge with a colleague's changes never mixes two people.
 */
const OWNER = /^owner \S+$/;
export const keyOf = ({ ownr_id }: Owner, index: number) => `owner ${ownr_id || `new${index}`}`;
/** Returns a key for an owner whom the user adds. It contains the time, so that it is never used twice. */
export const newKey = () => keyOf({}, Date.now());
export const isNew = (key: string) => key.startsWith(keyOf({}, 0).slice(0, -1));

/** Returns the owners among a property's values, each with its key. Removed owners are left out: they are null. */
export const ownersIn = (record: Values) =>
  Object.entries(record).filter((it): it is [string, OwnerTyped] => OWNER.test(it[0]) && !!it[1]);

/** Removes an owner from the form. If the server has stored the owner, null marks the removal until it is saved. */
export function without(record: Values, key: string): Values {
  const { [key]: removed, ...others } = record;
  return isNew(key) ? others : { ...record, [key]: null };
}

/** Returns an owner's own data as texts, for comparing. The id isn't included: the server assigns it. */
export const personOf = ({ aadhaar_nu, ownr_nm, ph_nu }: Owner) => ({
  aadhaar_nu: textOf(aadhaar_nu),
  ownr_nm: textOf(ownr_nm),
  ph_nu: textOf(ph_nu),
});

/**
 * Checks whether a stored owner (`a`) is a person whom the user has added in the form (`b`): by Aadhaar number, by name
 * and phone, or by only one of these. The surest check comes first. `isSent`: `b` was already sent, but got no reply.
 */
const CHECKS: ((a: Owner, b: Owner, isSent: boolean) => boolean)[] = [
  (a, b) => !!a.aadhaar_nu && sameValue(a.aadhaar_nu, b.aadhaar_nu),
  (a, b, isSent) =>
    sameValue(a.ownr_nm, b.ownr_nm) && sameValue(a.ph_nu, b.ph_nu) && (isSent || !hasOtherNumber(a, b)),
  // The same name or the same phone is enough here: a colleague may have corrected the other one.
  (a, b, isSent) =>
    isSent && !hasOtherNumber(a, b) && (sameValue(a.ownr_nm, b.ownr_nm) || sameValue(a.ph_nu, b.ph_nu)),
];
const hasOtherNumber = (a: Owner, b: Owner) =>
  !!a.aadhaar_nu && !!b.aadhaar_nu && !sameValue(a.aadhaar_nu, b.aadhaar_nu);

/**
 * Returns the stored values (`now`), in which new owners have the same keys as in the form (`mine`). Example: the user
 * adds Sita, but a colleague or an earlier save (`sent`) has already stored her. With two keys, she would appear twice.
 */
export function underKeysOf(mine: Values, sent: Values, now: Values): Values {
  const added = ownersIn({ ...mine, ...sent }).filter(([key]) => isNew(key));
  const formKeys = new Map<string, string>();
  for (const isLike of CHECKS)
    for (const [key, owner] of added) {
      const candidates = ownersIn(now).filter(([other]) => !(other in mine) && !formKeys.has(other));
      const match = candidates.find(([, it]) => isLike(it, owner, key in sent));
      if (match && ![...formKeys.values()].includes(key)) formKeys.set(match[0], key);
    }
  return Object.fromEntries(Object.entries(now).map(([key, value]) => [formKeys.get(key) ?? key, value]));
}

/** Describes changes of owners to the user, such as "Owner Sita: removed". Uses the owners' old names. */
export const saidOfOwners = (keys: readonly string[], before: Values, values: Values) =>
  keys
    .filter((key) => OWNER.test(key))
    .map((key) => {
      const [was, is] = [before[key], values[key]] as (Owner | null | undefined)[];
      const text = is ? [is.ownr_nm, is.ph_nu, is.aadhaar_nu].filter(Boolean).join(' ') : 'removed';
      return `${['Owner', was?.ownr_nm].filter(Boolean).join(' ')}: ${text}`;
    });
