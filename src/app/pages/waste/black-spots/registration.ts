import type { Point } from '@app/providers/position/point';
import type { Field, Values } from '@app/ui/fields/fields';
import type { BlackSpotDetail } from './black-spots.records';

/** The photos that a spot is recorded with, in the order of their ids from 1 on. */
export const SIDES = ['Long-view Dir-1', 'Short-view Dir-1', 'Long-view Dir-2', 'Short-view Dir-2'];

export const FIELDS: readonly Field[] = [
  { key: 'rd_id', label: 'Select Road', kind: 'choice', required: 'Please Select Road Details' },
  { key: 'blck_spt_ctgry_id', label: 'Select Category', kind: 'choice', required: 'Please Select Category' },
  {
    key: 'blck_spt_clsfctn_id',
    label: 'Classification',
    kind: 'choice',
    few: true,
    required: 'Please Select Priority / Normal',
  },
  {
    key: 'lnd_mrk',
    label: 'Landmark',
    longest: 50,
    required: 'Please Enter LandMark',
    hint: ({ length }, isLeft) => {
      if (length > 50) return 'Landmark cannot exceed 50 characters.';
      if (!isLeft) return undefined;
      if (!length) return 'Landmark is required.';
      return length < 5 ? 'Landmark must be at least 5 characters .' : undefined;
    },
  },
];

/** Where a spot is, in words and on the map. */
export const PLACED = ['rd_id', 'lnd_mrk', 'lat', 'lng'];

/** What its values are called. */
export const ASKED = {
  fields: FIELDS,
  photos: SIDES.map((side) => ({ caption: side, photo: side })),
  places: [{ name: 'Map View', lat: 'lat', lng: 'lng' }],
};

/** A photo as the form has it; only a new one tells where it was taken. */
interface SidePhoto {
  url: string;
  slot?: string;
  at?: Point;
}

export const storedPhotosOf = (its: BlackSpotDetail | undefined) =>
  (its?.attachments ?? []).slice(0, SIDES.length).map((it, i) => ({ url: it.imge_url_tx, slot: SIDES[i] }));

/** A stored spot as it can be changed: the addresses of its photos by their sides. */
export const recordOf = (its: BlackSpotDetail): Values => ({
  rd_id: its.rd_id,
  blck_spt_ctgry_id: its.blck_spt_ctgry_id,
  blck_spt_clsfctn_id: its.blck_spt_clsfctn_id,
  lnd_mrk: its.lndmrk_tx ?? '',
  lat: its.lat,
  lng: its.lng,
  ...photosBySide(storedPhotosOf(its)),
});

export const photosBySide = (photos: readonly SidePhoto[]): Values =>
  Object.fromEntries(SIDES.map((side) => [side, photos.find(({ slot }) => slot === side)?.url]));

interface Along {
  /** those that the user has taken */
  photos: readonly SidePhoto[];
  /** the spot as it is stored */
  its?: BlackSpotDetail;
  /** how far spots of its category reach */
  range?: number;
}

/** What is sent of a new spot and of a corrected one. */
export function requestOf(record: Values, { photos, its, range }: Along) {
  const { rd_id, blck_spt_ctgry_id, blck_spt_clsfctn_id, lnd_mrk } = record;
  const { lat, lng } = record as unknown as Point;
  const attachments = SIDES.map((side, i) => {
    const imgData = record[side];
    const known = its?.attachments?.find(({ imge_url_tx }) => imge_url_tx === imgData);
    const image = { id: i + 1, side, imgData, img_id: known?.imge_id ?? null };
    // Until the user moves it, a photo is taken where the spot is.
    const at = photos.find(({ url }) => url === imgData)?.at ?? its ?? { lat, lng };
    return known ? image : { ...image, lat: at.lat, lng: at.lng };
  });
  return {
    rd_id,
    blck_spt_ctgry_id,
    blck_spt_clsfctn_id,
    lnd_mrk,
    attachments,
    lat,
    lng,
    blck_spt_rng: range,
  };
}

type SpotRequest = ReturnType<typeof requestOf>;

/** Stored photos that others take the place of, as the server takes them. */
export const removedOf = (blck_spt_id: unknown, its: BlackSpotDetail, { attachments }: SpotRequest) =>
  (its.attachments ?? [])
    .slice(0, SIDES.length)
    .filter(({ imge_url_tx }) => !attachments.some(({ imgData }) => imgData === imge_url_tx))
    .map(({ imge_url_tx: img, imge_id }) => ({ img, blck_spt_id, imge_id }));
