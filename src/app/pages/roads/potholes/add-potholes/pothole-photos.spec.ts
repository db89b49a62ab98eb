import { PotholeRecord } from '../potholes.records';
import { PHOTO_SLOTS, canReplace } from './pothole-photos';

const FOUND = { intl_lng_img_url_tx: '/a.jpg', intl_shrt_img_url_tx: '/b.jpg' };
const REPAIRED = { fnl_lng_img_url_tx: '/c.jpg', fnl_shrt_img_url_tx: '/d.jpg' };

it.each([
  [
    'only the initial photos when the pothole is not repaired',
    FOUND,
    ['Initial image(Long view)', 'Initial image(Short view)'],
  ],
  [
    'all photos when the pothole is half repaired',
    { ...FOUND, fnl_lng_img_url_tx: '/c.jpg' },
    ['Initial image(Long view)', 'Initial image(Short view)', 'Final image(Long view)'],
  ],
  [
    'only the final photos when the pothole is repaired',
    { ...FOUND, ...REPAIRED },
    ['Final image(Long view)', 'Final image(Short view)'],
  ],
  ['no photo when the pothole has a single final photo', { fnl_img_url_tx: '/e.jpg' }, []],
])('canReplace() allows replacing %s', (_, photos, titles) => {
  const pothole: PotholeRecord = { pthle_id: 1, aprve_in: 1, ...photos };
  expect(PHOTO_SLOTS.filter((photo) => canReplace(photo, pothole)).map(({ title }) => title)).toEqual(titles);
});
