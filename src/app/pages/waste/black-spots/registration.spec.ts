import type { BlackSpotDetail } from './black-spots.records';
import { SIDES, removedOf, requestOf } from './registration';

it('sends kept photos with their ids, new ones with their places, and tells which one went', () => {
  const attachments = [1, 2, 3, 4].map((id) => ({ imge_id: id, imge_url_tx: `/${id}` }));
  const its = { attachments } as BlackSpotDetail;
  const photos = [
    { url: '/new', slot: SIDES[1], at: { lat: 16.1, lng: 80.1 } },
    ...[0, 2, 3].map((i) => ({ url: `/${i + 1}`, slot: SIDES[i] })),
  ];
  const sent = requestOf({}, photos, { place: { lat: 16, lng: 80 }, its, range: 30 });
  expect(sent.attachments.map(({ id, imgData, img_id }) => [id, imgData, img_id])).toEqual([
    [1, '/1', 1],
    [2, '/new', null],
    [3, '/3', 3],
    [4, '/4', 4],
  ]);
  expect(sent.attachments[1]).toMatchObject({ lat: 16.1, lng: 80.1 });
  expect(sent).toMatchObject({ lat: 16, lng: 80, blck_spt_rng: 30 });
  expect(removedOf(9, its, ['/2'])).toEqual([{ img: '/2', blck_spt_id: 9, imge_id: 2 }]);
});
