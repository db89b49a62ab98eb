import { signal } from '@angular/core';
import { sameId } from '@app/providers/api-service/same-id';
import type { RecordForm } from '@app/town/record-form/record-form';
import { writtenDay } from '@app/ui/written-day';
import { type Field, type Values, isNothing } from '@app/ui/fields/fields';
import type { DayRecord, PlantDetails, UlbWaste, WasteType } from './plants.records';
import { after, balance, isTooMuch, unitOf } from './weights';

/** These receive nothing: they work off what lies there. */
const NOTHING_RECEIVED = 11;
const WASTE: Record<number, string> = { 1: 'DRY WASTE', 2: 'WET WASTE', 3: 'MIXED WASTE' };
/** No plant takes in or works off more in a day. */
const WEIGHT = { kind: 'number', max: 100_000 } satisfies Partial<Field>;

/** What is known of a town's day. */
export interface DaySoFar {
  /** what was left the evening before */
  previous: number;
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

const weightOf = (typed: unknown) => (isNothing(typed) ? null : Number(typed));

/** Asks for what a plant has received and processed on a day. */
export function weighing({ plant, ulbs, look, date, types, listed }: Weighing): RecordForm {
  const { plnt_id, plnt_type_id } = plant;
  const receives = !sameId(plnt_type_id, NOTHING_RECEIVED);
  const unit = unitOf(plant);
  const kindOf = ({ wste_typ_id }: Values) => (types ? wste_typ_id : plant.wste_typ_id);
  const isChosen = (entered: Values) =>
    !isNothing(entered['ulb_id']) && !(types && isNothing(kindOf(entered)));
  const isSame = (one: Values, other: Values) =>
    sameId(one['ulb_id'], other['ulb_id']) && String(kindOf(one)) === String(kindOf(other));

  /** What the server has of what is chosen. */
  const known = signal<{ of: Values; day?: DaySoFar }>({ of: {} });
  const dayOf = (entered: Values) => (isSame(known().of, entered) ? known().day : undefined);
  const ask = async (of: Values) => (isChosen(of) ? look(of['ulb_id'], kindOf(of)) : undefined);

  const written = (received: unknown, processed: unknown) => {
    const [collected, done] = [Number(received || 0), Number(processed || 0)];
    return collected || done ? `${receives ? `${collected} collected, ` : ''}${done} processed` : '';
  };
  const writtenOf = (day: DaySoFar | undefined) => {
    if (!day) return '';
    const { entered } = day;
    return entered
      ? written(entered.gnrtd_wt, entered.prcsnd_wt)
      : 'what was entered for this day, if anything';
  };
  const isStored = (entered: Values) => {
    const stored = writtenOf(dayOf(entered));
    return !!stored && stored === written(entered['collected'], entered['processed']);
  };
  const weight = (left: number | undefined) => (Number.isFinite(left) ? `${left} ${unit}` : '–');
  /** It may have arrived without a reply. */
  let sent: Values = {};
  return {
    name: `weights ${plnt_id} ${date} ${ulbs.map(({ ulb_id }) => ulb_id).join()}`,
    heading: 'DATA ENTRY',
    button: 'SUBMIT',
    note: `${writtenDay(date)}. All entries need to be in ${unit === 'MLD' ? 'MLD' : 'Metric Tons(mt)'}.`,
    record: { ulb_id: ulbs.at(0)?.ulb_id },
    follow: async (of) => {
      if (isSame(known().of, of)) return;
      known.set({ of });
      const day = await ask(of);
      if (known().of === of) known.set({ of, day });
    },
    about: (entered) => {
      const day = dayOf(entered);
      const left = day && balance(day.previous, entered['collected'], entered['processed']);
      return [
        ...(types ? [] : ([['Waste', WASTE[plant.wste_typ_id ?? 0]]] as const)),
        ...(writtenOf(day) ? ([['This replaces', writtenOf(day)]] as const) : []),
        ['Previous waste', weight(day?.previous)],
        ['Balance', weight(left)],
      ];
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
      { key: 'collected', label: 'Collected Today', ...WEIGHT, when: () => receives },
      { key: 'processed', label: 'Processed', ...WEIGHT },
    ],
    missing: async (entered) => {
      const { collected, processed } = entered;
      if (!isChosen(entered)) return undefined;
      if (isNothing(collected) && isNothing(processed)) return 'Enter a weight, 0 if there was none.';
      const before = dayOf(entered);
      const day = (await ask(entered)) ?? before;
      if (!day) return 'What was left the day before could not be loaded. Nothing was sent.';
      known.set({ of: entered, day });
      if (isTooMuch(day.previous, collected, processed))
        return 'Not more can be processed than the previous waste and what was collected.';
      const isOwn = isSame(sent, entered) && isStored(sent);
      return writtenOf(day) === writtenOf(before) || isOwn
        ? undefined
        : `Entered meanwhile: ${writtenOf(day) || 'nothing'}. Submit again to replace that.`;
    },
    isStored,
    request: (entered) => {
      sent = entered;
      const { ulb_id, collected, processed } = entered;
      const previous = dayOf(entered)!.previous;
      const before = after(0, listed?.gnrtd_wt, listed?.prcsnd_wt);
      return [
        'admin/app/wasteprocessing',
        {
          date,
          ulb_id,
          prcsd_wt: weightOf(processed),
          gnrtd_wt: receives ? weightOf(collected) : 0,
          unprcsd_wt: balance(previous, collected, processed),
          plnt_id,
          wste_typ_id: kindOf(entered),
          prv_unprcsd_wt: previous,
          plnt_type_id,
          ...(before > 0 && {
            crnt_gnrtd_wt:
              isNothing(collected) || isNothing(processed) ? null : after(-before, collected, processed),
          }),
        },
      ];
    },
    done: 'Saved',
  };
}
