import { sameValue, textOf } from '@app/providers/same';
import { Values } from '@app/ui/fields/fields';
import { Owner } from './assessments.records';

export interface OwnerTyped extends Owner {
  /** Whether name and phone can be typed. A new owner must first be looked up by Aadhaar number. */
  ownerFieldsEnabled: boolean;
}

export const NO_OWNER: OwnerTyped = {
  ownr_id: '',
  aadhaar_nu: '',
  ownr_nm: '',
  ph_nu: '',
  ownerFieldsEnabled: false,
};

const OWNER = /^owner \S+$/;
export const keyOf = ({ ownr_id }: Owner, index: number) => `owner ${ownr_id || `new${index}`}`;
export const newKey = () => keyOf({}, Date.now());
export const isNew = (key: string) => key.startsWith(keyOf({}, 0).slice(0, -1));

/** Returns the owners among a property's values, without removed ones, which are null. */
export const ownersIn = (record: Values) =>
  Object.entries(record).filter((it): it is [string, OwnerTyped] => OWNER.test(it[0]) && !!it[1]);

/** Removes an owner from the form. For a stored owner, null marks the removal. */
export function without(record: Values, key: string): Values {
  const { [key]: removed, ...others } = record;
  return isNew(key) ? others : { ...record, [key]: null };
}

/** Returns an owner's number, name and phone as texts, to compare them. */
export const personOf = ({ aadhaar_nu, ownr_nm, ph_nu }: Owner) => ({
  aadhaar_nu: textOf(aadhaar_nu),
  ownr_nm: textOf(ownr_nm),
  ph_nu: textOf(ph_nu),
});

/** Ways to tell whether two records describe the same owner, the surest first. */
const CHECKS: ((a: Owner, b: Owner, isSent: boolean) => boolean)[] = [
  (a, b) => !!a.aadhaar_nu && sameValue(a.aadhaar_nu, b.aadhaar_nu),
  (a, b, isSent) =>
    sameValue(a.ownr_nm, b.ownr_nm) && sameValue(a.ph_nu, b.ph_nu) && (isSent || !hasOtherNumber(a, b)),
  (a, b, isSent) =>
    isSent && !hasOtherNumber(a, b) && (sameValue(a.ownr_nm, b.ownr_nm) || sameValue(a.ph_nu, b.ph_nu)),
];
const hasOtherNumber = (a: Owner, b: Owner) =>
  !!a.aadhaar_nu && !!b.aadhaar_nu && !sameValue(a.aadhaar_nu, b.aadhaar_nu);

/** Gives the stored owners the same keys as in the form, so that nobody appears twice. */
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

/** Describes changes of owners, such as "Owner Sita: removed". */
export const saidOfOwners = (keys: readonly string[], before: Values, values: Values) =>
  keys
    .filter((key) => OWNER.test(key))
    .map((key) => {
      const [was, is] = [before[key], values[key]] as (Owner | null | undefined)[];
      const text = is ? [is.ownr_nm, is.ph_nu, is.aadhaar_nu].filter(Boolean).join(' ') : 'removed';
      return `${['Owner', was?.ownr_nm].filter(Boolean).join(' ')}: ${text}`;
    });
