import type { Loaded } from '@app/providers/loaded';
import { sameId } from '@app/providers/same';
import { type Values, isNothing } from '@app/ui/fields/fields';
import type { DayRecord, PlantDetails, UlbWaste, WasteType } from './plants.records';
import { after, beforeThat, lying, takenByOthers, weightOf } from './weights';

/** Plants of this type receive nothing: they work off what lies there. */
const NOTHING_RECEIVED = 11;
const OLD_WASTE = 2;

/** Whose weights are entered. */
export interface Weighing {
  plant: Pick<PlantDetails, 'plnt_id' | 'plnt_ctgry_id' | 'plnt_type_id' | 'wste_typ_id'>;
  /** the plant's towns, with today's figures where its record tells them */
  ulbs: readonly UlbWaste[];
  /** the kinds of waste to choose from; else it is the plant's own */
  types?: Loaded<WasteType[]>;
}

/** A town's waste of one kind at a plant, on a day. */
export interface Weighed {
  /** `2026-12-24` */
  date: string;
  plnt_id: number;
  ulb_id: unknown;
  wste_typ_id: unknown;
}

/** What is known of it. */
export interface DaySoFar {
  of: Weighed;
  /** what was left before it, as the server has that, if it tells */
  previous?: number | string;
  /** what was entered for the day of all kinds of waste, where the others may have taken of what was left */
  all?: Partial<DayRecord>;
  /** what was entered for the day; undefined where nobody can tell */
  entered?: Partial<DayRecord>;
}

/** What was received and processed; null where nothing is entered. */
export type Weights = readonly [collected: number | string | null, processed: number | string | null];

export const receives = ({ plnt_type_id }: Weighing['plant']) => !sameId(plnt_type_id, NOTHING_RECEIVED);
const isDumpsite = (plant: Weighing['plant']) => !receives(plant) || sameId(plant.plnt_ctgry_id, OLD_WASTE);

/** What is entered for the day. One without any waste looks like one that isn't entered, but for its mark. */
export function storedOf({ entered = {} }: Pick<DaySoFar, 'entered'>, plant: Weighing['plant']): Weights {
  const none = Number(entered.procsd_in) ? 0 : null;
  return [receives(plant) ? weightOf(entered.gnrtd_wt) || none : 0, weightOf(entered.prcsnd_wt) || none];
}

/** What a town had left before today's weights: once they are entered, what is left now comes after them. */
export function leftBefore(
  { unprcsd_wt: left, tdy_gnrtd_wt_ct, tdy_prcsnd_wt_ct: prcsnd_wt }: UlbWaste,
  entered: DaySoFar['entered'],
  plant: Weighing['plant'],
): DaySoFar['previous'] {
  // Where the day isn't listed, the town's figures tell. At a dumpsite all that lies there may be called received.
  const today = { prcsnd_wt, gnrtd_wt: isDumpsite(plant) ? 0 : tdy_gnrtd_wt_ct };
  const [collected, processed] = storedOf({ entered: entered ?? today }, plant);
  const isEntered = !!collected || processed !== null;
  const now = isEntered && !isNothing(entered?.unprcsd_wt) ? entered!.unprcsd_wt : left;
  if (isNothing(now)) return undefined;
  return isEntered ? beforeThat(now, collected, processed) : now;
}

/** What isn't typed stays as it is stored. */
export const weightsOf = ({ collected, processed }: Values, stored: Weights): Weights => [
  isNothing(collected) ? stored[0] : Number(collected),
  isNothing(processed) ? stored[1] : Number(processed),
];

/** The server may have kept only two decimals of a weight, and 0 where none was entered. */
const isKeptOf = (sent: Weights[0], stored: Weights[0]) =>
  sent === stored ||
  (sent === null && !stored) ||
  (/\.\d{3}/.test(`${sent}`) && Math.abs(Number(sent) - Number(stored ?? NaN)) < 0.01);

/** The stored weights as they went out before, if they are those. */
export const inDecimalsOf = (sent: Weights | undefined, stored: Weights): Weights =>
  sent?.every((weight, i) => isKeptOf(weight, stored[i])) ? sent : stored;

/** Weights in words. */
export const written = ([collected, processed]: Weights, plant: Weighing['plant']) =>
  collected || processed
    ? `${receives(plant) ? `${collected ?? 0} collected, ` : ''}${processed ?? 0} processed`
    : 'nothing';

export const HALF = 'Enter both weights, 0 if there was none.';

/** Why these can't be the weights of the day. Only kinds of waste have a limit. */
export function faultOf(
  { previous, all, entered }: DaySoFar,
  [collected, processed]: Weights,
  { types }: Pick<Weighing, 'types'>,
): string | undefined {
  if (!entered && (collected === null || processed === null)) return HALF;
  // Where nothing comes in, an old heap is worked off that nobody may ever have weighed.
  if (!types || previous === undefined || !collected) return undefined;
  // More may have been processed than was ever recorded.
  const taken = entered ? Math.min(lying(previous), takenByOthers(all, entered)) : 0;
  const there = after(lying(previous), 0, taken);
  if (after(there, collected, processed) >= 0) return undefined;
  return taken
    ? `You can process ${after(there, collected, 0)} at most: ${taken} of the previous waste was already processed as another kind.`
    : "You can't process more than the previous waste and what was collected.";
}

/** What is left. Once a weight is typed, today's has two decimals, also as it goes out. */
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

/** The weights of a day as they are sent. */
export function requestOf(
  { of, previous, all }: DaySoFar,
  typed: Values,
  stored: Weights,
  { plant, types }: Omit<Weighing, 'ulbs'>,
) {
  // Today's weights begin with 0, those of a chosen day with no value at all.
  const [untouched, emptied] = types ? [undefined, 0] : [0, null];
  const [gnrtd_wt, prcsd_wt] = weightsOf(typed, stored).map(
    (weight, i) => weight ?? (['collected', 'processed'][i] in typed ? emptied : untouched),
  );
  const before = types ? after(0, all?.gnrtd_wt, all?.prcsnd_wt) : 0;
  return {
    ...of,
    prcsd_wt,
    gnrtd_wt,
    unprcsd_wt: leftOf({ previous }, typed, stored, { types }),
    prv_unprcsd_wt: previous ?? null,
    ...(!types && { plnt_type_id: plant.plnt_type_id }),
    ...(before > 0 && {
      crnt_gnrtd_wt: gnrtd_wt == null || prcsd_wt == null ? null : after(-before, gnrtd_wt, prcsd_wt),
    }),
  };
}
