import type { Point } from '@app/providers/point';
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
  { key: 'lnd_mrk', label: 'Landmark', longest: 50, required: 'Please Enter LandMark' },
];

/** A photo as the form has it; only a new one tells where it was taken. */
interface SidePhoto {
  url: string;
  slot?: string;
  at?: Point;
}

export const storedPhotosOf = (its: BlackSpotDetail | undefined) =>
  (its?.attachments ?? []).slice(0, SIDES.length).map((it, i) => ({ url: it.imge_url_tx, slot: SIDES[i] }));

/** Stored photos that are to go, as the server takes them. */
export const removedOf = (blck_spt_id: unknown, its: BlackSpotDetail | undefined, urls: readonly string[]) =>
  (its?.attachments ?? [])
    .filter(({ imge_url_tx }) => urls.includes(imge_url_tx))
    .map(({ imge_url_tx: img, imge_id }) => ({ img, blck_spt_id, imge_id }));

interface Along {
  place: Point;
  /** the spot as it was stored */
  its?: BlackSpotDetail;
  /** how far spots of its category reach */
  range?: number;
}

/** What is sent of a new spot and of a corrected one. */
export function requestOf(typed: Values, photos: readonly SidePhoto[], { place, its, range }: Along) {
  const attachments = SIDES.map((side, i) => {
    const photo = photos.find(({ slot }) => slot === side);
    const known = its?.attachments?.find(({ imge_url_tx }) => imge_url_tx === photo?.url);
    const { lat, lng } = photo?.at ?? place;
    const image = { id: i + 1, side, imgData: photo?.url, img_id: known?.imge_id ?? null };
    return known ? image : { ...image, lat, lng };
  });
  const { rd_id, blck_spt_ctgry_id, blck_spt_clsfctn_id, lnd_mrk } = typed;
  return {
    rd_id,
    blck_spt_ctgry_id,
    blck_spt_clsfctn_id,
    lnd_mrk,
    attachments,
    lat: place.lat,
    lng: place.lng,
    blck_spt_rng: range,
  };
}
