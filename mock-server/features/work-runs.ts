import { format } from 'date-fns/format';
import type { TaskDayCounts } from '@app/town/handed.records';
import type { CategoryRunGroup, WorkflowStage, WorkflowTask } from '@app/pages/daily-work/work.records';
import type { ConstructionOptionCounts } from '@app/pages/start/dashboard/work-dashboard.records';
import { SANITATION } from '../accounts.ts';
import type { RoleName } from '../accounts.ts';
import { Refusal } from '../api.ts';
import type { Api, Call } from '../api.ts';
import { day, reverseDate } from '../days.ts';
import type { Card, MenuEntry } from '../feature.ts';
import {
  KINDS,
  RUNS,
  beginRun,
  newId,
  placeOf,
  placesOf,
  runOf,
  runOn,
  saveStage,
  stagesOf,
  taskOf,
} from '../work.ts';

const address = '/app/tabs/tickets/Location-Monitoring/sanitary/wflw';

const isDone = ({ today_wrk_end_in }: WorkflowTask) => !!today_wrk_end_in;

/** The user's tasks on one day, grouped by kind of place. `kind` 0 stands for all. */
const groupsOf = (
  { me, params: { kind = '0' } }: Pick<Call, 'me' | 'params'>,
  day: string,
): CategoryRunGroup[] =>
  KINDS.flatMap(({ fnce_ctgry_id, fnce_ctgry_nm }) => {
    const details = placesOf(me)
      .filter((place) => place.fnce_ctgry_id === fnce_ctgry_id && place.Status !== 'Inactive')
      .map((place) => taskOf(place, day));
    if (!details.length || !['0', String(fnce_ctgry_id)].includes(kind)) return [];
    const completed = details.filter(isDone);
    const pending = details.filter((task) => !isDone(task));
    return [{ fnce_ctgry_nm, details, completed, pending }];
  });

function countsOf(call: Pick<Call, 'me' | 'params'>, day: string): TaskDayCounts {
  const counts = groupsOf(call, day).map(({ fnce_ctgry_nm, details, completed }) => ({
    fnce_ctgry_nm,
    assigned: details!.length,
    cmltd_ct: completed!.length,
  }));
  const Totalcount = counts.reduce((sum, { assigned }) => sum + assigned, 0);
  const Completedcount = counts.reduce((sum, { cmltd_ct }) => sum + cmltd_ct, 0);
  return {
    frmtd_dt: reverseDate(day),
    day_nm: format(`${day}T00:00`, 'EEEE'),
    Totalcount,
    Completedcount,
    pendingcount: Totalcount - Completedcount,
    counts,
  };
}

const days = (call: Call) => Array.from({ length: 7 }, (_, daysAgo) => countsOf(call, day(daysAgo)));

const OFFICES: RoleName[] = ['secretary', 'engineer', 'commissioner', 'plant'];

export const menu: MenuEntry[] = [
  { name: 'Your assigned tasks', address, group: 'Monitoring', for: OFFICES },
];

export const cards: Card[] = [
  {
    department: SANITATION,
    group: 'Daily Work',
    name: 'Your assigned tasks',
    for: OFFICES,
    address,
    key: 'unauth_cnst',
    figures({ me }): ConstructionOptionCounts[] {
      const { Totalcount, Completedcount, pendingcount } = countsOf({ me, params: {} }, day());
      return [{ total: Totalcount!, open: pendingcount!, closed: Completedcount! }];
    },
  },
];

const stages = () => RUNS.flatMap((run) => run.stages);

function existing(stage: WorkflowStage | undefined): WorkflowStage {
  if (!stage) throw new Refusal('This stage no longer exists');
  return stage;
}

export default (api: Api) =>
  api
    .get('wf/tasks/count', days)
    .get('wf/tasks/count/:kind', days)
    .get('wf/user/tasks/counts', (call) => days(call).reverse())
    .get('wf/user/tasks/counts/:kind/:date', (call) => [countsOf(call, reverseDate(call.params['date']))])
    .get('wf/Ctgry/runs/:date/:kind', (call) => {
      if (call.params['kind'] === '0') throw new Refusal('No such category');
      return groupsOf(call, call.params['date']);
    })
    .get('wf/stages/:wflw_id/:date', ({ params }) => stagesOf(placeOf(params['wflw_id'])))
    .change('wf/user/workflow-run', ({ body }) => ({
      insertId: beginRun(placeOf(body.wflw_id), body.date).wflw_rn_id,
    }))
    .get('wf/user/current/workflow-run/:run/:date', ({ params }) => runOf(params['run']).stages)
    .change('wf/user/workflow-run/stage', ({ body: { stagDtls, wfDtls, images } }) => {
      const run = runOf(wfDtls.wflw_rn_id);
      if (stagDtls.strt_end_btn_in && !(stagDtls.act_strt_ts && stagDtls.act_end_ts))
        throw new Refusal('This stage needs its start and end');
      saveStage(
        existing(run.stages.find(({ stge_id }) => stge_id === stagDtls.stge_id)),
        images,
        stagDtls.notes,
      );
    })
    .change('wf/run/stage/:id', ({ params, body }) => {
      const stage = stages().find(({ wflw_rn_stge_id }) => String(wflw_rn_stge_id) === params['id']);
      saveStage(existing(stage), body.images, body.notes);
    })
    .changeByGet('wf/run/stage/image/:id', ({ params }) => {
      for (const stage of stages())
        stage.images = stage.images?.filter(({ imge_id }) => String(imge_id) !== params['id']);
    })
    .changeByGet('wf/:run/complete', ({ params }) => {
      runOf(params['run']).ended = new Date().toISOString();
    })
    .get('wf/run/:run/complete/stages', ({ params }) =>
      runOf(params['run']).stages.filter(({ wflw_rn_stge_id }) => wflw_rn_stge_id),
    )
    .change('wf/add/new-location/', ({ body: { lat, lng, loc, stgid } }) => {
      const place = placeOf(stgid);
      place.stages.push(loc || 'New place');
      const added = { ...stagesOf(place).at(-1)!, stge_id: newId(), lat, lng };
      (runOn(place, day()) ?? beginRun(place, day())).stages.push(added);
    });
