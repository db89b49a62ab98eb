import { sameValue, textOf } from '@app/providers/same';
import { Values } from '@app/ui/fields/fields';
import { Owner } from './assessments.records';

export interface OwnerTyped extends Owner {
  /** Name and phone can be typed once the number has been looked up. */
  ownerFieldsEnabled: boolean;
}

export const NO_OWNER: OwnerTyped = {
  ownr_id: '',
  aadhaar_nu: '',
  ownr_nm: '',
  ph_nu: '',
  ownerFieldsEnabled: false,
};

/** The values of a property that hold an owner each: with another name and phone it is another person. */
const OWNER = /^owner \S+$/;
export const keyOf = ({ ownr_id }: Owner, place: number) => `owner ${ownr_id || `new${place}`}`;
/** One that nobody else has had. */
export const newKey = () => keyOf({}, Date.now());
export const isNew = (key: string) => key.startsWith(keyOf({}, 0).slice(0, -1));

/** The owners by their keys, without those who were taken out. */
export const ownersIn = (record: Values) =>
  Object.entries(record).filter((it): it is [string, OwnerTyped] => OWNER.test(it[0]) && !!it[1]);

/** Without an owner. One on record is taken out by that, which is a change. */
export function without(record: Values, key: string): Values {
  const { [key]: gone, ...others } = record;
  return isNew(key) ? others : { ...record, [key]: null };
}

/** An owner as others know them, too: ids are the server's. */
export const personOf = ({ aadhaar_nu, ownr_nm, ph_nu }: Owner) => ({
  aadhaar_nu: textOf(aadhaar_nu),
  ownr_nm: textOf(ownr_nm),
  ph_nu: textOf(ph_nu),
});

/** Whether an owner on record is a new one of the form, the surest way first. `isSent`: whether that went out before. */
const LIKE: ((a: Owner, b: Owner, isSent: boolean) => boolean)[] = [
  (a, b) => !!a.aadhaar_nu && sameValue(a.aadhaar_nu, b.aadhaar_nu),
  (a, b, isSent) =>
    sameValue(a.ownr_nm, b.ownr_nm) && sameValue(a.ph_nu, b.ph_nu) && (isSent || !areTwo(a, b)),
  // A colleague may have corrected them since.
  (a, b, isSent) =>
    isSent && !areTwo(a, b) && (sameValue(a.ownr_nm, b.ownr_nm) || sameValue(a.ph_nu, b.ph_nu)),
];
const areTwo = (a: Owner, b: Owner) =>
  !!a.aadhaar_nu && !!b.aadhaar_nu && !sameValue(a.aadhaar_nu, b.aadhaar_nu);

/**
 * The record with the new owners of the form under the keys that they have there, where they are on record by now: they
 * were `sent` before, or a colleague was quicker.
 */
export function underKeysOf(mine: Values, sent: Values, now: Values): Values {
  const added = ownersIn({ ...mine, ...sent }).filter(([key]) => isNew(key));
  const known = new Map<string, string>();
  for (const isLike of LIKE)
    for (const [key, owner] of added) {
      const others = ownersIn(now).filter(([other]) => !(other in mine) && !known.has(other));
      const its = others.find(([, it]) => isLike(it, owner, key in sent));
      if (its && ![...known.values()].includes(key)) known.set(its[0], key);
    }
  return Object.fromEntries(Object.entries(now).map(([key, value]) => [known.get(key) ?? key, value]));
}

/** What others have made of these owners, by the names that the user knows. */
export const saidOfOwners = (keys: readonly string[], before: Values, theirs: Values) =>
  keys
    .filter((key) => OWNER.test(key))
    .map((key) => {
      const [was, is] = [before[key], theirs[key]] as (Owner | null | undefined)[];
      const now = is ? [is.ownr_nm, is.ph_nu, is.aadhaar_nu].filter(Boolean).join(' ') : 'removed';
      return `${['Owner', was?.ownr_nm].filter(Boolean).join(' ')}: ${now}`;
    });
