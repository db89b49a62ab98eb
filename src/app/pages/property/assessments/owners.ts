import { sameValue } from '@app/providers/same';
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

/** By the new owners' keys those that they have on record by now: they were `sent` before, or a colleague was quicker. */
export function keysGiven(mine: Values, sent: Values, now: Values): ReadonlyMap<string, string> {
  const known = ownersIn(now).map(([key, it]) => [key, (mine[key] as OwnerTyped | undefined) ?? it] as const);
  const given = new Map<string, string>();
  for (const [key, owner] of ownersIn({ ...mine, ...sent }).filter(([key]) => isNew(key))) {
    // Who share a number are one person. Without one, so are those of the same name and phone, unless the form has both.
    const its =
      known.find(([, it]) => it.aadhaar_nu && sameValue(it.aadhaar_nu, owner.aadhaar_nu)) ??
      known.find(
        ([known, it]) =>
          !(it.aadhaar_nu && owner.aadhaar_nu) &&
          (key in sent || !(known in mine)) &&
          sameValue(it.ownr_nm, owner.ownr_nm) &&
          sameValue(it.ph_nu, owner.ph_nu),
      );
    if (its) given.set(key, its[0]);
  }
  return given;
}

/** With the owners under the keys, and with the ids, that they have on record by now. */
export function renamed(record: Values, given: ReadonlyMap<string, string>, now: Values): Values {
  const idOf = (key: string) => (now[key] as Owner).ownr_id;
  return Object.fromEntries(
    Object.entries(record).map(([key, value]) => {
      const its = given.get(key);
      return its ? [its, value && { ...value, ownr_id: idOf(its) }] : [key, value];
    }),
  );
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
