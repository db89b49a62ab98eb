import { PotholeRecord } from '../potholes.records';

/** A photo of a pothole. `url` and `time` are keys in the pothole's record. */
interface PotholePhoto {
  title: string;
  url: 'fnl_img_url_tx' | `${'intl' | 'fnl'}_${'lng' | 'shrt'}_img_url_tx`;
  time: 'intl_img_upld_ts' | 'fnl_img_upld_ts';
  /** label of the button that adds this photo, if users may add it */
  add?: string;
}

export const PHOTOS: PotholePhoto[] = [
  { title: 'Initial image(Long view)', url: 'intl_lng_img_url_tx', time: 'intl_img_upld_ts' },
  { title: 'Initial image(Short view)', url: 'intl_shrt_img_url_tx', time: 'intl_img_upld_ts' },
  { title: 'Final image', url: 'fnl_img_url_tx', time: 'fnl_img_upld_ts' },
  { title: 'Final image(Long view)', url: 'fnl_lng_img_url_tx', time: 'fnl_img_upld_ts', add: 'Long View' },
  {
    title: 'Final image(Short view)',
    url: 'fnl_shrt_img_url_tx',
    time: 'fnl_img_upld_ts',
    add: 'Short View',
  },
];

export const slotOf = ({ slot }: { slot?: string }) => PHOTOS.find(({ title }) => title === slot)!;

/** Whether a photo can be replaced. After the repair, initial photos can't. */
export function mayReplace({ url }: PotholePhoto, pothole: PotholeRecord): boolean {
  if (!pothole[url] || url === 'fnl_img_url_tx') return false;
  return url.startsWith('fnl') || !pothole.fnl_shrt_img_url_tx;
}
