import { declaring } from './pothole-forms';

const ROAD = { rd_id: 7, ulb_id: 51, svm_id: 501 };
const FAR = { lng_vw_img_txt: '/far.jpg', lat: 16.1, lng: 80.1 };
const NEAR = { shrt_vw_img_txt: '/near.jpg', short_lat: 16.2, short_lng: 80.2 };
const NO_PHOTOS = { lng_vw_img_txt: '', shrt_vw_img_txt: '' };

it.each([
  ['nothing entered', {}, { ...ROAD, ...NO_PHOTOS }],
  [
    'the place of the photo from near',
    { pthle_lngth_ct: '1.2', ...FAR, ...NEAR },
    {
      ...ROAD,
      pthle_lngth_ct: '1.2',
      lng_vw_img_txt: '/far.jpg',
      shrt_vw_img_txt: '/near.jpg',
      lat: 16.2,
      lng: 80.2,
    },
  ],
  [
    'the place of the other one when that has none',
    { ...FAR, ...NEAR, short_lat: undefined, short_lng: undefined },
    { ...ROAD, lng_vw_img_txt: '/far.jpg', shrt_vw_img_txt: '/near.jpg', lat: 16.1, lng: 80.1 },
  ],
])('a declaration holds %s', (_, record, body) => {
  expect(declaring(ROAD).request(record)).toEqual(['admin/app/addpothole', body]);
});
