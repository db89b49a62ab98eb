import type { Loadable } from '@app/providers/loadable';
import { sameId } from '@app/providers/compare';
import { type Values, isBlank } from '@app/ui/fields/fields';
import type { PlantDay, PlantDetails, UlbWaste, WasteType } from './plants.records';
import { calculateWasteLeft, calculatePreviousWaste, wasteLeftOrZero, parseWeight } from './weights';

const NON_RECEIVING_TYPE_ID = 11;
const OLD_WASTE_CATEGORY_ID = 2;

/** Inputs of `WeighingComponent`: the plant, and what the user can choose. */
export interface WeighingInputs {
  plant: Pick<PlantDetails, 'plnt_id' | 'plnt_ctgry_id' | 'plnt_type_id' | 'wste_typ_id'>;
  ulbs: readonly UlbWaste[];
  /** kinds of waste to choose from. Default: only the plant's own kind */
  wasteTypes?: Loadable<WasteType[]>;
}

/** Identifies the weights of one day, plant, town and kind of waste. */
export interface WeightsId {
  /** a date such as `2026-12-24` */
  date: string;
  plnt_id: number;
  ulb_id: unknown;
  wste_typ_id: unknown;
}

/** The weights that the server has stored for a day. */
export interface StoredDay {
  id: WeightsId;
  /** waste left before this day; undefined if unknown */
  previousWaste?: number | string;
  /** the day's weights, added up for all kinds of waste */
  enteredTotals?: Partial<PlantDay>;
  /** the day's weights of the chosen kind: empty if none were entered, undefined if unknown */
  enteredWeights?: Partial<PlantDay>;
}

/** The received and the processed weight. Null: not entered. */
export type Weights = readonly [collected: number | string | null, processed: number | string | null];

export const receivesWaste = ({ plnt_type_id }: WeighingInputs['plant']) =>
  !sameId(plnt_type_id, NON_RECEIVING_TYPE_ID);
const isDumpsite = (plant: WeighingInputs['plant']) =>
  !receivesWaste(plant) || sameId(plant.plnt_ctgry_id, OLD_WASTE_CATEGORY_ID);

/** Returns a day's weights. Without `procsd_in`, the server's 0 means "not entered". */
export function storedWeightsOf(
  { enteredWeights = {} }: Pick<StoredDay, 'enteredWeights'>,
  plant: WeighingInputs['plant'],
): Weights {
  const valueForZero = Number(enteredWeights.procsd_in) ? 0 : null;
  return [
    receivesWaste(plant) ? parseWeight(enteredWeights.gnrtd_wt) || valueForZero : 0,
    parseWeight(enteredWeights.prcsnd_wt) || valueForZero,
  ];
}

/** Returns how much of a town's waste was left before today. */
export function calculateWasteLeftBeforeToday(
  { unprcsd_wt: left, tdy_gnrtd_wt_ct, tdy_prcsnd_wt_ct: prcsnd_wt }: UlbWaste,
  entered: StoredDay['enteredWeights'],
  plant: WeighingInputs['plant'],
): StoredDay['previousWaste'] {
  // The server may count a dumpsite's whole heap as received today. Ignore that weight.
  const today = { prcsnd_wt, gnrtd_wt: isDumpsite(plant) ? 0 : tdy_gnrtd_wt_ct };
  const [collected, processed] = storedWeightsOf({ enteredWeights: entered ?? today }, plant);
  const isEntered = !!collected || processed !== null;
  const leftNow = isEntered && !isBlank(entered?.unprcsd_wt) ? entered!.unprcsd_wt : left;
  if (isBlank(leftNow)) return undefined;
  return isEntered ? calculatePreviousWaste(leftNow, collected, processed) : leftNow;
}

export const mergeWeights = ({ collected, processed }: Values, stored: Weights): Weights => [
  isBlank(collected) ? stored[0] : Number(collected),
  isBlank(processed) ? stored[1] : Number(processed),
];

const isSameWhenRounded = (sent: Weights[0], stored: Weights[0]) =>
  sent === stored ||
  (sent === null && !stored) ||
  (/\.\d{3}/.test(`${sent}`) && Math.abs(Number(sent) - Number(stored ?? NaN)) < 0.01);

/** Returns the sent weights if the server has only rounded them, such as 8.125 to 8.13. */
export const restoreDecimals = (sent: Weights | undefined, stored: Weights): Weights =>
  sent?.every((weight, i) => isSameWhenRounded(weight, stored[i])) ? sent : stored;

/** Describes weights, for example "10 collected, 8 processed". */
export const describeWeights = ([collected, processed]: Weights, plant: WeighingInputs['plant']) =>
  collected || processed
    ? `${receivesWaste(plant) ? `${collected ?? 0} collected, ` : ''}${processed ?? 0} processed`
    : 'nothing';

export const MISSING_WEIGHT_MESSAGE = 'Enter both weights, 0 if there was none.';

export function findError(
  { previousWaste, enteredWeights }: StoredDay,
  [collected, processed]: Weights,
  { wasteTypes }: Pick<WeighingInputs, 'wasteTypes'>,
): string | undefined {
  if (!enteredWeights && (collected === null || processed === null)) return MISSING_WEIGHT_MESSAGE;
  // If nothing was received, allow any processed weight: some old heaps were never weighed.
  if (!wasteTypes || previousWaste === undefined || !collected) return undefined;
  if (calculateWasteLeft(wasteLeftOrZero(previousWaste), collected, processed) >= 0) return undefined;
  return "You can't process more than the previous waste and what was collected.";
}

export function calculateWasteLeftAfterEntry(
  { previousWaste }: Pick<StoredDay, 'previousWaste'>,
  typed: Values,
  stored: Weights,
  { wasteTypes }: Pick<WeighingInputs, 'wasteTypes'>,
) {
  const left = calculateWasteLeft(previousWaste, ...mergeWeights(typed, stored));
  const isTyped = !isBlank(typed['collected']) || !isBlank(typed['processed']);
  return isTyped && !wasteTypes ? left.toFixed(2) : left;
}

export function createRequestBody(
  { id, previousWaste, enteredTotals }: StoredDay,
  typed: Values,
  stored: Weights,
  { plant, wasteTypes }: Omit<WeighingInputs, 'ulbs'>,
) {
  const [valueIfUntouched, valueIfCleared] = wasteTypes ? [undefined, 0] : [0, null];
  const [gnrtd_wt, prcsd_wt] = mergeWeights(typed, stored).map(
    (weight, i) => weight ?? (['collected', 'processed'][i] in typed ? valueIfCleared : valueIfUntouched),
  );
  const alreadyLeft = wasteTypes
    ? calculateWasteLeft(0, enteredTotals?.gnrtd_wt, enteredTotals?.prcsnd_wt)
    : 0;
  return {
    ...id,
    prcsd_wt,
    gnrtd_wt,
    unprcsd_wt: calculateWasteLeftAfterEntry({ previousWaste }, typed, stored, { wasteTypes }),
    prv_unprcsd_wt: previousWaste ?? null,
    ...(!wasteTypes && { plnt_type_id: plant.plnt_type_id }),
    ...(alreadyLeft > 0 && {
      crnt_gnrtd_wt:
        gnrtd_wt == null || prcsd_wt == null ? null : calculateWasteLeft(-alreadyLeft, gnrtd_wt, prcsd_wt),
    }),
  };
}
