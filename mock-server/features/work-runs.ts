import { format } from 'date-fns/format';
import type { TaskDayCounts } from '@app/town/screen-params.records';
import type { CategoryRunGroup, WorkflowStage, WorkflowTask } from '@app/pages/daily-work/work.records';
import type { ConstructionOptionCounts } from '@app/pages/start/dashboard/work-dashboard.records';
import { SANITATION_DEPARTMENT } from '../accounts.ts';
import type { RoleName } from '../accounts.ts';
import { Refusal } from '../api.ts';
import type { Api, Call } from '../api.ts';
import { day, reverseDate } from '../days.ts';
import type { Card, MenuEntry } from '../feature.ts';
import {
  TASK_KINDS,
  RUNS,
  startRun,
  createId,
  findPlace,
  placesVisibleTo,
  findRun,
  findRunOn,
  saveStage,
  createStages,
  toTask,
} from '../work.ts';

const address = '/app/tabs/tickets/Location-Monitoring/sanitary/wflw';

const isDone = ({ today_wrk_end_in }: WorkflowTask) => !!today_wrk_end_in;

/** The user's tasks on one day, grouped by kind of place. `kind` 0 stands for all. */
const groupByKind = (
  { me, params: { kind = '0' } }: Pick<Call, 'me' | 'params'>,
  day: string,
): CategoryRunGroup[] =>
  TASK_KINDS.flatMap(({ fnce_ctgry_id, fnce_ctgry_nm }) => {
    const details = placesVisibleTo(me)
      .filter((place) => place.fnce_ctgry_id === fnce_ctgry_id && place.Status !== 'Inactive')
      .map((place) => toTask(place, day));
    if (!details.length || !['0', String(fnce_ctgry_id)].includes(kind)) return [];
    const completed = details.filter(isDone);
    const pending = details.filter((task) => !isDone(task));
    return [{ fnce_ctgry_nm, details, completed, pending }];
  });

function countTasks(call: Pick<Call, 'me' | 'params'>, day: string): TaskDayCounts {
  const counts = groupByKind(call, day).map(({ fnce_ctgry_nm, details, completed }) => ({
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

const countTasksOfLastDays = (call: Call) =>
  Array.from({ length: 7 }, (_, daysAgo) => countTasks(call, day(daysAgo)));

const TASK_ROLES: RoleName[] = ['secretary', 'engineer', 'commissioner', 'plant'];

export const menu: MenuEntry[] = [
  { name: 'Your assigned tasks', address, group: 'Monitoring', visibleTo: TASK_ROLES },
];

export const cards: Card[] = [
  {
    department: SANITATION_DEPARTMENT,
    group: 'Daily Work',
    name: 'Your assigned tasks',
    visibleTo: TASK_ROLES,
    address,
    key: 'unauth_cnst',
    createFigures({ me }): ConstructionOptionCounts[] {
      const { Totalcount, Completedcount, pendingcount } = countTasks({ me, params: {} }, day());
      return [{ total: Totalcount!, open: pendingcount!, closed: Completedcount! }];
    },
  },
];

const stages = () => RUNS.flatMap((run) => run.stages);

function requireStage(stage: WorkflowStage | undefined): WorkflowStage {
  if (!stage) throw new Refusal('This stage no longer exists');
  return stage;
}

export default (api: Api) =>
  api
    .get('wf/tasks/count', countTasksOfLastDays)
    .get('wf/tasks/count/:kind', countTasksOfLastDays)
    .get('wf/user/tasks/counts', (call) => countTasksOfLastDays(call).reverse())
    .get('wf/user/tasks/counts/:kind/:date', (call) => [countTasks(call, reverseDate(call.params['date']))])
    .get('wf/Ctgry/runs/:date/:kind', (call) => {
      if (call.params['kind'] === '0') throw new Refusal('No such category');
      return groupByKind(call, call.params['date']);
    })
    .get('wf/stages/:wflw_id/:date', ({ params }) => createStages(findPlace(params['wflw_id'])))
    .change('wf/user/workflow-run', ({ body }) => ({
      insertId: startRun(findPlace(body.wflw_id), body.date).wflw_rn_id,
    }))
    .get('wf/user/current/workflow-run/:run/:date', ({ params }) => findRun(params['run']).stages)
    .change('wf/user/workflow-run/stage', ({ body: { stagDtls, wfDtls, images } }) => {
      const run = findRun(wfDtls.wflw_rn_id);
      if (stagDtls.strt_end_btn_in && !(stagDtls.act_strt_ts && stagDtls.act_end_ts))
        throw new Refusal('This stage needs its start and end');
      saveStage(
        requireStage(run.stages.find(({ stge_id }) => stge_id === stagDtls.stge_id)),
        images,
        stagDtls.notes,
      );
    })
    .change('wf/run/stage/:id', ({ params, body }) => {
      const stage = stages().find(({ wflw_rn_stge_id }) => String(wflw_rn_stge_id) === params['id']);
      saveStage(requireStage(stage), body.images, body.notes);
    })
    .changeByGet('wf/run/stage/image/:id', ({ params }) => {
      for (const stage of stages())
        stage.images = stage.images?.filter(({ imge_id }) => String(imge_id) !== params['id']);
    })
    .changeByGet('wf/:run/complete', ({ params }) => {
      findRun(params['run']).endedAt = new Date().toISOString();
    })
    .get('wf/run/:run/complete/stages', ({ params }) =>
      findRun(params['run']).stages.filter(({ wflw_rn_stge_id }) => wflw_rn_stge_id),
    )
    .change('wf/add/new-location/', ({ body: { lat, lng, loc, stgid } }) => {
      const place = findPlace(stgid);
      place.stages.push(loc || 'New place');
      const added = { ...createStages(place).at(-1)!, stge_id: createId(), lat, lng };
      (findRunOn(place, day()) ?? startRun(place, day())).stages.push(added);
    });
