import { signal } from '@angular/core';
import { sameId } from '@app/providers/same';
import type { OpenForm } from '@app/town/record-form/record-form';
import { turned, writtenDay } from '@app/providers/days';
import type { Sent } from '@app/providers/forms/sent';
import { type Field, type Values, isNothing } from '@app/ui/fields/fields';
import type { DayRecord, PlantDetails, UlbWaste, WasteType } from './plants.records';
import { after, balance, isLiquid, isTooMuch, lying } from './weights';

/** These receive nothing: they work off what lies there. */
const NOTHING_RECEIVED = 11;
const WASTE: Record<number, string> = { 1: 'DRY WASTE', 2: 'WET WASTE', 3: 'MIXED WASTE' };
/** What the weights are called: today's, and those of a day that is chosen from a list. */
const NAMES = {
  previous: 'Previous Waste',
  received: 'Collected Today',
  processed: 'Processed',
  left: 'Balance',
};
const namesIn = (unit: string): typeof NAMES => ({
  previous: `Previous Unprocessed waste (in ${unit} )`,
  received: `Recieved Waste (in ${unit} )`,
  processed: `Processed waste (in ${unit} )`,
  left: `Unprocessed waste (in ${unit} )`,
});
/** No plant takes in or works off more in a day. */
const WEIGHT = { kind: 'number', max: 100_000 } satisfies Partial<Field>;

/** What is there for this kind of waste. */
const thereOf = ({ previous, taken }: DaySoFar) => (taken ? balance(previous, 0, taken) : lying(previous));

/** The server may keep fewer decimals than were typed. */
const areSame = (some: readonly unknown[], others: readonly unknown[]) =>
  some.every((weight, i) => Math.abs(Number(weight) - Number(others[i])) < 0.01);

/** What is known of a town's day. */
export interface DaySoFar {
  /** what was left the evening before, of all kinds of waste */
  previous: number;
  /** what the other kinds have taken of that */
  taken?: number;
  /** what was entered for the day; undefined for one so long ago that it isn't listed */
  entered?: Pick<DayRecord, 'gnrtd_wt' | 'prcsnd_wt'>;
}

/** A day whose weights are entered. */
export interface Weighing {
  plant: Pick<PlantDetails, 'plnt_id' | 'plnt_ctgry_id' | 'plnt_type_id' | 'wste_typ_id'>;
  /** the plant's towns */
  ulbs: readonly Pick<UlbWaste, 'ulb_id' | 'ulb_nm'>[];
  /** the day of a town and a kind of waste as it is now: a colleague may have entered it */
  look: (ulb_id: unknown, wste_typ_id: unknown) => Promise<DaySoFar | undefined>;
  /** `2026-12-24` */
  date: string;
  /** the kinds of waste to choose from; else it is the plant's own */
  types?: readonly WasteType[];
  /** the day as the list had it that it was opened from */
  listed?: DayRecord;
}

/** Asks for what a plant has received and processed on a day. */
export function weighing({ plant, ulbs, look, date, types, listed }: Weighing): OpenForm {
  const { plnt_id, plnt_type_id } = plant;
  const receives = !sameId(plnt_type_id, NOTHING_RECEIVED);
  const isInMLD = isLiquid(plant);
  const says = types ? namesIn(isInMLD ? 'MLD' : 'MTs') : NAMES;
  const waste = types ? undefined : WASTE[plant.wste_typ_id ?? 0];
  const kindOf = ({ wste_typ_id }: Values) => (types ? wste_typ_id : plant.wste_typ_id);
  const isChosen = (entered: Values) =>
    !isNothing(entered['ulb_id']) && !(types && isNothing(kindOf(entered)));
  const isSame = (one: Values, other: Values) =>
    sameId(one['ulb_id'], other['ulb_id']) && String(kindOf(one)) === String(kindOf(other));

  /** What the server has of what is chosen. */
  const known = signal<{ of: Values; day?: DaySoFar }>({ of: {} });
  const dayOf = (entered: Values) => (isSame(known().of, entered) ? known().day : undefined);
  const ask = async (of: Values) => (isChosen(of) ? look(of['ulb_id'], kindOf(of)) : undefined);

  /** The weights as they go out: what isn't typed stays as it is stored. */
  const weightsOf = ({ collected, processed }: Values, day: DaySoFar | undefined) => {
    const { gnrtd_wt, prcsnd_wt } = day?.entered ?? {};
    const weight = (typed: unknown, stored: unknown) =>
      isNothing(typed) ? Number(stored) || null : Number(typed);
    return [receives ? weight(collected, gnrtd_wt) : 0, weight(processed, prcsnd_wt)] as const;
  };
  const written = ([received, processed]: readonly unknown[]) =>
    received || processed
      ? `${receives ? `${received ?? 0} collected, ` : ''}${processed ?? 0} processed`
      : '';
  const writtenOf = (day: DaySoFar | undefined) =>
    day && !day.entered ? 'what was entered for this day, if anything' : written(weightsOf({}, day));
  const nameOf = (entered: Values) => `${date} of ${entered['ulb_id']} ${kindOf(entered)}`;
  const storedFor = (entered: Values) => {
    const day = dayOf(entered);
    return day && weightsOf({}, day);
  };
  const weightsIn = ({ body }: Sent) => [body.gnrtd_wt ?? 0, body.prcsd_wt ?? 0];
  const weight = (left: number | string | undefined) => (Number.isFinite(Number(left)) ? left : '–');
  /** Once a weight is typed, today's has two decimals, also as it goes out. */
  const leftOf = (entered: Values, day: DaySoFar, previous = day.previous) => {
    const left = balance(previous, ...weightsOf(entered, day));
    const isTyped = !isNothing(entered['collected']) || !isNothing(entered['processed']);
    return isTyped && !types ? left.toFixed(2) : left;
  };
  return {
    name: `weights ${plnt_id} ${types ? 'of a kind' : plant.wste_typ_id} ${ulbs.map(({ ulb_id }) => ulb_id).join()}`,
    heading: 'DATA ENTRY',
    button: types ? 'Submit' : 'SUBMIT',
    note: types
      ? undefined
      : `${writtenDay(date)}. All entries need to be in ${isInMLD ? 'MLD' : 'Metric Tons(mt)'}.`,
    record: { ulb_id: ulbs.at(0)?.ulb_id },
    follow: async (of) => {
      if (isSame(known().of, of)) return;
      known.set({ of });
      const day = await ask(of);
      if (known().of === of) known.set({ of, day });
    },
    // As many rows before the day is known: the fields below would move under the finger.
    among: {
      below: types ? 'wste_typ_id' : 'ulb_id',
      rows: (entered) => {
        const day = dayOf(entered);
        return [
          ...(waste ? ([['Waste', waste]] as const) : []),
          ...(types ? ([['date', turned(date)]] as const) : []),
          ['This replaces', day ? writtenOf(day) || 'nothing' : '–'],
          [says.previous, weight(day && thereOf(day))],
        ];
      },
    },
    result: (entered) => {
      const day = dayOf(entered);
      return [[says.left, weight(day && leftOf(entered, day, thereOf(day)))]];
    },
    fields: [
      {
        key: 'ulb_id',
        label: 'Select ULB',
        kind: 'choice',
        options: ulbs.map(({ ulb_id, ulb_nm }) => ({ id: ulb_id, name: ulb_nm })),
        required: 'Please select ulb',
      },
      {
        key: 'wste_typ_id',
        label: 'Select waste type',
        kind: 'choice',
        options: (types ?? []).map((it) => ({ id: it.wste_typ_id, name: it.wste_typ_nm })),
        required: 'Please select waste type',
        when: () => !!types,
      },
      { key: 'collected', label: says.received, ...WEIGHT, when: () => receives },
      { key: 'processed', label: says.processed, ...WEIGHT },
    ],
    missing: ({ collected, processed }) =>
      isNothing(collected) && isNothing(processed) ? 'Enter a weight, 0 if there was none.' : undefined,
    replaces: (entered) => ({ name: nameOf(entered), stored: storedFor(entered) }),
    refused: async (entered, sent, seen) => {
      const { collected, processed } = entered;
      const before = seen?.record()[nameOf(entered)] ?? storedFor(entered);
      const day = await ask(entered);
      if (!day) return 'What was left the day before could not be loaded. Try again.';
      known.set({ of: entered, day });
      const isHalf = isNothing(processed) || (receives && isNothing(collected));
      if (!day.entered && isHalf) return 'Enter both weights, 0 if there was none.';
      if (isTooMuch(thereOf(day), ...weightsOf(entered, day)))
        return 'Not more can be processed than the previous waste and what was collected.';
      const expected: (readonly unknown[])[] = [weightsOf(entered, day)];
      // As long as the day isn't known, the user takes it for an empty one.
      if (before || day.entered) expected.push((before as readonly unknown[]) ?? weightsOf({}, undefined));
      if (sent && isSame(sent.body, entered)) expected.push(weightsIn(sent));
      if (expected.some((weights) => areSame(weights, weightsOf({}, day)))) return undefined;
      seen?.take({ [nameOf(entered)]: weightsOf({}, day) });
      return `Entered meanwhile: ${writtenOf(day) || 'nothing'}. Submit again to replace that.`;
    },
    look: () => ({
      find: async (sent) => {
        const day = await look(sent.body.ulb_id, sent.body.wste_typ_id);
        const weights = weightsIn(sent);
        // A day without any waste looks like one that wasn't entered.
        if (!day?.entered || !weights.some(Number)) return undefined;
        return areSame(weights, weightsOf({}, day)) && { data: undefined };
      },
    }),
    request: (entered) => {
      const day = dayOf(entered)!;
      // Today's weights begin with 0, those of a chosen day with no value at all.
      const [untouched, emptied] = types ? [undefined, 0] : [0, null];
      const [gnrtd_wt, prcsd_wt] = weightsOf(entered, day).map(
        (weight, i) => weight ?? (['collected', 'processed'][i] in entered ? emptied : untouched),
      );
      const before = after(0, listed?.gnrtd_wt, listed?.prcsnd_wt);
      return [
        'admin/app/wasteprocessing',
        {
          date,
          ulb_id: entered['ulb_id'],
          prcsd_wt,
          gnrtd_wt,
          unprcsd_wt: leftOf(entered, day),
          plnt_id,
          wste_typ_id: kindOf(entered),
          prv_unprcsd_wt: day.previous,
          ...(!types && { plnt_type_id }),
          ...(before > 0 && {
            crnt_gnrtd_wt: gnrtd_wt == null || prcsd_wt == null ? null : after(-before, gnrtd_wt, prcsd_wt),
          }),
        },
      ];
    },
    texts: { done: 'Saved', dismiss: true },
  };
}
