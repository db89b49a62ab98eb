import { sameId } from '@app/providers/api-service/same-id';
import type { RecordForm } from '@app/town/record-form/record-form';
import { localDay } from '@app/ui/days';
import { writtenDay } from '@app/ui/written-day';
import type { Values } from '@app/ui/fields/fields';
import type { PlantDetails, UlbWaste, WasteType } from './plants.records';
import { balance, isTooMuch, unitOf } from './weights';

/** These receive nothing: they work off what lies there. */
const NOTHING_RECEIVED = 11;
const WASTE: Record<number, string> = { 1: 'DRY WASTE', 2: 'WET WASTE', 3: 'MIXED WASTE' };

/** A day whose weights are entered. */
export interface Weighing {
  plant: Pick<PlantDetails, 'plnt_id' | 'plnt_ctgry_id' | 'plnt_type_id' | 'wste_typ_id'>;
  /** the plant's towns, with what is left from the days before */
  ulbs: readonly UlbWaste[];
  /** the same towns as they are when the weights are sent: a colleague may have entered them */
  latest: () => Promise<readonly UlbWaste[] | undefined>;
  /** `2026-12-24`; today if nothing else is said */
  date?: string;
  /** the kinds of waste to choose from; else it is the plant's own */
  types?: readonly WasteType[];
}

/** Asks for what a plant has received and processed on a day. */
export function weighing({ plant, ulbs, latest, date = localDay(), types }: Weighing): RecordForm {
  const { plnt_id, plnt_type_id, wste_typ_id } = plant;
  const receives = !sameId(plnt_type_id, NOTHING_RECEIVED);
  const townOf = ({ ulb_id }: Values) => ulbs.find((it) => sameId(it.ulb_id, ulb_id));
  /** What was there before the day: weights that were entered for it already are corrected, not added to. */
  const leftOf = (entered: Values) => {
    const its = townOf(entered);
    return balance(its?.unprcsd_wt, its?.tdy_prcsnd_wt_ct, its?.tdy_gnrtd_wt_ct);
  };
  const unit = unitOf(plant);
  const written = (received: unknown, processed: unknown) => {
    const [collected, done] = [Number(received || 0), Number(processed || 0)];
    return collected || done ? `${receives ? `${collected} collected, ` : ''}${done} processed` : '';
  };
  const enteredFor = (town: UlbWaste | undefined) => written(town?.tdy_gnrtd_wt_ct, town?.tdy_prcsnd_wt_ct);
  const isStored = (entered: Values) => {
    const stored = enteredFor(townOf(entered));
    return !!stored && stored === written(entered['collected'], entered['processed']);
  };
  /** It may have arrived without a reply. */
  let sent: Values = {};
  return {
    name: `weights ${plnt_id} ${date} ${ulbs.map(({ ulb_id }) => ulb_id).join()}`,
    heading: 'DATA ENTRY',
    button: 'SUBMIT',
    note: `${writtenDay(date)}. All entries need to be in ${unit === 'MLD' ? 'MLD' : 'Metric Tons(mt)'}.`,
    record: { ulb_id: ulbs.at(0)?.ulb_id, wste_typ_id },
    about: (entered) => [
      ...(types ? [] : ([['Waste', WASTE[wste_typ_id ?? 0]]] as const)),
      ...(enteredFor(townOf(entered)) ? ([['This replaces', enteredFor(townOf(entered))]] as const) : []),
      ['Previous waste', `${leftOf(entered)} ${unit}`],
      ['Balance', `${balance(leftOf(entered), entered['collected'], entered['processed'])} ${unit}`],
    ],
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
      {
        key: 'collected',
        label: 'Collected Today',
        kind: 'number',
        required: 'Enter the weight',
        when: () => receives,
      },
      { key: 'processed', label: 'Processed', kind: 'number', required: 'Enter the weight' },
    ],
    missing: async (entered) => {
      if (isTooMuch(leftOf(entered), entered['collected'], entered['processed']))
        return 'Not more can be processed than the previous waste and what was collected.';
      const before = enteredFor(townOf(entered));
      ulbs = (await latest()) ?? ulbs;
      const now = enteredFor(townOf(entered));
      const isOwn = sameId(sent['ulb_id'], entered['ulb_id']) && isStored(sent);
      return now === before || isOwn
        ? undefined
        : `Entered meanwhile: ${now || 'nothing'}. Submit again to replace that.`;
    },
    // The kind of waste isn't listed: whether a corrected one is stored can't be seen.
    isStored: types ? undefined : isStored,
    request: (entered) => {
      sent = entered;
      const { ulb_id, collected = 0, processed } = entered;
      const previous = leftOf(entered);
      return [
        'admin/app/wasteprocessing',
        {
          date,
          ulb_id,
          prcsd_wt: Number(processed),
          gnrtd_wt: Number(collected),
          unprcsd_wt: balance(previous, collected, processed),
          plnt_id,
          wste_typ_id: entered['wste_typ_id'] ?? wste_typ_id,
          prv_unprcsd_wt: previous,
          plnt_type_id,
        },
      ];
    },
    done: 'Saved',
  };
}
