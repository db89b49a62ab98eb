import type { PhotoSlot, RecordForm } from '@app/town/record-form/record-form';
import type { Values } from '@app/ui/fields/fields';
import type { Work } from './asset.records';
import { PHOTOS_AFTER_REPAIR, PHOTOS_BEFORE_REPAIR } from './asset-settings';

/** Photos before (`intl`) and after the repair (`fnl`), with the names that the server expects. */
const PHOTO_PAIRS = {
  intl: {
    long: { key: 'intl_lng_img_url_tx', name: 'intllngimg', log: { kyintllng: 27 } },
    short: { key: 'intl_shrt_img_url_tx', name: 'intlshrtimg', log: { kyintlshrt: 26 } },
  },
  fnl: {
    long: { key: 'fnl_lng_img_url_tx', name: 'fnllngimg', log: { kyfnllng: 29 } },
    short: { key: 'fnl_shrt_img_url_tx', name: 'fnlshrtimg', log: { kyfnlshrt: 28 } },
  },
} as const;

type PhotoPair = keyof typeof PHOTO_PAIRS;

const PHOTOS_ROUTE = 'wrkMnt/strtlght/updtimg';

const FINAL_PHOTO_SLOTS: readonly PhotoSlot[] = [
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

const toRequestPhotos = (work: Values, pair: PhotoPair) => {
  const { long, short } = PHOTO_PAIRS[pair];
  return { [long.name]: work[long.key], [short.name]: work[short.key] };
};
const photosOf = (work: Values, pair: PhotoPair) =>
  Object.fromEntries(Object.values(PHOTO_PAIRS[pair]).map(({ key }) => [key, work[key]]));

/** The form for the final photos, which complete a work. */
export function createFinalPhotosForm(work: Work): RecordForm {
  return {
    name: `finish work ${work.wrk_id}`,
    heading: 'Final images',
    subheading: work.wrk_nm,
    submitLabel: 'Save',
    record: photosOf(work, 'fnl'),
    photos: FINAL_PHOTO_SLOTS.map((it) => (work[it.photo] ? { ...it, required: undefined } : it)),
    findIncompleteReason({ fnl_lng_img_url_tx, fnl_shrt_img_url_tx }) {
      if (fnl_lng_img_url_tx && fnl_shrt_img_url_tx) return undefined;
      if (!fnl_lng_img_url_tx && !fnl_shrt_img_url_tx) return 'Add images';
      return fnl_lng_img_url_tx ? 'Add short image' : 'Add long image';
    },
    request: (taken) => {
      const { lnglat, lnglng, shrtlat, shrtlng } = taken;
      const coordinates = { lnglat, lnglng, shrtlat, shrtlng };
      return [
        PHOTOS_ROUTE,
        {
          ...toRequestPhotos(taken, 'fnl'),
          ...coordinates,
          infrrprwrkid: work.infra_rpr_wrk_id,
          item: 'fnl',
        },
      ];
    },
    texts: { done: 'Image added', doneMs: 6000, missingMessageMs: 6000, hasDismissButton: true },
  };
}

/** The form to replace the initial or the final photos of a work. */
export function createReplacePhotosForm(work: Work, pair: PhotoPair): RecordForm {
  const captions = pair === 'fnl' ? PHOTOS_AFTER_REPAIR : PHOTOS_BEFORE_REPAIR;
  return {
    name: `${pair} photos of work ${work.wrk_id}`,
    heading: 'Update Image',
    subheading: work.wrk_nm,
    submitLabel: 'Save',
    record: photosOf(work, pair),
    photos: captions.map(({ caption, photo }) => ({ caption, photo })),
    request: (taken) => [
      PHOTOS_ROUTE,
      { ...toRequestPhotos(taken, pair), infrrprwrkid: work.infra_rpr_wrk_id, item: pair },
    ],
    texts: { done: pair === 'fnl' ? 'Image updated' : 'Image Updated', hasDismissButton: true },
  };
}

/** Returns the entry for the server's log of replaced photos, or undefined if none was replaced. */
export function createPhotoLogEntry(work: Work, newPhotos: Values, pair: PhotoPair): Values | undefined {
  const { long, short } = PHOTO_PAIRS[pair];
  const changed = [long, short].filter(({ key }) => newPhotos[key]);
  if (!changed.length) return undefined;
  const { wrk_id: wrkid, wrk_sts_id: wrksts } = work;
  return Object.assign(
    { wrkid, wrksts },
    ...changed.map(({ key, name, log }) => ({ [name]: newPhotos[key], ...log })),
    // The server also expects `intlimg` if only the initial long view was replaced.
    pair === 'intl' && changed[0] === long && changed.length === 1 && { intlimg: newPhotos[long.key] },
  );
}
