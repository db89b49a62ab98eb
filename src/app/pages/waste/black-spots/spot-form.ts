import type { Point } from '@app/providers/position/point';
import type { Field, Values } from '@app/ui/fields/fields';
import type { BlackSpotDetail } from './black-spots.records';

/** The four photos in a black spot's record. Their ids are 1 to 4. */
export const PHOTO_SIDES = ['Long-view Dir-1', 'Short-view Dir-1', 'Long-view Dir-2', 'Short-view Dir-2'];

export const SPOT_FIELDS: readonly Field[] = [
  { key: 'rd_id', label: 'Select Road', kind: 'choice', required: 'Please Select Road Details' },
  { key: 'blck_spt_ctgry_id', label: 'Select Category', kind: 'choice', required: 'Please Select Category' },
  {
    key: 'blck_spt_clsfctn_id',
    label: 'Classification',
    kind: 'choice',
    asRadioButtons: true,
    required: 'Please Select Priority / Normal',
  },
  {
    key: 'lnd_mrk',
    label: 'Landmark',
    maxLength: 50,
    required: 'Please Enter LandMark',
    hint: ({ length }, hasLostFocus) => {
      if (length > 50) return 'Landmark cannot exceed 50 characters.';
      if (!hasLostFocus) return undefined;
      if (!length) return 'Landmark is required.';
      return length < 5 ? 'Landmark must be at least 5 characters .' : undefined;
    },
  },
];

/** Road, landmark and location belong together: an old landmark is wrong for a new location. */
export const LOCATION_KEYS = ['rd_id', 'lnd_mrk', 'lat', 'lng'];

/** Labels of a spot's values, to describe colleagues' changes. */
export const FORM_LABELS = {
  fields: SPOT_FIELDS,
  photos: PHOTO_SIDES.map((side) => ({ caption: side, photo: side })),
  movablePins: [{ name: 'Map View', lat: 'lat', lng: 'lng' }],
};

/** A photo in the form. Only new photos have a location, `at`. */
interface SidePhoto {
  url?: string;
  slot?: string;
  at?: Point;
}

export const storedPhotosOf = (spot: BlackSpotDetail | undefined) =>
  (spot?.attachments ?? [])
    .slice(0, PHOTO_SIDES.length)
    .map((it, i) => ({ url: it.imge_url_tx, slot: PHOTO_SIDES[i] }));

/** Returns a stored spot's values as the form names them. */
export const formValuesOf = (spot: BlackSpotDetail): Values => ({
  rd_id: spot.rd_id,
  blck_spt_ctgry_id: spot.blck_spt_ctgry_id,
  blck_spt_clsfctn_id: spot.blck_spt_clsfctn_id,
  lnd_mrk: spot.lndmrk_tx ?? '',
  lat: spot.lat,
  lng: spot.lng,
  ...photosBySide(storedPhotosOf(spot)),
});

export const photosBySide = (photos: readonly SidePhoto[]): Values =>
  Object.fromEntries(PHOTO_SIDES.map((side) => [side, photos.find(({ slot }) => slot === side)?.url]));

/** What a request needs besides the form's values. */
interface RequestExtras {
  photos: readonly SidePhoto[];
  storedSpot?: BlackSpotDetail;
  /** radius for the spot's category, in metres */
  radius?: number;
}

/** Returns what the requests for new and corrected spots have in common. */
export function createRequestBody(record: Values, { photos, storedSpot: stored, radius }: RequestExtras) {
  const { rd_id, blck_spt_ctgry_id, blck_spt_clsfctn_id, lnd_mrk } = record;
  const { lat, lng } = record as unknown as Point;
  const attachments = PHOTO_SIDES.map((side, i) => {
    const imgData = record[side];
    const storedPhoto = stored?.attachments?.find(({ imge_url_tx }) => imge_url_tx === imgData);
    const image = { id: i + 1, side, imgData, img_id: storedPhoto?.imge_id ?? null };
    // A new photo without a location gets the black spot's location.
    const at = photos.find(({ url }) => url === imgData)?.at ?? stored ?? { lat, lng };
    return storedPhoto ? image : { ...image, lat: at.lat, lng: at.lng };
  });
  return {
    rd_id,
    blck_spt_ctgry_id,
    blck_spt_clsfctn_id,
    lnd_mrk,
    attachments,
    lat,
    lng,
    blck_spt_rng: radius,
  };
}

type SpotRequestBody = ReturnType<typeof createRequestBody>;

/** Returns the stored photos that the request no longer contains. */
export const removedPhotosOf = (
  blck_spt_id: unknown,
  spot: BlackSpotDetail,
  { attachments }: SpotRequestBody,
) =>
  (spot.attachments ?? [])
    .slice(0, PHOTO_SIDES.length)
    .filter(({ imge_url_tx }) => !attachments.some(({ imgData }) => imgData === imge_url_tx))
    .map(({ imge_url_tx: img, imge_id }) => ({ img, blck_spt_id, imge_id }));
