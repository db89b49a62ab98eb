import { createNewPotholeForm } from './pothole-forms';

it('createNewPotholeForm() sends empty texts for missing photos', () => {
  const road = { rd_id: 7, ulb_id: 51, svm_id: 501 };
  const along = { owner: {}, location: {} };
  const { request } = createNewPotholeForm({ ...road, rd_nm: 'Ring Road' });
  const none = { lng_vw_img_txt: '', shrt_vw_img_txt: '' };
  expect(request({}, along)).toEqual(['admin/app/addpothole', { ...road, ...none }]);
  expect(request({ pthle_lngth_ct: '1.2', shrt_vw_img_txt: '/near.jpg', lat: 16.2 }, along)[1]).toEqual({
    ...road,
    pthle_lngth_ct: '1.2',
    lng_vw_img_txt: '',
    shrt_vw_img_txt: '/near.jpg',
    lat: 16.2,
  });
});
