import { FreshReader } from '@app/providers/api-service/fresh-reader';
import { photoSlotsOf } from '@app/town/record-form/record-form';
import type { CanteenLocation } from './canteens.records';
import { createForwardForm, canForward, rereadableForm, acceptsPhotos, createUpdateForm } from './site-forms';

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
  ['a ward engineer in the photo stage', site({}), 15, true, true],
  ['a ward engineer in another stage', site({ wrk_sts_id: 9 }), 15, false, true],
  ['the photo stage of another category', site({ wrk_ctgr_id: 2, wrk_sts_id: 9 }), 15, true, true],
  ['a site that the user must not change', site({ edit_in: 0, frd_in: 0 }), 15, false, false],
  ['any other role', site({}), 5, true, false],
])('acceptsPhotos() returns $3 and canForward() returns $4 for $0', (_, row, rle_id, photos, next) => {
  expect([acceptsPhotos(row), canForward(row, { rle_id })]).toEqual([photos, next]);
});

it.each([
  ['2026-12-01', '2026-12-24'],
  ['2027-01-05', '2027-01-05'],
])('createUpdateForm() accepts completion dates until $1 when the site was due on $0', (tgt_dt, latest) => {
  const [date] = createUpdateForm(site({ tgt_dt }), '2026-12-24').fields!;
  expect(date).toMatchObject({ earliest: '2026-12-24', latest, defaultDay: '2026-12-24' });
});

it('createUpdateForm() requires only the photo that is missing', () => {
  const form = createUpdateForm(site({ imge_url_tx: '/old' }));
  expect(photoSlotsOf(form).map(({ required }) => required)).toEqual([
    undefined,
    'Please select interior image',
  ]);
  const [, body] = form.request(
    { ...form.record, imge2_url_tx: '/new', NWest_end_dt: '2027-01-05' },
    { owner: {}, location: {} },
  );
  expect(body).toMatchObject({ imge_url_tx: '/old', imge2_url_tx: '/new', NWest_end_dt: '2027-01-05' });
});

it.each([
  ['keeps the form open when the site is still in its stage', [site({})], undefined],
  [
    'makes the form read-only when the site is in another stage',
    [site({ wrk_sts_id: 4 })],
    { whyReadOnly: 'This canteen is now in another stage.' },
  ],
  ['returns null when the site was deleted', [], null],
  ['returns undefined when no reply comes', undefined, undefined],
])('rereadableForm() reads the site again and %s', async (_, sites, now) => {
  for (const formOf of [createUpdateForm, createForwardForm]) {
    const reader = new FreshReader(async <T>() => sites && { status: 200, data: sites as T });
    const read = await rereadableForm(site({}), (it) => formOf(it), undefined).reread!(reader);
    if (now) expect(read).toMatchObject(now);
    else expect(read && read.whyReadOnly).toEqual(now);
  }
});
