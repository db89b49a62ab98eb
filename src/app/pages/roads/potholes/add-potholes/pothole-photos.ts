import { PotholeRecord } from '../potholes.records';

/** A photo of a pothole. `urlKey` and `timeKey` are keys in the pothole's record. */
interface PotholePhotoSlot {
  title: string;
  urlKey: 'fnl_img_url_tx' | `${'intl' | 'fnl'}_${'lng' | 'shrt'}_img_url_tx`;
  timeKey: 'intl_img_upld_ts' | 'fnl_img_upld_ts';
  /** label of the button that adds this photo, if users may add it */
  addLabel?: string;
}

export const PHOTO_SLOTS: PotholePhotoSlot[] = [
  { title: 'Initial image(Long view)', urlKey: 'intl_lng_img_url_tx', timeKey: 'intl_img_upld_ts' },
  { title: 'Initial image(Short view)', urlKey: 'intl_shrt_img_url_tx', timeKey: 'intl_img_upld_ts' },
  { title: 'Final image', urlKey: 'fnl_img_url_tx', timeKey: 'fnl_img_upld_ts' },
  {
    title: 'Final image(Long view)',
    urlKey: 'fnl_lng_img_url_tx',
    timeKey: 'fnl_img_upld_ts',
    addLabel: 'Long View',
  },
  {
    title: 'Final image(Short view)',
    urlKey: 'fnl_shrt_img_url_tx',
    timeKey: 'fnl_img_upld_ts',
    addLabel: 'Short View',
  },
];

export const slotOf = ({ slot }: { slot?: string }) => PHOTO_SLOTS.find(({ title }) => title === slot)!;

/** Whether a photo can be replaced. After the repair, initial photos can't. */
export function canReplace({ urlKey }: PotholePhotoSlot, pothole: PotholeRecord): boolean {
  if (!pothole[urlKey] || urlKey === 'fnl_img_url_tx') return false;
  return urlKey.startsWith('fnl') || !pothole.fnl_shrt_img_url_tx;
}
