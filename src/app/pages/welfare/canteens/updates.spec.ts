import { FreshReader } from '@app/providers/api-service/fresh-reader';
import { slotsOf } from '@app/town/record-form/record-form';
import type { CanteenLocation } from './canteens.records';
import { forwarding, mayForward, overSite, takesPhotos, updating } from './updates';

const site = (more: Partial<CanteenLocation>) =>
  ({
    lctn_wrk_ctgry_id: 5,
    wrk_ctgr_id: 1,
    wrk_sts_id: 3,
    edit_in: 1,
    frd_in: 1,
    ...more,
  }) as CanteenLocation;

it.each([
  [site({}), 15, true, true],
  [site({ wrk_sts_id: 9 }), 15, false, true],
  [site({ wrk_ctgr_id: 2, wrk_sts_id: 9 }), 15, true, true],
  [site({ edit_in: 0, frd_in: 0 }), 15, false, false],
  [site({}), 5, true, false],
])('%o offers role %i photos: %s, the next stage: %s', (row, rle_id, photos, next) => {
  expect([takesPhotos(row), mayForward(row, { rle_id })]).toEqual([photos, next]);
});

it.each([
  ['2026-12-01', '2026-12-24'],
  ['2027-01-05', '2027-01-05'],
])('lets a site that was due on %s be ready by %s', (tgt_dt, latest) => {
  const [date] = updating(site({ tgt_dt }), '2026-12-24').fields!;
  expect(date).toMatchObject({ earliest: '2026-12-24', latest, defaultDay: '2026-12-24' });
});

it('keeps a photo that the site has, and asks for the one that is missing', () => {
  const form = updating(site({ imge_url_tx: '/old' }));
  expect(slotsOf(form).map(({ required }) => required)).toEqual([undefined, 'Please select interior image']);
  const [, body] = form.request(
    { ...form.record, imge2_url_tx: '/new', NWest_end_dt: '2027-01-05' },
    { owner: {}, location: {} },
  );
  expect(body).toMatchObject({ imge_url_tx: '/old', imge2_url_tx: '/new', NWest_end_dt: '2027-01-05' });
});

it.each([
  ['stays in its stage', [site({})], undefined],
  ['has gone on', [site({ wrk_sts_id: 4 })], { whyReadOnly: 'This canteen is now in another stage.' }],
  ['is gone', [], null],
  ['can not be read', undefined, undefined],
])('takes nothing more for a site that %s', async (_, sites, now) => {
  for (const formOf of [updating, forwarding]) {
    const reader = new FreshReader(async <T>() => sites && { status: 200, data: sites as T });
    const read = await overSite(site({}), (it) => formOf(it), undefined).reread!(reader);
    if (now) expect(read).toMatchObject(now);
    else expect(read && read.whyReadOnly).toEqual(now);
  }
});
