import type { BlackSpotDetail } from './black-spots.records';
import { SIDES, recordOf, removedOf, requestOf } from './registration';

it('sends kept photos with their ids, new ones with their places, and tells which one went', () => {
  const attachments = [1, 2, 3, 4, 5].map((id) => ({ imge_id: id, imge_url_tx: `/${id}` }));
  const its = { lat: 16, lng: 80, lndmrk_tx: 'Old well', attachments } as BlackSpotDetail;
  const photos = [{ url: '/new', slot: SIDES[1], at: { lat: 16.1, lng: 80.1, accuracy: 9 } }];
  const sent = requestOf({ ...recordOf(its), [SIDES[1]]: '/new' }, { photos, its, range: 30 });
  expect(sent.attachments.map(({ id, imgData, img_id }) => [id, imgData, img_id])).toEqual([
    [1, '/1', 1],
    [2, '/new', null],
    [3, '/3', 3],
    [4, '/4', 4],
  ]);
  const added = { id: 2, side: SIDES[1], imgData: '/new', img_id: null, lat: 16.1, lng: 80.1 };
  expect(sent.attachments[1]).toEqual(added);
  expect(sent).toMatchObject({ lat: 16, lng: 80, blck_spt_rng: 30 });
  const moved = requestOf({ ...recordOf(its), [SIDES[1]]: '/new', lat: 17 }, { photos: [], its });
  expect([moved, moved.attachments[1]]).toMatchObject([{ lat: 17 }, { lat: 16 }]);
  expect(removedOf(9, its, sent)).toEqual([{ img: '/2', blck_spt_id: 9, imge_id: 2 }]);
});
