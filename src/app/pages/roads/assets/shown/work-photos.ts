import type { PhotoSlot, RecordForm } from '@app/town/record-form/record-form';
import type { Values } from '@app/ui/fields/fields';
import type { Work } from './asset.records';
import { AFTER, BEFORE } from './shapes';

/** Photos before (`intl`) and after the repair (`fnl`), with the names that the server expects. */
const PAIRS = {
  intl: {
    long: { key: 'intl_lng_img_url_tx', name: 'intllngimg', log: { kyintllng: 27 } },
    short: { key: 'intl_shrt_img_url_tx', name: 'intlshrtimg', log: { kyintlshrt: 26 } },
  },
  fnl: {
    long: { key: 'fnl_lng_img_url_tx', name: 'fnllngimg', log: { kyfnllng: 29 } },
    short: { key: 'fnl_shrt_img_url_tx', name: 'fnlshrtimg', log: { kyfnlshrt: 28 } },
  },
} as const;

type Pair = keyof typeof PAIRS;

const ROUTE = 'wrkMnt/strtlght/updtimg';

const FINAL: readonly PhotoSlot[] = [
  {
    caption: 'Upload Long Image',
    photo: 'fnl_lng_img_url_tx',
    lat: 'lnglat',
    lng: 'lnglng',
    required: 'Add long image',
  },
  {
    caption: 'Upload short Image',
    photo: 'fnl_shrt_img_url_tx',
    lat: 'shrtlat',
    lng: 'shrtlng',
    required: 'Add short image',
  },
];

const pairOf = (work: Values, item: Pair) => {
  const { long, short } = PAIRS[item];
  return { [long.name]: work[long.key], [short.name]: work[short.key] };
};
const photosOf = (work: Values, item: Pair) =>
  Object.fromEntries(Object.values(PAIRS[item]).map(({ key }) => [key, work[key]]));

/** The form for the final photos, which complete a work. */
export function finishing(work: Work): RecordForm {
  return {
    name: `finish work ${work.wrk_id}`,
    heading: 'Final images',
    subheading: work.wrk_nm,
    submitLabel: 'Save',
    record: photosOf(work, 'fnl'),
    photos: FINAL.map((it) => (work[it.photo] ? { ...it, required: undefined } : it)),
    whyIncomplete({ fnl_lng_img_url_tx, fnl_shrt_img_url_tx }) {
      if (fnl_lng_img_url_tx && fnl_shrt_img_url_tx) return undefined;
      if (!fnl_lng_img_url_tx && !fnl_shrt_img_url_tx) return 'Add images';
      return fnl_lng_img_url_tx ? 'Add short image' : 'Add long image';
    },
    request: (taken) => {
      const { lnglat, lnglng, shrtlat, shrtlng } = taken;
      const places = { lnglat, lnglng, shrtlat, shrtlng };
      return [
        ROUTE,
        {
          ...pairOf(taken, 'fnl'),
          ...places,
          infrrprwrkid: work.infra_rpr_wrk_id,
          item: 'fnl',
        },
      ];
    },
    texts: { done: 'Image added', doneMs: 6000, missingMs: 6000, dismiss: true },
  };
}

/** The form to replace the initial or the final photos of a work. */
export function replacing(work: Work, item: Pair): RecordForm {
  const captions = item === 'fnl' ? AFTER : BEFORE;
  return {
    name: `${item} photos of work ${work.wrk_id}`,
    heading: 'Update Image',
    subheading: work.wrk_nm,
    submitLabel: 'Save',
    record: photosOf(work, item),
    photos: captions.map(({ caption, photo }) => ({ caption, photo })),
    request: (taken) => [ROUTE, { ...pairOf(taken, item), infrrprwrkid: work.infra_rpr_wrk_id, item }],
    texts: { done: item === 'fnl' ? 'Image updated' : 'Image Updated', dismiss: true },
  };
}

/** Returns the entry for the server's log of replaced photos, or undefined if none was replaced. */
export function changeOf(work: Work, taken: Values, item: Pair): Values | undefined {
  const { long, short } = PAIRS[item];
  const changed = [long, short].filter(({ key }) => taken[key]);
  if (!changed.length) return undefined;
  const { wrk_id: wrkid, wrk_sts_id: wrksts } = work;
  return Object.assign(
    { wrkid, wrksts },
    ...changed.map(({ key, name, log }) => ({ [name]: taken[key], ...log })),
    // The server also expects `intlimg` if only the initial long view was replaced.
    item === 'intl' && changed[0] === long && changed.length === 1 && { intlimg: taken[long.key] },
  );
}
