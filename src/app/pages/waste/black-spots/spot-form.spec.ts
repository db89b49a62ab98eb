import type { BlackSpotDetail } from './black-spots.records';
import { PHOTO_SIDES, formValuesOf, removedPhotosOf, createRequestBody } from './spot-form';

it('createRequestBody() keeps the ids of stored photos when one of them is replaced', () => {
  const attachments = [1, 2, 3, 4, 5].map((id) => ({ imge_id: id, imge_url_tx: `/${id}` }));
  const its = { lat: 16, lng: 80, lndmrk_tx: 'Old well', attachments } as BlackSpotDetail;
  const photos = [{ url: '/new', slot: PHOTO_SIDES[1], at: { lat: 16.1, lng: 80.1, accuracy: 9 } }];
  const sent = createRequestBody(
    { ...formValuesOf(its), [PHOTO_SIDES[1]]: '/new' },
    { photos, storedSpot: its, radius: 30 },
  );
  expect(sent.attachments.map(({ id, imgData, img_id }) => [id, imgData, img_id])).toEqual([
    [1, '/1', 1],
    [2, '/new', null],
    [3, '/3', 3],
    [4, '/4', 4],
  ]);
  const added = { id: 2, side: PHOTO_SIDES[1], imgData: '/new', img_id: null, lat: 16.1, lng: 80.1 };
  expect(sent.attachments[1]).toEqual(added);
  expect(sent).toMatchObject({ lat: 16, lng: 80, blck_spt_rng: 30 });
  const moved = createRequestBody(
    { ...formValuesOf(its), [PHOTO_SIDES[1]]: '/new', lat: 17 },
    { photos: [], storedSpot: its },
  );
  expect([moved, moved.attachments[1]]).toMatchObject([{ lat: 17 }, { lat: 16 }]);
  expect(removedPhotosOf(9, its, sent)).toEqual([{ img: '/2', blck_spt_id: 9, imge_id: 2 }]);
});
