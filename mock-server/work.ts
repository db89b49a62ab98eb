import { subDays } from 'date-fns/subDays';
import type { WTPParameterGroup } from '@app/pages/daily-work/plants/wtp/wtp.records';
import type { StagePhoto, WorkflowStage, WorkflowTask } from '@app/pages/daily-work/work.records';
import type { SvmItem, UserRecord } from '@app/providers/api-service/session.records';
import type { Point } from '@app/providers/position/point';
import { SECRETARIATS, sampleSecretariat } from './accounts.ts';
import { Refusal } from './api.ts';
import { toDay } from './days.ts';

/* Daily work: places, and the task at each place. A run is one day's work on a task. */

export const TASK_KINDS = [
  { fnce_ctgry_id: 1, fnce_ctgry_nm: 'Street Sweeping' },
  { fnce_ctgry_id: 2, fnce_ctgry_nm: 'Community Toilets' },
  { fnce_ctgry_id: 3, fnce_ctgry_nm: 'Public Toilets' },
  { fnce_ctgry_id: 4, fnce_ctgry_nm: 'చెత్త కుండీలు' },
  { fnce_ctgry_id: 7, fnce_ctgry_nm: 'Drain Repairs' },
  { fnce_ctgry_id: 9, fnce_ctgry_nm: 'Water Plants' },
];

export const SCHEDULES = [
  { schde_id: 1, schde_nm: 'Daily, 06:00 to 10:00' },
  { schde_id: 2, schde_nm: 'Daily, 14:00 to 17:00' },
  { schde_id: 3, schde_nm: 'Mondays and Thursdays' },
];

export const EMPLOYEES = [
  { usr_id: 11, name: 'Lakshmi Devi', dsgns_nm: 'Ward Sanitation Secretary' },
  { usr_id: 12, name: 'రవి కుమార్', dsgns_nm: 'Ward Sanitation Secretary' },
  { usr_id: 301, name: 'Yesu Babu', dsgns_nm: 'Sanitation Worker' },
  { usr_id: 302, name: 'Nagamani K.', dsgns_nm: 'Sanitation Worker' },
  { usr_id: 303, name: 'Imran Basha', dsgns_nm: 'Plant Operator' },
];

export interface Place extends Point {
  /** id of the place */
  wflw_blck_spt_ky: number;
  /** id of the place's task */
  wflw_id: number;
  fnce_ctgry_id: number;
  name: string;
  svm: SvmItem;
  Status: 'Active' | 'Inactive' | 'Escalated';
  /** the employee who added the place */
  fst_nm: string;
  i_ts: string;
  photos: string[];
  stages: string[];
  /** photos must be taken within this many metres of the place; 0: anywhere */
  fenceRadius: number;
  photoCount: number;
  /** address of the task's own screen, if it has one */
  hndlr_txt?: string;
  schde_id?: number;
  /** the employee who does the task */
  usr_id?: number;
}

/** One day's work at a place. */
export interface TaskRun {
  wflw_rn_id: number;
  wflw_id: number;
  /** date as `2026-12-24` */
  day: string;
  startedAt: string;
  endedAt?: string;
  /** saved stages have a `wflw_rn_stge_id` */
  stages: WorkflowStage[];
  /** the sent readings of a water plant */
  sheet?: WTPParameterGroup[];
}

/** The middle of the town. In end-to-end tests, the browser is at this location. */
export const TOWN_CENTRE: Point = { lat: 16.506, lng: 80.628 };
/** A metre in degrees of latitude. */
const DEGREES_PER_METRE = 1 / 111_195;

const movePoint = (from: Point, east: number, north: number): Point => ({
  lat: from.lat + north * DEGREES_PER_METRE,
  lng: from.lng + (east * DEGREES_PER_METRE) / Math.cos((from.lat * Math.PI) / 180),
});

let nextId = 5001;

export const createId = () => nextId++;

export function addPlace(
  place: Partial<Place> & Point & Pick<Place, 'name' | 'fnce_ctgry_id' | 'svm'>,
): Place {
  const id = createId();
  const added: Place = {
    wflw_blck_spt_ky: 9000 + id,
    wflw_id: id,
    Status: 'Active',
    fst_nm: 'Meera Nair',
    i_ts: new Date().toISOString(),
    photos: [],
    stages: ['Whole place'],
    fenceRadius: 60,
    photoCount: 1,
    ...place,
  };
  PLACES.push(added);
  return added;
}

export const PLACES: Place[] = [];

const WATER_PLANT = {
  stages: [],
  photoCount: 2,
  hndlr_txt: 'app/tabs/tickets/Location-Monitoring/category/wtp',
};

/** Sample places. `east` and `north` are distances from `TOWN_CENTRE` in metres. */
const SAMPLE_PLACES: [kind: number, name: string, east: number, north: number, more?: Partial<Place>][] = [
  [1, 'Market Street', 0, 10, { stages: ['North side', 'South side'] }],
  [1, 'Temple Street', 35, 20],
  [1, 'Weavers Lane', 410, -260, { stages: ['Weavers Lane', 'Well Corner'] }],
  [1, 'కూరగాయల బజారు', -15, 30, { stages: ['Front row', 'Back row', 'Unloading bay'], photoCount: 2 }],
  [1, 'Lake Road', -620, 540, { Status: 'Escalated' }],
  [2, 'Potters Colony Toilets', 900, 750, { schde_id: 2 }],
  [2, 'Old Mill Toilets', 1300, -400],
  [3, 'Bus Stand Toilets', 20, -25, { photoCount: 2 }],
  [4, 'Fish Market Bins', 10, 45, { fenceRadius: 0 }],
  [4, 'School Corner Bins', -45, -10, { fenceRadius: 0, schde_id: 2 }],
  [4, 'Station Bins', 1600, 300, { usr_id: undefined }],
  [7, 'Canal Bund Drain', 30, -40, { schde_id: 3, usr_id: undefined }],
  [7, 'పాత బస్తీ కాలువ', -800, -700, { Status: 'Inactive', schde_id: undefined, usr_id: undefined }],
  [9, 'Nandipura Water Works', 25, 5, WATER_PLANT],
  [9, 'Hill Tank', -1500, 900, WATER_PLANT],
  [2, 'Rice Mill Toilets', -30, 15],
  [1, 'Clock Tower', 25, -15, { stages: ['Front row', 'Back row'], photoCount: 2 }],
  [3, 'Fort Gate Toilets', -20, -10, { stages: ['North side', 'South side'] }],
];

SAMPLE_PLACES.forEach(([fnce_ctgry_id, name, east, north, more], i) => {
  const svm = sampleSecretariat(i);
  addPlace({
    ...movePoint(TOWN_CENTRE, east, north),
    fnce_ctgry_id,
    name,
    svm,
    i_ts: subDays(new Date(), 40 + i).toISOString(),
    photos: [['garbage', 'drain', 'road', 'water'][i % 4]].map((scene) => `/uploads/${scene}.svg`),
    schde_id: 1,
    usr_id: svm === SECRETARIATS[0] ? 11 : 301 + (i % 2),
    ...more,
  });
});

export const RUNS: TaskRun[] = [];

export const createStages = (place: Place): WorkflowStage[] =>
  place.stages.map((wflw_nm, i) => ({
    stge_id: place.wflw_id * 10 + i + 1,
    wflw_rn_stge_id: null,
    wflw_nm,
    wrd_nm: `Ward ${place.svm.svm_id - 490}`,
    svm_nm: place.svm.svm_nm,
    ...movePoint(place, i * 8, 0),
    fnce_rng_ct: place.fenceRadius,
    img_cnt: place.photoCount,
    images: [],
    notes: [],
    strt_end_btn_in: place.fnce_ctgry_id === 3 ? 1 : 0,
    act_strt_ts: null,
    act_end_ts: null,
    stge_rqrd_in: 1,
    nw_stge_in: 1,
    eff_dt: place.i_ts,
  }));

export const findRunOn = (place: Place, day: string) =>
  RUNS.findLast((run) => run.wflw_id === place.wflw_id && run.day === day);

/** Begins a run, even if there is one already: the app has to check that. */
export function startRun(place: Place, day: string, start = new Date()): TaskRun {
  const run = {
    wflw_rn_id: createId(),
    wflw_id: place.wflw_id,
    day,
    startedAt: start.toISOString(),
    stages: createStages(place),
  };
  RUNS.push(run);
  return run;
}

export function saveStage(
  stage: WorkflowStage,
  images: Partial<StagePhoto>[],
  notes: WorkflowStage['notes'] = [],
  savedAt = new Date(),
) {
  const i_ts = savedAt.toISOString();
  stage.wflw_rn_stge_id ??= createId();
  stage.images = images.map((photo) => ({
    imge_id: photo.imge_id ?? createId(),
    imge_dscrn_tx: photo.imge_dscrn_tx ?? photo.image,
    i_ts: photo.i_ts ?? i_ts,
    wflw_img_lbl_nm: 'Photo checked',
  }));
  stage.notes = notes;
  stage.act_strt_ts ??= i_ts;
  stage.act_end_ts = i_ts;
}

/** Adds a sample run, in which the first `stages` stages are done. */
function addSampleRun(place: Place, daysAgo: number, stages = place.stages.length) {
  const morning = subDays(new Date(), daysAgo);
  morning.setHours(6, 10 + (place.wflw_id % 40), 0);
  const run = startRun(place, toDay(morning), morning);
  run.stages.slice(0, stages).forEach((stage, i) => {
    const savedAt = new Date(morning.getTime() + (i + 1) * 12 * 60_000);
    saveStage(
      stage,
      [{ imge_dscrn_tx: '/uploads/road.svg' }],
      [{ wflw_rn_nte_tx: 'Swept and washed' }],
      savedAt,
    );
    if (i === run.stages.length - 1) run.endedAt = savedAt.toISOString();
  });
  if (!run.stages.length) run.endedAt = run.startedAt;
}

const findPlaceByName = (name: string) => PLACES.find((place) => place.name === name)!;

for (let daysAgo = 6; daysAgo > 0; daysAgo--)
  for (const place of PLACES) if ((place.wflw_id + daysAgo) % 6) addSampleRun(place, daysAgo);
addSampleRun(findPlaceByName('Temple Street'), 0);
addSampleRun(findPlaceByName('కూరగాయల బజారు'), 0, 1);
addSampleRun(findPlaceByName('Clock Tower'), 0, 1);

export const findKind = ({ fnce_ctgry_id }: Pick<Place, 'fnce_ctgry_id'>) =>
  TASK_KINDS.find((kind) => kind.fnce_ctgry_id === fnce_ctgry_id)!;

export function findPlace(wflw_id: unknown): Place {
  const place = PLACES.find((place) => String(place.wflw_id) === String(wflw_id));
  if (!place) throw new Refusal('This task no longer exists');
  return place;
}

export function findRun(wflw_rn_id: unknown): TaskRun {
  const run = RUNS.find((run) => String(run.wflw_rn_id) === String(wflw_rn_id));
  if (!run) throw new Refusal('This run no longer exists');
  return run;
}

/** The user's places: those of their secretariat, or all if they don't have one. */
export const placesVisibleTo = ({ user }: UserRecord) =>
  PLACES.filter(({ svm }) => !user.lctn?.svm_id || svm.svm_id === user.lctn.svm_id);

export function toTask(place: Place, day: string): WorkflowTask {
  const run = findRunOn(place, day);
  return {
    wflw_id: place.wflw_id,
    wflw_nm: place.name,
    today_wrk_start_in: run ? 1 : 0,
    today_wrk_end_in: run?.endedAt ? 1 : 0,
    wflw_rn_id: run?.wflw_rn_id ?? null,
    act_srtr_ts: run?.startedAt,
    srtr_ts: run?.startedAt,
    end_ts: run?.endedAt,
    hndlr_txt: place.hndlr_txt ?? '',
    fnce_rng_in: place.fenceRadius ? 1 : 0,
    fnce_rng_ct: place.fenceRadius,
    lat: place.lat,
    lng: place.lng,
    mx_img_ct: place.photoCount,
    schde_nm: SCHEDULES.find(({ schde_id }) => schde_id === place.schde_id)?.schde_nm,
    Status: run?.endedAt ? 'Closed' : run ? 'In-Progress' : 'Pending',
    fst_nm: EMPLOYEES.find(({ usr_id }) => usr_id === place.usr_id)?.name,
  };
}
