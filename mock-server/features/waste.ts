/*
 * Connects the waste screens to the plants and daily weights kept in `plants.ts`. Reading routes
 * turn plants into rows with `toPlantRow` and add them up with `sumTowns`, by waste type for the
 * cards and by plant type for the summary. Writing routes change the shared `PLANTS` and
 * `weightEntries` in place, so later requests see the result. Refused requests throw before
 * anything is changed.
 */
import type { WasteTypeRow } from '@app/pages/start/dashboard/work-dashboard.records';
import type { UserRecord } from '@app/providers/api-service/session.records';
import { ALL_SECRETARIATS, SANITATION_DEPARTMENT, TOWNS, hasAnyRole } from '../accounts.ts';
import { Refusal } from '../api.ts';
import type { Api } from '../api.ts';
import type { Card, FiguresCall, MenuEntry } from '../feature.ts';
import {
  PLANTS,
  TOWNS_WITH_PLANTS,
  PLANT_TYPES,
  WASTE_TYPES,
  weightsByDay,
  weightEntries,
  sumUnprocessedBefore,
  toPlantRow,
  sumTowns,
  weightsByTown,
  weightsByMonth,
} from '../plants.ts';

export const menu: MenuEntry[] = [
  {
    name: 'Processing Plant(s)',
    address: '/wastemanagment/selectplant',
    icon: 'business',
    visibleTo: ['plant'],
  },
  { name: 'Waste Management', address: '/wastemanagment/state-home', icon: 'business', visibleTo: ['state'] },
  { name: 'Add New Plant', address: '/wastemanagment/addnewplant', icon: 'add-circle', visibleTo: ['state'] },
  { name: 'Waste processing', address: '/wastemanagment/ulb-home', icon: 'scale', visibleTo: ['plant'] },
];

/** The plants that a user sees. An operator sees the first sample, and the plants added in their town. */
const plantsVisibleTo = (me: UserRecord) =>
  PLANTS.filter((it, i) => !hasAnyRole(me, ['plant']) || !i || it.ulb_id === me.user.lctn!.ulb_id);

/**
 * Gives one row for each waste type of which the user sees a plant. The other types are left out
 * rather than shown with zeros.
 */
const weightsByType = ({ me }: FiguresCall): WasteTypeRow[] =>
  WASTE_TYPES.flatMap((type) => {
    const plants = plantsVisibleTo(me).filter(({ wste_typ_id }) => wste_typ_id === type.wste_typ_id);
    // The sums cover just the plants this user sees, so an operator and a commissioner can get
    // different figures from the same card.
    const { tdy_gnrtd_wt_ct, tdy_prcsnd_wt_ct, unprcsd_wt } = sumTowns(plants.map(toPlantRow));
    const row = { ...type, gnrtd_wt: tdy_gnrtd_wt_ct, prcsnd_wt: tdy_prcsnd_wt_ct, unprcsd_wt };
    return plants.length ? [row] : [];
  });

const PLANT_LIST_ADDRESS = 'app/tabs/wasteprocessing/selectplant';

export const cards: Card[] = [
  {
    department: SANITATION_DEPARTMENT,
    group: 'Waste and Vehicles',
    name: 'Select Processing Plant',
    visibleTo: ['commissioner'],
    address: PLANT_LIST_ADDRESS,
    key: 'waste_prccessing',
    createFigures: weightsByType,
  },
  {
    department: SANITATION_DEPARTMENT,
    group: 'Plants',
    name: 'Select Processing Plant',
    visibleTo: ['state', 'plant'],
    address: PLANT_LIST_ADDRESS,
    key: 'waste_prccessing',
    createFigures: weightsByType,
  },
];

/**
 * Accepts the id as path text or as a number. It throws for an unknown id, so callers always
 * receive a stored plant, not a copy.
 */
const findPlant = (id: unknown) => {
  const plant = PLANTS.find(({ plnt_id }) => plnt_id === Number(id));
  if (!plant) throw new Refusal('This plant is not known');
  return plant;
};

/** Returns the plants of one type. At dumpsites, the waste that was there in the morning counts as received. */
const plantsOfType = (type?: number) =>
  PLANTS.filter((it) => it.plnt_type_id === type).map((it) => {
    const { options: _, ...row } = toPlantRow(it);
    // What is left plus what was processed today is what lay there in the morning: 40 left and 10
    // processed make 50. `Number()` makes sure that the weights are added, not joined as text.
    const lying = Number(row.unprcsd_wt) + Number(row.tdy_prcsnd_wt_ct);
    // Only category 2 gets the replaced figure; the other rows keep what they received today.
    return it.plnt_ctgry_id === 2 ? { ...row, tdy_gnrtd_wt_ct: lying } : row;
  });

/**
 * Nests plant types under their category and gives each type its totals. These come from
 * `plantsOfType`, so the morning figure for dumpsites is included here as well.
 */
const summary = () =>
  [
    [1, 'Solid Waste', "MT's"],
    [2, 'Legacy Waste', "MT's"],
    [3, 'Liquid Waste', 'MLD'],
  ].map(([plnt_ctgry_id, plnt_ctgry_nm, wste_unt_nm]) => ({
    plnt_ctgry_id,
    plnt_ctgry_nm,
    options: [
      {
        wste_typ_nm: 'All kinds',
        wste_unt_nm,
        plants: PLANT_TYPES.filter((type) => type.plnt_ctgry_id === plnt_ctgry_id).map((type) => ({
          ...type,
          ...sumTowns(plantsOfType(type.plnt_type_id)),
        })),
      },
    ],
  }));

export default (api: Api) =>
  api
    .get('admin/app/wasteprocessing/plant-list-by-user/:id', ({ me }) => plantsVisibleTo(me).map(toPlantRow))
    .get('admin/app/wasteprocessing/plant-list/:key', ({ params }) =>
      plantsOfType(PLANT_TYPES.find(({ hndlr_tx }) => hndlr_tx === params['key'])?.plnt_type_id),
    )
    .get('admin/app/wasteprocessing/plants/list', () => PLANTS.map(toPlantRow))
    .get('admin/app/wasteprocessing/dep-summary', summary)
    .get('admin/app//wasteprocessing/plant-details/:id', ({ params }) => {
      // Takes the stored plant and adds its weights by town to a copy, so `ulb_ftls` never ends up
      // in `PLANTS`.
      const plant = findPlant(params['id']);
      return [{ ...plant, ulb_ftls: weightsByTown(plant) }];
    })
    .post('admin/app/wasteprocessing/ulbLst', () => TOWNS_WITH_PLANTS)
    .post('admin/app/wasteprocessing/typelist', () => WASTE_TYPES)
    .post('admin/app/wasteprocessing/details', ({ body }) =>
      weightsByDay(body.plnt_id, body.ulb_id, body.wste_typ_id),
    )
    .post('admin/app/wasteprocessing/details/:date', ({ body, params }) => [
      { unprcsd_wt: sumUnprocessedBefore(body.plnt_id, body.ulb_id, params['date']) },
    ])
    .change('admin/app/wasteprocessing', ({ body }) => {
      // These four fields together identify an entry. Sending the same plant, town, waste type and
      // date again replaces the earlier weights instead of counting them twice. The comparison is
      // strict, so ids must have the same type as the stored ones.
      const keys = ['plnt_id', 'ulb_id', 'wste_typ_id', 'date'] as const;
      const index = weightEntries.findIndex((it) => keys.every((key) => it[key] === body[key]));
      // The check matters: `splice(-1, 1)` would delete the last entry when none matches.
      if (index >= 0) weightEntries.splice(index, 1);
      weightEntries.push(body);
    })
    .get('admin/app/wasteprocessing/yearHistory/:id', ({ params }) => weightsByMonth(Number(params['id'])))
    .get('admin/app/wasteprocessings/plantTypLst', () => PLANT_TYPES)
    .get('admin/ulbLst', () => TOWNS)
    .get('admin/ulb/sachivalayam/:ulb_id', ({ params }) => ({
      results: ALL_SECRETARIATS.filter(({ ulb_id }) => ulb_id === Number(params['ulb_id'])),
    }))
    .change('admin/app/wasteprocessing/add-plant', ({ body }) => {
      if (!body.svm_id) throw new Refusal('A plant belongs to a secretariat');
      const type = PLANT_TYPES.find((it) => it.plnt_type_id === body.plnt_type_id)!;
      // Later spreads win, so the type and the first waste type override what the form sent, and
      // the id is assigned here in any case. With 6 plants in the list, the new one gets 307.
      PLANTS.push({ ...body, ...type, ...WASTE_TYPES[0], plnt_id: 301 + PLANTS.length, cnstrctn_in: 0 });
    })
    .change('admin/app/wasteprocessing/update-plant', ({ body, account }) => {
      // Decided by the account's name, before the plant is looked up.
      if (account.name !== 'plant') throw new Refusal('Only its operator may change a plant');
      // The form calls the description `dscn_tx`, the plant `plnt_dscn_tx`. `attachments` is taken
      // out of `changed`, because an empty list in there would overwrite the old photo;
      // `Object.assign` ignores the 0 that the length check then yields.
      const { dscn_tx: plnt_dscn_tx, attachments, ...changed } = body;
      // Without a new photo, the old one stays.
      Object.assign(
        findPlant(body.plnt_id),
        changed,
        { plnt_dscn_tx },
        attachments.length && { attachments },
      );
    });
