import { format } from 'date-fns/format';
import { subDays } from 'date-fns/subDays';
import type {
  CategoryTaskCount,
  CategoryTaskStatus,
  GeoCodedLocation,
  LocationDetails,
  LocationGroup,
  PreviousReport,
  SvmTaskReport,
  TaskAssignments,
  TaskDay,
  WorkflowAssignment,
} from '@app/pages/daily-work/places/places.records';
import type { PlaceCategory } from '@app/town/screen-params.records';
import { SECRETARIATS } from '../accounts.ts';
import { Refusal } from '../api.ts';
import type { Api, Call } from '../api.ts';
import { day, toDay } from '../days.ts';
import type { MenuEntry } from '../feature.ts';
import { ESCALATION_USERS } from '../tickets.ts';
import {
  EMPLOYEES,
  TASK_KINDS,
  PLACES,
  RUNS,
  SCHEDULES,
  findKind,
  findPlace,
  placesVisibleTo,
  toTask,
} from '../work.ts';
import type { Place } from '../work.ts';

const MONITORING_ADDRESS = '/app/tabs/tickets/Location-Monitoring';

export const menu: MenuEntry[] = [
  { name: 'Geo coded locations', address: MONITORING_ADDRESS, group: 'Monitoring' },
  {
    name: 'Assignment & Schedule',
    address: `${MONITORING_ADDRESS}/sanitary/Assignment/Schedule`,
    group: 'Monitoring',
    visibleTo: ['commissioner'],
  },
  {
    name: 'Task status reports',
    address: `${MONITORING_ADDRESS}/sanitary/reports`,
    group: 'Monitoring',
    visibleTo: ['commissioner'],
  },
];

const formatDay = (date: Date | string) => format(date, 'dd-MM-yyyy');

const wardOf = ({ svm }: Place) => ({ wrd_nm: `Ward ${svm.svm_id - 490}`, svm_nm: svm.svm_nm });

const placesOfKind = ({ me, params }: Pick<Call, 'me' | 'params'>, kind = params['kind']) =>
  placesVisibleTo(me).filter(({ fnce_ctgry_id }) => String(fnce_ctgry_id) === String(kind));

/** Returns all kinds of places. `countPlaces` computes the figures of each kind from its places. */
const createKindRows = <T>(call: Call, countPlaces: (places: Place[]) => T) =>
  TASK_KINDS.map((kind) => ({ ...kind, ...countPlaces(placesOfKind(call, String(kind.fnce_ctgry_id))) }));

function requirePlace({ params }: Call): Place {
  const place = PLACES.find(({ wflw_blck_spt_ky }) => String(wflw_blck_spt_ky) === params['key']);
  if (!place) throw new Refusal('This location no longer exists');
  return place;
}

const row = (place: Place): GeoCodedLocation => ({
  wflw_blck_spt_ky: place.wflw_blck_spt_ky,
  wflw_id: place.wflw_id,
  fnce_nm: place.name,
  Status: place.Status,
  fst_nm: toTask(place, day()).fst_nm,
  crtd_dt: formatDay(place.i_ts),
  lat: place.lat,
  lng: place.lng,
});

const groups = (places: Place[]): LocationGroup[] =>
  [...Map.groupBy(places, ({ svm }) => svm.svm_id)].map(([svm_id, places]) => ({
    svm_id,
    details: places.map(row),
  }));

const details = (place: Place): LocationDetails[] => [
  {
    ...wardOf(place),
    fnce_ctgry_nm: findKind(place).fnce_ctgry_nm,
    fnce_nm: place.name,
    fst_nm: place.fst_nm,
    i_ts: place.i_ts,
    images: place.photos.map((atcht_url_tx) => ({ atcht_url_tx })),
  },
];

const lastDaysOf = (place: Place): TaskDay[] =>
  Array.from({ length: 14 }, (_, daysAgo) => {
    const date = subDays(new Date(), daysAgo);
    return { frmtd_dt: formatDay(date), day_nm: format(date, 'EEEE'), tasks: [toTask(place, toDay(date))] };
  });

const reports = (place: Place): PreviousReport[] =>
  RUNS.filter(({ wflw_id, endedAt }) => wflw_id === place.wflw_id && endedAt)
    .sort((a, b) => b.day.localeCompare(a.day))
    .map(({ day, startedAt, stages }) => ({
      date: formatDay(startedAt),
      fst_nm: toTask(place, day).fst_nm,
      images: stages.flatMap(({ images }) => images ?? []),
      wflw_rn_nte_tx: stages.flatMap(({ notes }) => notes ?? [])[0]?.wflw_rn_nte_tx,
    }));

const isAssigned = ({ usr_id }: Place) => !!usr_id;

const assignment = (place: Place): WorkflowAssignment & { wflw_id: number } => {
  const schedule = SCHEDULES.find(({ schde_id }) => schde_id === place.schde_id);
  const employee = EMPLOYEES.find(({ usr_id }) => usr_id === place.usr_id);
  return {
    wflw_id: place.wflw_id,
    wflw_nm: place.name,
    fnce_ctgry_nm: findKind(place).fnce_ctgry_nm,
    ...wardOf(place),
    ...schedule,
    usr_id: employee?.usr_id,
    asgnd_usr: employee?.name,
    dsgns_nm: employee?.dsgns_nm,
    crtd_usr: place.fst_nm,
  };
};

function assign({ body: { data, selctdSchdl, selctdEmply } }: Call) {
  const place = findPlace(data.wflw_id);
  if (selctdSchdl) place.schde_id = selctdSchdl.schde_id;
  if (selctdEmply) place.usr_id = selctdEmply.usr_id;
}

function status(kind: PlaceCategory, places: Place[], day: string): CategoryTaskStatus {
  const tasks = places.filter(({ Status }) => Status !== 'Inactive').map((place) => toTask(place, day));
  return {
    ...kind,
    tl_pt_ct: places.length,
    tl_tsk_ct: tasks.length,
    cmpltd_tsk_ct: tasks.filter(({ today_wrk_end_in }) => today_wrk_end_in).length,
  };
}

const createSvmReports = (call: Call): SvmTaskReport[] =>
  SECRETARIATS.map(({ svm_id, svm_nm }) => {
    const kinds = TASK_KINDS.map((kind) => {
      const places = placesOfKind(call, String(kind.fnce_ctgry_id)).filter(
        ({ svm }) => svm.svm_id === svm_id,
      );
      return status(kind, places, call.params['date']);
    });
    return { svm_id, svm_nm, counts: kinds.filter(({ tl_pt_ct }) => tl_pt_ct) };
  });

const STATUS_BY_CODE = { 1: 'Inactive', 2: 'Active', 3: 'Escalated' } as Record<string, string>;

export default (api: Api) =>
  api
    .get('wf/fncs/ctgry', (call): PlaceCategory[] =>
      createKindRows(call, ({ length }) => ({ count: length })),
    )
    .get('wf/fncs/dtls/:kind/:state', (call) =>
      groups(placesOfKind(call).filter(({ Status }) => Status === STATUS_BY_CODE[call.params['state']])),
    )
    .get('wf/fncs/dtls/:kind/:svm/:date', (call) =>
      groups(placesOfKind(call).filter(({ svm }) => String(svm.svm_id) === call.params['svm'])),
    )
    .get('wf/fncs/ctgry/dtls/:key', (call) => details(requirePlace(call)))
    .get('wf/fncs/tckt/runs/:task', ({ params }) => lastDaysOf(findPlace(params['task'])))
    .get('wf/fncs/ctgry/Previous/ticketsdtls/:key', (call) => reports(requirePlace(call)))
    .get('support/wflw/Escalations/users/:key', () => [ESCALATION_USERS])
    .changeByGet('wf/Escalations/task/:task/:level/:user', ({ params }) => {
      findPlace(params['task']).Status = 'Escalated';
    })
    .changeByGet('wf/close/task/:key', (call) => {
      const place = requirePlace(call);
      place.Status = 'Inactive';
      return details(place);
    })
    .get('wf/workflows/total', (call): CategoryTaskCount[] =>
      createKindRows(call, (places) => {
        const assigned = places.filter(isAssigned).length;
        return { assigned, unassigned: places.length - assigned };
      }),
    )
    .get('wf/workflows/category/:kind', (call): TaskAssignments => {
      const places = placesOfKind(call);
      return {
        Assigned: places.filter(isAssigned).map(assignment),
        Unassigned: places.filter((place) => !isAssigned(place)).map(assignment),
      };
    })
    .get('wf/workflows/schedule', () => SCHEDULES)
    .post('wf/workflows/employes', () => EMPLOYEES)
    .change('wf/workflows/assign/employes', assign)
    .change('wf/workflows/update/employes', assign)
    .change('wf/workflows/unassign/task', ({ body }) => {
      findPlace(body.data.wflw_id).usr_id = undefined;
    })
    .post('wf/wrd/svm/reports/details/:date', createSvmReports);
