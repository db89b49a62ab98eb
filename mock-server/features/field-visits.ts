import { subDays } from 'date-fns/subDays';
import type {
  CmsnrVisitItem,
  FieldVisit,
  UnavailableVisit,
  VisitCategory,
} from '@app/pages/people/field-visits/field-visits.records';
import { TOWN } from '../accounts.ts';
import type { Api } from '../api.ts';
import { day, toDay } from '../days.ts';
import type { MenuEntry } from '../feature.ts';
import { TOWN_CENTRE } from '../work.ts';

const address = '/app/tabs/commisioners/field/visit';

export const menu: MenuEntry[] = [
  { name: 'My Field Visits', address, icon: 'walk', visibleTo: ['commissioner'] },
  {
    name: 'Commissioner Field Visits',
    address: `${address}/state-wise`,
    group: 'Monitoring',
    visibleTo: ['state'],
  },
];

const CATEGORIES: VisitCategory[] = [
  'Street Sweeping',
  'Drains',
  'Street Lights',
  'నీటి సరఫరా',
  'Parks',
  'Schools',
].map((ctgry_nm, i) => ({ ctgry_id: i + 1, ctgry_nm }));

const categoryNames = (ids: unknown[]) =>
  CATEGORIES.filter(({ ctgry_id }) => ids.includes(ctgry_id))
    .map(({ ctgry_nm }) => ctgry_nm)
    .join(', ');

function visit(daysAgo: number, time: string, comment: string, ids: number[], photos: string[]): FieldVisit {
  return {
    date: `${day(daysAgo)} ${time}:00`,
    comment,
    ctgry_nm: categoryNames(ids),
    attachments: photos.map((photo) => `/uploads/${photo}.svg`),
    location: { latitude: TOWN_CENTRE.lat + ids.length / 500, longitude: TOWN_CENTRE.lng - daysAgo / 500 },
  };
}

/** The visits of the town's commissioner, newest first. */
const VISITS: FieldVisit[] = [
  visit(1, '08:50', 'Bins at the fish market emptied twice a day from now on', [1], ['garbage', 'road']),
  visit(1, '07:20', 'కాలువ శుభ్రం చేయాలి', [2], ['drain']),
  visit(1, '06:15', 'All lamps of Lake Road work again', [3], ['light', 'road', 'light']),
  visit(2, '06:40', 'Pressure is low at the end of the line', [4], ['water']),
  visit(5, '07:05', 'School yard under water after the rain', [2, 6], ['water', 'road']),
];

const SAMPLE_COUNT = VISITS.length;

const ABSENCES: UnavailableVisit[] = [{ excptn_dt: day(3), dscn_tx: 'Meeting at the district office' }];

/** The commissioners by town or zone. */
const COMMISSIONERS: [name: string, first: string | null, visits: number, away?: string][] = [
  ['Nandipura', '06:12', 3],
  ['కొత్తపేట', '05:48', 1],
  ['Sagaram', '06:30', 2],
  ['Devanagar Zone 1', '07:05', 1],
  ['Amaravalli', '08:40', 2],
  ['Mallipadu', '09:55', 3],
  ['Venkatagudem', '10:20', 1],
  ['Devanagar Zone 2', '11:15', 2],
  ['Rampalle', null, 0, 'On leave'],
  ['Kotturu', '06:05', 1, 'Half day: court hearing'],
  ['Sirigudem', null, 0],
  ['Devanagar Zone 3', null, 0],
];

/** Id of the first commissioner's position. The others follow: 8114, 8115 and so on. */
const FIRST_PSTN_ID = 8113;

/** Returns a commissioner's visits, newest first. The first commissioner's are stored, all others are made up. */
function visitsOfCommissioner(i: number): FieldVisit[] {
  const [, first, count] = COMMISSIONERS[i] ?? [];
  if (i < 1 || !first) return i < 1 ? VISITS : [];
  const now = day(0, 'yyyy-MM-dd HH:mm:ss');
  return Array.from({ length: 5 * count! }, (_, n) => {
    const [hour, minute] = first.split(':');
    const nth = count! - 1 - (n % count!);
    const { comment, ctgry_nm, attachments, location } = VISITS.at(-1 - ((i + n) % SAMPLE_COUNT))!;
    const time = `${String(Number(hour) + nth).padStart(2, '0')}:${minute}:00`;
    const date = `${day(Math.floor(n / count!))} ${time}`;
    return { date, comment, ctgry_nm, attachments, location };
  }).filter(({ date }) => date <= now);
}

const summary = (day: string): CmsnrVisitItem[] =>
  COMMISSIONERS.map(([ulb_nm, , , away], i) => {
    const visits = visitsOfCommissioner(i).filter(({ date }) => date.startsWith(day));
    return {
      ulb_id: TOWN.ulb_id + i,
      ulb_nm,
      pstn_id: FIRST_PSTN_ID + i,
      rle_id: ulb_nm.includes('Zone') ? 5000004 : 23,
      visits: visits.length,
      fst_v_ts: visits.at(-1)?.date ?? null,
      excptn_ky: away ? 1 : 0,
      dscn_tx: away ?? 'NULL',
      exception: away ?? null,
    };
  });

export default (api: Api) =>
  api
    .post('CmsnrVst/allcmsnrs', ({ body }) => summary(body.date))
    .get('CmsnrVst/get-cmsnr-ctgry', () => CATEGORIES)
    .get('CmsnrVst/cmsnr-fld-vst/get-fld-vst', () => VISITS)
    .post('CmsnrVst/cmsnr-fld-vst/get-fld-vsts', ({ body }) =>
      visitsOfCommissioner((body.pstn_id ?? FIRST_PSTN_ID) - FIRST_PSTN_ID),
    )
    .change('CmsnrVst/cmsnr-fld-vst/sbmt-fld-vst', ({ body }) => {
      const { date, comment, selectctgry, imageUrls, location } = body;
      VISITS.unshift({
        date,
        comment,
        ctgry_nm: categoryNames(selectctgry),
        attachments: imageUrls,
        location,
      });
    })
    .get('CmsnrVst/get-unavble-vst', () => ABSENCES)
    .change('CmsnrVst/unavblesbmt', ({ body: { frm_dt, toDate, reason } }) => {
      for (let day = frm_dt; day <= toDate; day = toDay(subDays(`${day}T12:00`, -1)))
        ABSENCES.unshift({ excptn_dt: day, dscn_tx: reason });
    });
