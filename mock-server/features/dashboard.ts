import type {
  DepartmentRow,
  WorkCategory,
  WorkOption,
} from '@app/pages/start/dashboard/work-dashboard.records';
import {
  ENGINEERING_DEPARTMENT,
  PLANNING_DEPARTMENT,
  SANITATION_DEPARTMENT,
  hasAnyRole,
} from '../accounts.ts';
import type { Api, Call } from '../api.ts';
import { loadFeatures, sortByNames } from '../feature.ts';
import type { MenuEntry } from '../feature.ts';

export const menu: MenuEntry[] = [{ name: 'Home', address: '/app/tabs/tickets', icon: 'home' }];

const DEPARTMENTS: DepartmentRow[] = [
  {
    dprt_id: SANITATION_DEPARTMENT,
    app_dprt_nm: 'Sanitation & Environment',
    dprt_nm: 'SANITATION & ENVIRONMENT',
  },
  { dprt_id: ENGINEERING_DEPARTMENT, app_dprt_nm: 'Engineering and Public Works' },
  { dprt_id: PLANNING_DEPARTMENT, app_dprt_nm: 'పట్టణ ప్రణాళిక విభాగం' },
];

/** The order of the groups of cards on the dashboard. '…' stands for all others. */
const GROUP_ORDER = [
  ...['Daily Work', 'Staff', 'Secretaries', 'Workers', 'Collection', 'Segregation', 'Waste and Vehicles'],
  ...['Black Spots', 'Dogs', 'Plants', 'Kavelo Canteen', 'Roads', 'Street Works', 'Street Lights'],
  ...['Constructions', 'Taxes', 'State Taxes', 'Assessments', '…'],
];

const loadCards = async () => (await loadFeatures()).flatMap(({ cards = [] }) => cards);

/** Returns a department's cards in groups. Department 0 stands for all. */
async function listCardsByGroup({ params, me }: Call): Promise<WorkCategory[]> {
  const wanted = Number(params['department']);
  const own = (await loadCards()).filter((card) => hasAnyRole(me, card.visibleTo));
  const all = sortByNames(GROUP_ORDER, own, ({ group }) => group);
  return DEPARTMENTS.filter(({ dprt_id }) => !wanted || dprt_id === wanted).flatMap(({ dprt_id }) => {
    const groups = Map.groupBy(
      all.filter(({ department }) => department === dprt_id),
      ({ group }) => group,
    );
    return [...groups].map(([wrk_grp_nm, cards]) => ({
      wrk_grp_nm,
      options: cards.map(
        ({ department, group, createFigures, name, key, address, visibleTo: roles, ...more }, i) => ({
          optn_nm: name,
          hndlr_tx: key,
          // The municipal server uses either key for the address.
          ...(i % 2 ? { ov_url_tx: address } : { ap_url_tx: address }),
          ...more,
        }),
      ),
    }));
  });
}

async function createCardFigures(call: Call<WorkOption>) {
  const { hndlr_tx, optn_nm } = call.body;
  const ofKind = (await loadCards()).filter(({ key }) => key === hndlr_tx);
  const card = ofKind.find(({ name }) => name === optn_nm) ?? ofKind[0];
  return card?.createFigures?.(call) ?? [];
}

export default (api: Api) =>
  api
    .get('admin/app/dprtmntLst', () => DEPARTMENTS)
    .get('wf/workMontoring/categories/list/:department', listCardsByGroup)
    .post('wf/workMontoring/fechdata', createCardFigures)
    .post('wf/workMontoring/fechdata/:svm_id/:code{[^/]*}', createCardFigures);
