import { isRole } from '@app/providers/roles';
import { isSet, sameId } from '@app/providers/same';
import type { Role, Workplace } from '@app/providers/api-service/session.records';
import type { OpenForm, RecordForm } from '@app/town/record-form/record-form';
import { localDay, writtenDay } from '@app/providers/days';
import type { CanteenLocation } from './canteens.records';

/** All canteen requests name the same category of work. */
const WORK = { wrk_ctgr_id: 1 };

/** What the sites of a place are asked by: all, the completed or the pending ones. */
export const sitesOf = (place: Workplace | undefined, griddata: 1 | 2 | 3 = 1) =>
  [
    'kavelocanteen/location/list',
    { ...WORK, svm_id: place?.svm_id, ulb_id: place?.ulb_id, griddata },
  ] as const;

/** What a site's stages and photos are asked by. */
export const storyOf = ({ lctn_id }: CanteenLocation) =>
  ['kavelocanteen/location/History', { ...WORK, lctn_id }] as const;

const GONE_ON = 'This canteen is now in another stage.';
const CLOSED = "This can't be sent for the canteen any more.";

/** What is sent of a site, as long as that stays in its stage. */
export const overSite = (
  site: CanteenLocation,
  formOf: (site: CanteenLocation) => RecordForm,
  place: Workplace | undefined,
): OpenForm => ({
  ...formOf(site),
  anew: async (look) => {
    const [rte, post] = sitesOf(place);
    const isIt = (it: CanteenLocation) => sameId(it.lctn_wrk_ctgry_id, site.lctn_wrk_ctgry_id);
    const now = await look.row(rte, isIt, { post, or: site });
    if (!now) return now;
    const form = formOf(now);
    const isOpen = isSet(form.step ? now.frd_in : now.edit_in);
    const isInStage = sameId(now.wrk_sts_id, site.wrk_sts_id);
    const whyNot = isInStage ? (isOpen ? undefined : CLOSED) : GONE_ON;
    return { ...form, whyNot, stored: form.step ? { stage: whyNot } : form.stored };
  },
});

/** Whether the site is in the stage that has photos. */
export const hasPhotos = ({ wrk_ctgr_id, wrk_sts_id }: CanteenLocation): boolean =>
  sameId(wrk_sts_id, sameId(wrk_ctgr_id, 1) ? 3 : 9);

/** Whether new ones are asked for. */
export const takesPhotos = (site: CanteenLocation): boolean => isSet(site.edit_in) && hasPhotos(site);

export const storedPhotos = ({ imge_url_tx, imge2_url_tx }: CanteenLocation) => [
  { url: imge_url_tx, caption: 'Exterior Image' },
  { url: imge2_url_tx, caption: 'Interior Image' },
];

export const mayForward = ({ frd_in }: CanteenLocation, role: Role | undefined): boolean =>
  isSet(frd_in) && isRole('wardEngineer', role);

const later = (day: string, today: string) => (day > today ? day : today);
const earlier = (day: string, today: string) => (day < today ? day : today);

/** Sends the photos of a site and when it will be ready. A photo that is there may stay. */
export function updating(site: CanteenLocation, today = localDay()): RecordForm {
  const { lctn_wrk_ctgry_id, wrk_sts_id, est_end_dt, tgt_dt, imge_url_tx, imge2_url_tx } = site;
  return {
    name: `canteen ${lctn_wrk_ctgry_id} ${wrk_sts_id}`,
    heading: site.lctn_nm,
    button: 'Submit',
    // The date below begins with today, and takes the place of this one.
    about: () => [
      ['Current Stage', site.sts_nm],
      ...(est_end_dt ? [['Estimated so far', writtenDay(est_end_dt, 'dayInDashes')] as const] : []),
    ],
    record: { NWest_end_dt: today, imge_url_tx, imge2_url_tx },
    stored: { NWest_end_dt: est_end_dt },
    fields: [
      {
        key: 'NWest_end_dt',
        label: 'Estimated completion date',
        kind: 'date',
        format: 'dayInDashes',
        earliest: today,
        latest: later(tgt_dt || localDay(-90), today),
        usual: today,
      },
    ],
    shown: storedPhotos(site),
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
        ...WORK,
        lctn_wrk_ctgry_id,
        wrk_sts_id,
        imge_url_tx: entered['imge_url_tx'],
        imge2_url_tx: entered['imge2_url_tx'],
        est_end_dt,
        NWest_end_dt: entered['NWest_end_dt'],
      },
    ],
    texts: { done: 'Photos and completion date saved' },
    on: (day) => updating(site, day),
  };
}

/** Takes a site on to its next stage. */
export function forwarding(site: CanteenLocation, today = localDay()): RecordForm {
  const { lctn_wrk_ctgry_id, wrk_sts_id, strt_dt } = site;
  return {
    name: `canteen forward ${lctn_wrk_ctgry_id} ${wrk_sts_id}`,
    heading: 'Forward to next stage',
    button: 'Forward',
    about: () => [
      ['Location', site.lctn_nm],
      ['Current Stage', site.sts_nm],
    ],
    note: site.dscn_tx,
    record: { frwd_ts: today },
    step: { yes: 'Forward', to: { stage: GONE_ON } },
    fields: [
      {
        key: 'frwd_ts',
        label: site.info_txt || 'Date',
        kind: 'date',
        format: 'dayInDashes',
        earliest: earlier(strt_dt || localDay(30), today),
        latest: today,
        usual: today,
      },
    ],
    request: ({ frwd_ts }) => [
      'kavelocanteen/location/forward/stage',
      { ...WORK, lctn_wrk_ctgry_id, wrk_sts_id, frwd_ts },
    ],
    texts: { done: 'Forwarded to the next stage' },
    on: (day) => forwarding(site, day),
  };
}
