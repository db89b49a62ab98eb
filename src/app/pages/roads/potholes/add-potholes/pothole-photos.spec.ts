import { PotholeRecord } from '../potholes.records';
import { PHOTO_SLOTS, canReplace } from './pothole-photos';

const FOUND = { intl_lng_img_url_tx: '/a.jpg', intl_shrt_img_url_tx: '/b.jpg' };
const REPAIRED = { fnl_lng_img_url_tx: '/c.jpg', fnl_shrt_img_url_tx: '/d.jpg' };

it.each([
  ['not repaired', FOUND, ['Initial image(Long view)', 'Initial image(Short view)']],
  [
    'half repaired',
    { ...FOUND, fnl_lng_img_url_tx: '/c.jpg' },
    ['Initial image(Long view)', 'Initial image(Short view)', 'Final image(Long view)'],
  ],
  ['repaired', { ...FOUND, ...REPAIRED }, ['Final image(Long view)', 'Final image(Short view)']],
  ['repaired, with a single final photo', { fnl_img_url_tx: '/e.jpg' }, []],
])('canReplace() finds the replaceable photos of a pothole that is %s', (_, photos, titles) => {
  const pothole: PotholeRecord = { pthle_id: 1, aprve_in: 1, ...photos };
  expect(PHOTO_SLOTS.filter((photo) => canReplace(photo, pothole)).map(({ title }) => title)).toEqual(titles);
});
