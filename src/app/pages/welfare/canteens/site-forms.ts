import { isRole } from '@app/providers/roles';
import { isFlagSet, sameId } from '@app/providers/compare';
import type { Role, Workplace } from '@app/providers/api-service/session.records';
import type { SavableForm, RecordForm } from '@app/town/record-form/record-form';
import { formatDate, localDay } from '@app/providers/days';
import type { CanteenLocation } from './canteens.records';

/** All requests about canteens contain this category of work. */
const CANTEEN_CATEGORY = { wrk_ctgr_id: 1 };

/** `griddata`: 1 all sites, 2 completed, 3 pending. */
export const createSiteListRequest = (workplace: Workplace | undefined, griddata: 1 | 2 | 3 = 1) =>
  [
    'kavelocanteen/location/list',
    { ...CANTEEN_CATEGORY, svm_id: workplace?.svm_id, ulb_id: workplace?.ulb_id, griddata },
  ] as const;

export const createSiteHistoryRequest = ({ lctn_id }: CanteenLocation) =>
  ['kavelocanteen/location/History', { ...CANTEEN_CATEGORY, lctn_id }] as const;

const OTHER_STAGE_MESSAGE = 'This canteen is now in another stage.';
const CLOSED_MESSAGE = "This can't be sent for the canteen any more.";

/** Returns a form about a site. It can't be sent if a colleague has moved the site to another stage. */
export const createRereadableForm = (
  site: CanteenLocation,
  createForm: (site: CanteenLocation) => RecordForm,
  workplace: Workplace | undefined,
): SavableForm => ({
  ...createForm(site),
  reread: async (reader) => {
    const [rte, post] = createSiteListRequest(workplace);
    const isSameSite = (it: CanteenLocation) => sameId(it.lctn_wrk_ctgry_id, site.lctn_wrk_ctgry_id);
    const latestSite = await reader.row(rte, isSameSite, { post, fallback: site });
    if (!latestSite) return latestSite;
    const form = createForm(latestSite);
    const isOpen = isFlagSet(form.action ? latestSite.frd_in : latestSite.edit_in);
    const isInStage = sameId(latestSite.wrk_sts_id, site.wrk_sts_id);
    const whyReadOnly = isInStage ? (isOpen ? undefined : CLOSED_MESSAGE) : OTHER_STAGE_MESSAGE;
    return {
      ...form,
      whyReadOnly,
      storedValues: form.action ? { stage: whyReadOnly } : form.storedValues,
    };
  },
});

/** Whether the site is in the stage for photos. */
export const isInPhotoStage = ({ wrk_ctgr_id, wrk_sts_id }: CanteenLocation): boolean =>
  sameId(wrk_sts_id, sameId(wrk_ctgr_id, 1) ? 3 : 9);

export const acceptsPhotos = (site: CanteenLocation): boolean =>
  isFlagSet(site.edit_in) && isInPhotoStage(site);

export const storedPhotosOf = ({ imge_url_tx, imge2_url_tx }: CanteenLocation) => [
  { url: imge_url_tx, caption: 'Exterior Image' },
  { url: imge2_url_tx, caption: 'Interior Image' },
];

export const canForward = ({ frd_in }: CanteenLocation, role: Role | undefined): boolean =>
  isFlagSet(frd_in) && isRole('wardEngineer', role);

const laterDay = (day: string, today: string) => (day > today ? day : today);
const earlierDay = (day: string, today: string) => (day < today ? day : today);

/** Returns the form for a site's photos and completion date. Stored photos needn't be taken again. */
export function createUpdateForm(site: CanteenLocation, today = localDay()): RecordForm {
  const { lctn_wrk_ctgry_id, wrk_sts_id, est_end_dt, tgt_dt, imge_url_tx, imge2_url_tx } = site;
  return {
    name: `canteen ${lctn_wrk_ctgry_id} ${wrk_sts_id}`,
    heading: site.lctn_nm,
    submitLabel: 'Submit',
    about: () => [
      ['Current Stage', site.sts_nm],
      ...(est_end_dt ? [['Estimated so far', formatDate(est_end_dt, 'dayInDashes')] as const] : []),
    ],
    record: { NWest_end_dt: today, imge_url_tx, imge2_url_tx },
    storedValues: { NWest_end_dt: est_end_dt },
    fields: [
      {
        key: 'NWest_end_dt',
        label: 'Estimated completion date',
        kind: 'date',
        format: 'dayInDashes',
        earliest: today,
        latest: laterDay(tgt_dt || localDay(-90), today),
        defaultDay: today,
      },
    ],
    existingPhotos: storedPhotosOf(site),
    photos: [
      {
        caption: 'Exterior Image',
        photo: 'imge_url_tx',
        required: imge_url_tx ? undefined : 'Please select exterior image',
      },
      {
        caption: 'Interior Image',
        photo: 'imge2_url_tx',
        required: imge2_url_tx ? undefined : 'Please select interior image',
      },
    ],
    request: (entered) => [
      'kavelocanteen/location/submit',
      {
        ...CANTEEN_CATEGORY,
        lctn_wrk_ctgry_id,
        wrk_sts_id,
        imge_url_tx: entered['imge_url_tx'],
        imge2_url_tx: entered['imge2_url_tx'],
        est_end_dt,
        NWest_end_dt: entered['NWest_end_dt'],
      },
    ],
    texts: { done: 'Photos and completion date saved' },
    formForDay: (day) => createUpdateForm(site, day),
  };
}

export function createForwardForm(site: CanteenLocation, today = localDay()): RecordForm {
  const { lctn_wrk_ctgry_id, wrk_sts_id, strt_dt } = site;
  return {
    name: `canteen forward ${lctn_wrk_ctgry_id} ${wrk_sts_id}`,
    heading: 'Forward to next stage',
    submitLabel: 'Forward',
    about: () => [
      ['Location', site.lctn_nm],
      ['Current Stage', site.sts_nm],
    ],
    note: site.dscn_tx,
    record: { frwd_ts: today },
    action: { confirmLabel: 'Forward', newValues: { stage: OTHER_STAGE_MESSAGE } },
    fields: [
      {
        key: 'frwd_ts',
        label: site.info_txt || 'Date',
        kind: 'date',
        format: 'dayInDashes',
        earliest: earlierDay(strt_dt || localDay(30), today),
        latest: today,
        defaultDay: today,
      },
    ],
    request: ({ frwd_ts }) => [
      'kavelocanteen/location/forward/stage',
      { ...CANTEEN_CATEGORY, lctn_wrk_ctgry_id, wrk_sts_id, frwd_ts },
    ],
    texts: { done: 'Forwarded to the next stage' },
    formForDay: (day) => createForwardForm(site, day),
  };
}
