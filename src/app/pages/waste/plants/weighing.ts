import type { Loadable } from '@app/providers/loadable';
import { sameId } from '@app/providers/same';
import { type Values, isNothing } from '@app/ui/fields/fields';
import type { DayRecord, PlantDetails, UlbWaste, WasteType } from './plants.records';
import { after, beforeThat, lying, weightOf } from './weights';

const NOTHING_RECEIVED = 11;
const OLD_WASTE = 2;

/** Inputs of `WeighingComponent`: the plant, and what the user can choose. */
export interface Weighing {
  plant: Pick<PlantDetails, 'plnt_id' | 'plnt_ctgry_id' | 'plnt_type_id' | 'wste_typ_id'>;
  ulbs: readonly UlbWaste[];
  /** kinds of waste to choose from. Default: only the plant's own kind */
  types?: Loadable<WasteType[]>;
}

/** Identifies the weights of one day, plant, town and kind of waste. */
export interface Weighed {
  /** a date such as `2026-12-24` */
  date: string;
  plnt_id: number;
  ulb_id: unknown;
  wste_typ_id: unknown;
}

/** The weights that the server has stored for a day. */
export interface DaySoFar {
  of: Weighed;
  /** waste left before this day; undefined if unknown */
  previous?: number | string;
  /** the day's weights, added up for all kinds of waste */
  all?: Partial<DayRecord>;
  /** the day's weights of the chosen kind: empty if none were entered, undefined if unknown */
  entered?: Partial<DayRecord>;
}

/** The received and the processed weight. Null: not entered. */
export type Weights = readonly [collected: number | string | null, processed: number | string | null];

export const receives = ({ plnt_type_id }: Weighing['plant']) => !sameId(plnt_type_id, NOTHING_RECEIVED);
const isDumpsite = (plant: Weighing['plant']) => !receives(plant) || sameId(plant.plnt_ctgry_id, OLD_WASTE);

/** Returns a day's weights. Without `procsd_in`, the server's 0 means "not entered". */
export function storedOf({ entered = {} }: Pick<DaySoFar, 'entered'>, plant: Weighing['plant']): Weights {
  const none = Number(entered.procsd_in) ? 0 : null;
  return [receives(plant) ? weightOf(entered.gnrtd_wt) || none : 0, weightOf(entered.prcsnd_wt) || none];
}

/** Returns how much of a town's waste was left before today. */
export function leftBefore(
  { unprcsd_wt: left, tdy_gnrtd_wt_ct, tdy_prcsnd_wt_ct: prcsnd_wt }: UlbWaste,
  entered: DaySoFar['entered'],
  plant: Weighing['plant'],
): DaySoFar['previous'] {
  // The server may count a dumpsite's whole heap as received today. Ignore that weight.
  const today = { prcsnd_wt, gnrtd_wt: isDumpsite(plant) ? 0 : tdy_gnrtd_wt_ct };
  const [collected, processed] = storedOf({ entered: entered ?? today }, plant);
  const isEntered = !!collected || processed !== null;
  const now = isEntered && !isNothing(entered?.unprcsd_wt) ? entered!.unprcsd_wt : left;
  if (isNothing(now)) return undefined;
  return isEntered ? beforeThat(now, collected, processed) : now;
}

export const weightsOf = ({ collected, processed }: Values, stored: Weights): Weights => [
  isNothing(collected) ? stored[0] : Number(collected),
  isNothing(processed) ? stored[1] : Number(processed),
];

const isStoredAs = (sent: Weights[0], stored: Weights[0]) =>
  sent === stored ||
  (sent === null && !stored) ||
  (/\.\d{3}/.test(`${sent}`) && Math.abs(Number(sent) - Number(stored ?? NaN)) < 0.01);

/** Returns the sent weights if the server has only rounded them, such as 8.125 to 8.13. */
export const inDecimalsOf = (sent: Weights | undefined, stored: Weights): Weights =>
  sent?.every((weight, i) => isStoredAs(weight, stored[i])) ? sent : stored;

/** Describes weights, for example "10 collected, 8 processed". */
export const written = ([collected, processed]: Weights, plant: Weighing['plant']) =>
  collected || processed
    ? `${receives(plant) ? `${collected ?? 0} collected, ` : ''}${processed ?? 0} processed`
    : 'nothing';

export const HALF = 'Enter both weights, 0 if there was none.';

export function errorOf(
  { previous, entered }: DaySoFar,
  [collected, processed]: Weights,
  { types }: Pick<Weighing, 'types'>,
): string | undefined {
  if (!entered && (collected === null || processed === null)) return HALF;
  // If nothing was received, allow any processed weight: some old heaps were never weighed.
  if (!types || previous === undefined || !collected) return undefined;
  if (after(lying(previous), collected, processed) >= 0) return undefined;
  return "You can't process more than the previous waste and what was collected.";
}

export function leftOf(
  { previous }: Pick<DaySoFar, 'previous'>,
  typed: Values,
  stored: Weights,
  { types }: Pick<Weighing, 'types'>,
) {
  const left = after(previous, ...weightsOf(typed, stored));
  const isTyped = !isNothing(typed['collected']) || !isNothing(typed['processed']);
  return isTyped && !types ? left.toFixed(2) : left;
}

export function requestOf(
  { of, previous, all }: DaySoFar,
  typed: Values,
  stored: Weights,
  { plant, types }: Omit<Weighing, 'ulbs'>,
) {
  const [untouched, emptied] = types ? [undefined, 0] : [0, null];
  const [gnrtd_wt, prcsd_wt] = weightsOf(typed, stored).map(
    (weight, i) => weight ?? (['collected', 'processed'][i] in typed ? emptied : untouched),
  );
  const alreadyAdded = types ? after(0, all?.gnrtd_wt, all?.prcsnd_wt) : 0;
  return {
    ...of,
    prcsd_wt,
    gnrtd_wt,
    unprcsd_wt: leftOf({ previous }, typed, stored, { types }),
    prv_unprcsd_wt: previous ?? null,
    ...(!types && { plnt_type_id: plant.plnt_type_id }),
    ...(alreadyAdded > 0 && {
      crnt_gnrtd_wt: gnrtd_wt == null || prcsd_wt == null ? null : after(-alreadyAdded, gnrtd_wt, prcsd_wt),
    }),
  };
}
