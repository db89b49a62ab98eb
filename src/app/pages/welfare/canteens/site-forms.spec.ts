import { FreshReader } from '@app/providers/api-service/fresh-reader';
import { photoSlotsOf } from '@app/town/record-form/record-form';
import type { CanteenLocation } from './canteens.records';
import {
  createForwardForm,
  canForward,
  createRereadableForm,
  acceptsPhotos,
  createUpdateForm,
} from './site-forms';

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
  ['photos and forwarding in the photo stage', site({}), 15, true, true],
  ['only forwarding in another stage', site({ wrk_sts_id: 9 }), 15, false, true],
  [
    'photos and forwarding in the photo stage of another category',
    site({ wrk_ctgr_id: 2, wrk_sts_id: 9 }),
    15,
    true,
    true,
  ],
  ['nothing when the user must not change the site', site({ edit_in: 0, frd_in: 0 }), 15, false, false],
  ['only photos when the user is not a ward engineer', site({}), 5, true, false],
])('a canteen site allows %s', (_, row, rle_id, photos, next) => {
  expect([acceptsPhotos(row), canForward(row, { rle_id })]).toEqual([photos, next]);
});

it.each([
  ['today when the site is overdue', '2026-12-01', '2026-12-24'],
  ['the due date when it is in the future', '2027-01-05', '2027-01-05'],
])('createUpdateForm() accepts completion dates up to %s', (_, tgt_dt, latest) => {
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
  ['returns an editable form when the site is still in the same stage', [site({})], undefined],
  [
    'returns a read-only form when the site is in another stage',
    [site({ wrk_sts_id: 4 })],
    { whyReadOnly: 'This canteen is now in another stage.' },
  ],
  ['returns null when the site was deleted', [], null],
  ['returns undefined when no reply comes', undefined, undefined],
])('createRereadableForm().reread() %s', async (_, sites, now) => {
  for (const formOf of [createUpdateForm, createForwardForm]) {
    const reader = new FreshReader(async <T>() => sites && { status: 200, data: sites as T });
    const read = await createRereadableForm(site({}), (it) => formOf(it), undefined).reread!(reader);
    if (now) expect(read).toMatchObject(now);
    else expect(read && read.whyReadOnly).toEqual(now);
  }
});
