import type { Locator, Page } from '@playwright/test';
import type { AccountName } from '../e2e/session.ts';
import { press, takePhoto } from '../e2e/work.ts';
import { day, reverseDate } from '../mock-server/days.ts';
import { expect } from './fuzz-phone.ts';
import type { Phone } from './fuzz-phone.ts';

/* eslint-disable @typescript-eslint/no-explicit-any -- the server's replies have no types here */

/** Sends a request to the server without the app, for example as a colleague. */
export type Ask = (path: string, body?: unknown, by?: AccountName, method?: string) => Promise<any>;

/** What a colleague can do with a record, such as 'deletes it'. */
type Acts = Record<string, (ask: Ask, record: any, text: string) => Promise<unknown>>;

/** How to open, fill in and send one of the app's forms, and how to read what the server has stored. */
export interface TestForm {
  name: string;
  by: AccountName;
  /** finds or creates the record that the form changes; undefined if there is none */
  make?: (ask: Ask, text: string) => Promise<any>;
  open: (phone: Phone, record: any) => Promise<unknown>;
  fill: (page: Page, text: string, record: any) => Promise<unknown>;
  /** lists that may load late or fail, each by a part of its route */
  lists?: string[];
  /** whether to repeat `fill()` each time the form opens */
  isChosen?: true;
  /** whether the form has one draft for all records */
  isOne?: true;
  /** whether the same record can be changed again after a save */
  isChangedAgain?: true;
  /** questions that the user confirms before the form is sent */
  confirms?: RegExp;
  /** name of the button that sends the form */
  send: string;
  /** finds the sign of a successful save, if no message appears */
  proof?: (page: Page) => Locator;
  /** reads the stored rows; a save must add the entered text to exactly one of them */
  rows?: (ask: Ask, record: any) => Promise<object[]>;
  /** reads the record's values as colleagues see them; default: the first of `rows` */
  state?: (ask: Ask, record: any) => Promise<object | undefined>;
  /** ways in which a colleague can change the record */
  changes?: Acts;
  /** ways in which a colleague can close or delete the record */
  ends?: Acts;
  /** returns the texts that the user and a colleague enter. Default: numbers */
  words?: (text: string, other: string) => [mine: string, theirs: string];
  /** finds what the user has entered; default: a text field with the text */
  shown?: (page: Page) => Locator;
  /** something to add and remove again, such as a second owner */
  more?: {
    enter: (page: Page, record: any) => Promise<unknown>;
    takeOut: (page: Page, record: any) => Promise<unknown>;
    /** enters again what drafts lack, such as Aadhaar numbers */
    complete?: (page: Page) => Promise<unknown>;
    isStored: (ask: Ask, record: any) => Promise<boolean>;
  };
}

/** Whether the open form contains what the user has entered. */
export const holds = async ({ shown }: TestForm, page: Page, text: string) =>
  shown
    ? (await shown(page).count()) > 0
    : page.evaluate(
        (text) =>
          [...document.querySelectorAll('input, textarea')].some((it) => 'value' in it && it.value === text),
        text,
      );

const choose = async (page: Page, field: string, option: string) => {
  await page.getByRole('button', { name: new RegExp(`^${field}`) }).click();
  const list = page.locator('app-choices');
  await list.getByRole('button', { name: option, exact: true }).click();
  await expect(list).toHaveCount(0);
};

async function chooseFlat(page: Page, number: string, flat: string) {
  const form = page.locator('app-add-assessment-modal');
  await form.getByLabel('Search Assessments').fill(number);
  await form.getByRole('checkbox', { name: number }).click();
  await form.getByRole('region', { name: number }).getByLabel('Flat No.').fill(flat);
}

const FETCH_FIRST = 'Fetch the owner by the Aadhaar number first.';

async function fetchOwner(page: Page) {
  const owner = page.getByRole('region', { name: 'Owner 2' });
  await owner.getByLabel('Aadhaar Number').fill('999900001111');
  await press(owner, 'Fetch');
  await expect(owner.getByLabel('Owner Name')).toHaveValue('Meena Kumari');
  await expect(page.getByText(FETCH_FIRST)).toHaveCount(0);
}

const TOWN = { svm_id: 501, ulb_id: 51 };
const AT = { lat: 16.506, lng: 80.628 };
const MONITORING = '/app/tabs/tickets/Location-Monitoring';
const TODAY = { iso: day(), date: reverseDate(day()) };

/** Creates a place of work, and returns its task. */
async function newTask(ask: Ask, fnce_nm: string) {
  await ask('wf/add/blckSpts', { fnce_nm, fnce_ctgry_id: 3, images: [], svm_id: 501, ...AT }, 'secretary');
  const groups = await ask('wf/fncs/dtls/3/2');
  const { wflw_id } = groups.flatMap((it: any) => it.details).find((it: any) => it.fnce_nm === fnce_nm);
  return { wflw_id, wflw_nm: fnce_nm, mx_img_ct: 1 };
}

async function runOf(ask: Ask, { wflw_id }: { wflw_id: number }) {
  const groups = await ask(`wf/Ctgry/runs/${TODAY.iso}/3`, undefined, 'secretary');
  return groups.flatMap((it: any) => it.details).find((it: any) => it.wflw_id === wflw_id);
}

async function stagesOf(ask: Ask, task: { wflw_id: number }): Promise<any[]> {
  const { wflw_rn_id } = await runOf(ask, task);
  return wflw_rn_id ? ask(`wf/user/current/workflow-run/${wflw_rn_id}/${TODAY.iso}`) : [];
}

const assignments = async (ask: Ask): Promise<any[]> => (await ask('wf/workflows/category/3')).Assigned;

const sheetOf = (ask: Ask, { wflw_id }: { wflw_id: number }) =>
  ask(`wf/tasks/wtp/${wflw_id}/${TODAY.iso}`) as Promise<any[]>;

const isOperator = ({ prmtr_nm }: any) => prmtr_nm === 'Operator on duty';

const POTHOLE = { rd_id: 301, ...TOWN, pthle_wdth_ct: '1', pthle_dpth_ct: '1' };
const PHOTOS = { lng_vw_img_txt: '/uploads/road.svg', shrt_vw_img_txt: '/uploads/road.svg' };
const potholes = (ask: Ask) => ask('wrkMnt/roads/potholes/list', POTHOLE, 'engineer') as Promise<any[]>;

const outlineAt = ({ lat, lng }: typeof AT) => [
  [lat, lng],
  [lat, lng + 1e-4],
  [lat + 1e-4, lng],
];

async function newProperty(ask: Ask, text: string) {
  const asmnt_nu = text.replace('.', '');
  const [model] = await ask('assessments/details/1001');
  const { hs_nu, adrs_txt, flr_ct, site_extnt_ct, plnth_ara_ct, lat, lng, owners, attachments } = model;
  const record = {
    ...{ asmnt_nu, hs_nu, adrs_txt, flr_ct, site_extnt_ct, plnth_ara_ct, lat, lng, owners, attachments },
    asmnt_usg_id: { asmnt_usg_id: model.asmnt_usg_id, asmnt_usg_nm: model.asmnt_usg_nm },
    asmnt_wrd_id: { wrd_id: model.asmnt_wrd_id },
    asmnt_blck_id: { blck_id: model.asmnt_blck_id },
    asmnt_lclty_id: { lclty_id: model.asmnt_lclty_id },
    asmnt_admn_wrd_id: { wrd_id: model.asmnt_admn_wrd_id, wrd_nu: model.asmnt_admn_wrd_nu },
  };
  await ask('assessments/addassessment', record, 'secretary');
  const all = await ask('assessments/list');
  return all.find((it: any) => it.asmnt_nu === asmnt_nu);
}
const buildingOf = async (ask: Ask, { asmnt_id }: any) =>
  (await ask(`assessments/details/${asmnt_id}`))[0].aprtmnt_id;
const GREEN_PARK = 1001;

const ticketsOf = (type: number) => async (ask: Ask) =>
  (await ask(`admin/app/e-complaints/gettickets/${type}`, { tckt_type_id: type })).flatMap(
    ({ details }: any) => details,
  );

const GRIEVANCE = {
  ...{ tckt_ctgry_id: 101, tkt_srce_id: 1000004, svm_id: 501 },
  ...{ ctzn_nm: 'Padma', addr_tx: 'Weavers Street', lng_dscn_tx: 'Rubbish at the corner' },
};
const newTicket = async (ask: Ask): Promise<number> =>
  (await ask('admin/web/e-complaints/tickets', GRIEVANCE, 'secretary')).insertId;
const ticketOf = async (ask: Ask, id: number) => (await ask(`admin/web/e-complaints/tickets/${id}/2`))[0];
const ticketState = async (ask: Ask, id: number) => {
  const { tckt_sts_nm, prsnt_escln_user } = await ticketOf(ask, id);
  return { status: tckt_sts_nm, escalated: prsnt_escln_user };
};
const historyOf = (ask: Ask, id: number) => ask(`open/grievances/ticket/${id}/history/grouped`);
const openTicket = (phone: Phone, id: number) => phone.visit(`/grievance/details?tckt_id=${id}`);
const closeTicket = (ask: Ask, id: number, cmnt_tx: string) =>
  ask(
    `admin/web/e-complaints/ticket/${id}`,
    { cmnt_tx, selectedReason: 1, attachments: [] },
    'commissioner',
    'PUT',
  );
const reopenTicket = (ask: Ask, id: number, cmnt_tx: string) =>
  ask(`support/grievances/tickets/${id}/comment`, { cmnt_tx, atchmnts: [], r_in: 1 });
const escalateTicket = (ask: Ask, tckt_id: number) =>
  ask('support/ticket/Escalations', { tckt_id, escltnLvl: 3, escltnuser: '22' });

const requests = (ask: Ask) => ask('/ulberp/un-assesed/requests') as Promise<any[]>;

const gatesOf = (ask: Ask, road: any) =>
  ask('wrkMnt/dashboard/crntrddta', road, 'engineer') as Promise<any[]>;
const assessmentsBehind = (ask: Ask, gate: any) =>
  ask('wrkMnt/dashboard/getgtewseasmnt', gate, 'engineer') as Promise<any[]>;
const usedAssessments = new Set<unknown>();
let gateNumber = 100;
async function newGate(ask: Ask, road: any) {
  await ask('wrkMnt/dashboard/addgte', { ...road, newgte: `Gate-${++gateNumber}` }, 'engineer');
  return (await gatesOf(ask, road)).at(-1);
}

const SITES = { wrk_ctgr_id: 1, griddata: 1 };
const sites = (ask: Ask) => ask('kavelocanteen/location/list', SITES, 'engineer') as Promise<any[]>;
const siteNow = async (ask: Ask, { lctn_id }: any) => (await sites(ask)).find((it) => it.lctn_id === lctn_id);

const countsToday = async (ask: Ask) =>
  (await ask('kruv/d2d/svmwasteSegregation', TOWN, 'secretary')).find(
    (it: any) => it.clctn_dt === TODAY.date,
  );
const enterCounts = (ask: Ask, cvrd_hse: number, seg_hse: number) =>
  ask(
    'kruv/d2d/svmaddHouseWstSeg',
    { svm_id: 501, dt: TODAY.iso, tot_hse_ct: 1375, cvrd_hse, seg_hse },
    'secretary',
  );

const waterTests = (ask: Ask) => ask('water-service/getWaterQualityTests') as Promise<any[]>;

const FOOTPATHS = { infra_ctgry_id: 4, svm_id: 501, rd_id: 304 };
const footpaths = (ask: Ask) =>
  ask('wrkMnt/roads/streetlight/details', FOOTPATHS, 'secretary') as Promise<any[]>;
async function newFootpath(ask: Ask, text: string) {
  const strtlnd_mrk_txt = `Stone ${text.replace('.', '')}`;
  await ask('wrkMnt/add/footpaths', { ...FOOTPATHS, strtlnd_mrk_txt }, 'secretary');
  return (await footpaths(ask)).find((it) => it.strtlnd_mrk_txt === strtlnd_mrk_txt);
}
async function openFootpath(phone: Phone, { ftpth_id }: any) {
  const page = await phone.visit('/kostelvimrodi/footpath');
  await page.getByRole('button', { name: 'Lake Road' }).click();
  await page.locator('app-assets button', { hasText: `# ${ftpth_id}` }).click();
  return page;
}

const DOG = { gender_id: 1, attachments: [{ imge_url_tx: '/uploads/dog.svg' }] };
const dogs = (ask: Ask) => ask('anmlbrth/dgdtls/all') as Promise<any[]>;

const TREES = { rd_id: 6101 };

export const FORMS: TestForm[] = [
  {
    name: 'dustbin',
    by: 'secretary',
    open: (phone) => phone.visit('/dustbin/add'),
    async fill(page, text) {
      await page.getByLabel('Location of bin').fill(text);
      for (const view of ['Long', 'Short']) await takePhoto(page, `Photo of the bin (${view} view)`);
    },
    send: 'ADD BIN',
    rows: (ask) => ask('rivo/get-dustbin', TOWN),
  },
  {
    name: 'ticket',
    by: 'secretary',
    async open(phone) {
      const page = await phone.visit('/grievance/Category');
      await page.locator('app-select-category').getByText('Garbage Not Collected').click();
    },
    async fill(page, text) {
      await page.getByLabel('Name', { exact: true }).fill('Padma');
      await page.getByLabel('Address', { exact: true }).fill('14-2, Weavers Street');
      await page.getByLabel('Describe your Request').fill(text);
    },
    lists: ['open/wards', 'support/employee'],
    send: 'Submit',
    rows: ticketsOf(2),
  },
  {
    name: 'service order',
    by: 'secretary',
    async open(phone) {
      await press(await phone.visit('/app/tabs/services'), 'Create');
    },
    async fill(page, text) {
      await page.locator('app-create-ulbservices').getByText('SEPTIC TANK CLEANING').first().click();
      await page.getByLabel('Customer').fill('Anita Joseph');
      await page.getByLabel('Phone No').fill('9000000113');
      await page.getByLabel('Enter Address').fill('4-7, Old Mill Lane');
      await page.getByLabel('Describe your Request').fill(text);
    },
    lists: ['open/ward/sachivalayams'],
    send: 'Submit',
    rows: ticketsOf(3),
  },
  {
    name: 'tank',
    by: 'engineer',
    open: (phone) => phone.visit('/water-service/overhead-tanks/new'),
    async fill(page, text) {
      await page.getByLabel('Name', { exact: true }).fill(text);
      await page.getByLabel('Capacity').fill('40');
      await choose(page, 'Filtration plant', 'Hill Plant');
      await press(page, 'Where I am');
    },
    send: 'Create Overhead Tank',
    rows: (ask) => ask('water-service/getOverheadTanks'),
  },
  {
    name: 'water test',
    isChangedAgain: true,
    by: 'engineer',
    async make(ask) {
      const test = { entityId: 1001, entityType: 'tank', phValue: 7, chlorineValue: 1, ws_dvc_id: 1 };
      const all = { ...test, notes: 'Clear', testDate: new Date().toISOString() };
      const { ws_qlty_rn_id } = await ask('water-service/add/watertest', all, 'engineer');
      return { ...all, id: String(ws_qlty_rn_id) };
    },
    open: (phone, { id }) => phone.visit(`/water-service/water-quality-test/edit/${id}`),
    fill: (page, text) => page.getByLabel('Notes').fill(text),
    lists: ['getDevices'],
    send: 'Update Water Quality Test',
    rows: async (ask, { id }) =>
      (await waterTests(ask))
        .filter((it) => it.id === id)
        .map(({ notes, phValue, chlorineValue }) => ({ notes, phValue, chlorineValue })),
    changes: {
      'writes other notes': (ask, test, notes) =>
        ask('water-service/update/watertest', { ...test, notes }, 'engineer'),
      'measures again': (ask, test) =>
        ask('water-service/update/watertest', { ...test, phValue: 8, chlorineValue: 2 }, 'engineer'),
    },
    ends: { 'deletes it': (ask, { id }) => ask('water-service/delete/watertest', { id }, 'engineer') },
  },
  {
    name: 'property with owners',
    by: 'secretary',
    make: async (ask, text) => (await newProperty(ask, text)).asmnt_id,
    open: (phone, id) => phone.visit(`/assessments/edit/${id}`),
    fill: (page, text) => page.getByLabel('Owner Name').first().fill(text),
    send: 'Update Assessment',
    rows: async (ask, id) => (await ask(`assessments/details/${id}`))[0].owners,
    async state(ask, id) {
      const [{ adrs_txt, owners }] = await ask(`assessments/details/${id}`);
      return { adrs_txt, owner: owners[0].ownr_nm };
    },
    changes: {
      async 'names another owner'(ask, id, ownr_nm) {
        const [{ owners }] = await ask(`assessments/details/${id}`);
        await ask(`assessments/update/${id}`, { owners: [{ ...owners[0], ownr_nm }] }, 'secretary');
      },
      'corrects the address': (ask, id, adrs_txt) =>
        ask(`assessments/update/${id}`, { adrs_txt }, 'secretary'),
    },
    more: {
      async enter(page) {
        await press(page, 'Add Owner');
        await fetchOwner(page);
      },
      async complete(page) {
        if (await page.getByText(FETCH_FIRST).count()) await fetchOwner(page);
      },
      takeOut: (page) => press(page.getByRole('region', { name: 'Owner 2' }), 'Remove'),
      isStored: async (ask, id) => (await ask(`assessments/details/${id}`))[0].owners.length > 1,
    },
  },
  {
    name: 'outline',
    by: 'secretary',
    confirms: /neighbours' boundaries/,
    make: async (_, text) => ({ id: `${4000 + Number(text) * 100}`, lat: Number(text), lng: AT.lng }),
    open: (phone, { id, lat, lng }) =>
      phone.visit(`/assessments/boundary-drawing?apartmentId=${id}&lat=${lat}&lng=${lng}`),
    async fill(page) {
      await press(page, 'Draw Boundary');
      const map = page.locator('app-boundary-drawing').getByRole('region', { name: 'Map' });
      for (const [x, y] of [
        [120, 60],
        [200, 60],
        [200, 140],
        [120, 140],
      ])
        await map.click({ position: { x, y } });
    },
    lists: ['nearby-polygons'],
    send: 'Save',
    rows: async (ask, { id }) =>
      (await ask(`assessments/${id}/boundary`)).map((it: any) => ({
        outline: `${JSON.parse(it.bndry_jsn).length} corners`,
      })),
    words: () => ['4 corners', '3 corners'],
    changes: {
      async 'draws it'(ask, { id, lat, lng }) {
        const [known] = await ask(`assessments/${id}/boundary`);
        const boundary_coordinates = outlineAt({ lat, lng });
        const record = { elmnt_id: known?.elmnt_id, aprtmnt_id: id, boundary_coordinates };
        await ask('assessments/boundary', record, 'secretary');
      },
    },
    shown: (page) => page.getByText(/^[\d.]+ m$/).nth(3),
  },
  {
    name: 'task stage',
    by: 'secretary',
    make: newTask,
    open: (phone, wf) => phone.visit(`${MONITORING}/sanitary/workRun`, { wf, date: TODAY.date }),
    async fill(page, text) {
      await takePhoto(page);
      await page.getByLabel('Comments').fill(text);
    },
    lists: ['wf/stages'],
    send: 'Save',
    proof: (page) => page.getByRole('button', { name: 'Whole place Saved' }),
    rows: async (ask, task) => (await stagesOf(ask, task)).flatMap(({ notes }) => notes ?? []),
  },
  {
    name: 'readings of a plant',
    by: 'secretary',
    make: newTask,
    open: (phone, wf) => phone.visit(`${MONITORING}/category/wtp`, { wf, date: TODAY.date }),
    fill: (page, text) => page.getByLabel('Operator on duty').fill(text),
    confirms: /^Some hours are empty/,
    send: 'Submit',
    rows: async (ask, task) =>
      (await sheetOf(ask, task))
        .flatMap(({ parameters }) => parameters)
        .filter(isOperator)
        .map(({ valve }) => ({ valve })),
    changes: {
      async 'enters it'(ask, task, text) {
        const { wflw_rn_id } = await runOf(ask, task);
        const sheet = await sheetOf(ask, task);
        for (const group of sheet) {
          Object.assign(group, { wflw_rn_id, wflw_id: task.wflw_id, date: TODAY.iso });
          for (const line of group.parameters.filter(isOperator)) line.valve = text;
        }
        await ask('wf/wtp/submit', sheet, 'secretary');
      },
    },
  },
  {
    name: 'weights of a plant',
    isChangedAgain: true,
    by: 'plant',
    async make(ask, plnt_nm) {
      const plant = { plnt_nm, plnt_type_id: 1, ...TOWN };
      await ask('admin/app/wasteprocessing/add-plant', plant, 'state');
      const all = await ask('admin/app/wasteprocessing/plants/list');
      return all.find((it: any) => it.plnt_nm === plnt_nm);
    },
    async open(phone, plant) {
      const page = await phone.visit('/wastemanagment/plant-home', plant);
      await page.getByRole('button', { name: /update today's data$/ }).click();
      await page.locator('app-weighing').getByText('Nandipura', { exact: true }).click();
    },
    async fill(page, text) {
      await page.getByLabel('Collected Today').fill(text);
      await page.getByLabel('Processed').fill('1');
    },
    lists: ['wasteprocessing/details'],
    send: 'SUBMIT',
    async rows(ask, { plnt_id }) {
      const [{ gnrtd_wt, prcsd_wt }] = await ask('admin/app/wasteprocessing/details', {
        plnt_id,
        ulb_id: 51,
      });
      return [{ gnrtd_wt, prcsd_wt }];
    },
    changes: {
      'enters them': (ask, { plnt_id, wste_typ_id }, text) =>
        ask(
          'admin/app/wasteprocessing',
          { plnt_id, wste_typ_id, ulb_id: 51, date: TODAY.iso, gnrtd_wt: Number(text), prcsd_wt: 2 },
          'plant',
        ),
    },
  },
  {
    name: 'assignment',
    by: 'commissioner',
    async make(ask, text) {
      const { wflw_id } = await newTask(ask, text);
      return (await assignments(ask)).find((it) => it.wflw_id === wflw_id);
    },
    open: (phone, data) => phone.visit(`${MONITORING}/sanitary/AssignPage`, { data, edit_in: 1, kind: 3 }),
    async fill(page) {
      await press(page, 'Edit');
      await choose(page, 'Assign To', 'Imran Basha');
    },
    lists: ['wf/workflows/schedule'],
    send: 'update',
    rows: async (ask, task) => (await assignments(ask)).filter(({ wflw_id }) => wflw_id === task.wflw_id),
    words: () => ['Imran Basha', 'Nagamani K.'],
    shown: (page) => page.getByRole('button', { name: /^Assign To.*Imran Basha/ }),
    changes: {
      'assigns somebody else': (ask, { wflw_id }) =>
        ask('wf/workflows/update/employes', { data: { wflw_id }, selctdEmply: { usr_id: 302 } }),
    },
  },
  {
    name: 'pothole',
    isChangedAgain: true,
    by: 'engineer',
    async make(ask, text) {
      const pthle_lngth_ct = text.replace('.', '');
      await ask('admin/app/addpothole', { ...POTHOLE, ...PHOTOS, ...AT, pthle_lngth_ct }, 'engineer');
      return (await potholes(ask)).find((it) => it.pthle_lngth_ct === pthle_lngth_ct);
    },
    async open(phone, { pthle_lngth_ct }) {
      const page = await phone.visit('/potholes/addpotholes', {
        ...POTHOLE,
        rd_nm: 'Market Street',
        wrk_aprvd_in: 0,
      });
      const edit = page.getByRole('button', { name: 'Edit', exact: true });
      if (!(await edit.count())) await page.getByText(`Length : ${pthle_lngth_ct}m`).click();
      await edit.click();
    },
    fill: (page, text) => page.getByLabel('Depth').fill(text),
    lists: ['Allroads'],
    send: 'Save',
    rows: async (ask, { pthle_id }) =>
      (await potholes(ask))
        .filter((it) => it.pthle_id === pthle_id)
        .map(({ pthle_dpth_ct }) => ({ pthle_dpth_ct })),
    changes: {
      'measures the depth': (ask, { pthle_id }, pthle_dpth_ct) =>
        ask('admin/app/Updatepothole', { pthle_id, pthle_dpth_ct }, 'engineer'),
    },
    ends: {
      'deletes it': (ask, { pthle_id }) =>
        ask(`admin/app/delete/potholes/${pthle_id}`, undefined, 'engineer'),
    },
  },
  {
    name: 'closing of a ticket',
    by: 'commissioner',
    make: newTicket,
    async open(phone, id) {
      await press(await openTicket(phone, id), 'Close Ticket');
    },
    fill: (page, text) => page.getByRole('textbox', { name: 'Enter remarks...' }).fill(text),
    lists: ['closure-reasons'],
    send: 'Update',
    rows: historyOf,
    state: ticketState,
    changes: { 'escalates it': escalateTicket },
    ends: { 'closes it': closeTicket },
  },
  {
    name: 'reopening of a ticket',
    by: 'commissioner',
    async make(ask) {
      const id = await newTicket(ask);
      await closeTicket(ask, id, 'Swept');
      return id;
    },
    async open(phone, id) {
      await press(await openTicket(phone, id), 'Reopen');
    },
    fill: (page, text) => page.getByLabel('Your Comment').fill(text),
    send: 'Submit',
    rows: historyOf,
    state: ticketState,
    ends: {
      async 'reopens and escalates it'(ask, id, text) {
        await reopenTicket(ask, id, text);
        await escalateTicket(ask, id);
      },
    },
  },
  {
    name: 'escalation of a ticket',
    by: 'commissioner',
    make: newTicket,
    async open(phone, id) {
      await press(await openTicket(phone, id), 'Escalate');
    },
    fill: (page, text) => page.getByRole('radio', { name: text }).click(),
    send: 'save',
    rows: async (ask, id) => [await ticketState(ask, id)],
    words: () => ['Farid Khan', 'Thomas Raj'],
    shown: (page) => page.getByRole('radio', { name: 'Farid Khan', checked: true }),
    changes: { 'escalates it to somebody else': escalateTicket },
    ends: { 'closes it': closeTicket },
  },
  {
    name: 'closing of a request',
    by: 'secretary',
    async make(ask) {
      const request = { ownr_nm: 'Venkat Rao', bldng_flr_ct: 2, ...TOWN };
      return (await ask('ulberp/un-assesed/requests', request, 'secretary')).insertId;
    },
    async open(phone, id) {
      const page = await phone.visit('/planning/unassessed');
      await page.getByRole('button', { name: new RegExp(`^\\d+${id}`) }).click();
    },
    async fill(page, text) {
      await page.getByLabel('Assessment Number').fill('1050101000');
      await page.getByLabel('Close Remarks').fill(text);
    },
    send: 'Save',
    async state(ask, id) {
      const { undr_asmnt_sts_nm } = (await requests(ask)).find(({ asmnt_chnge_ky }) => asmnt_chnge_ky === id);
      return { undr_asmnt_sts_nm };
    },
    ends: {
      'closes it': (ask, asmnt_chnge_ky, clse_nte_tx) =>
        ask('/ulberp/un-assesed/requests/close', { asmnt_chnge_ky, asmnt_id: '1050101001', clse_nte_tx }),
    },
  },
  {
    name: 'flat of a building',
    by: 'secretary',
    isOne: true,
    async make(ask, text) {
      const [flat, other] = [await newProperty(ask, `7${text}`), await newProperty(ask, `8${text}`)];
      return { ...flat, text: text.replace('.', ''), other };
    },
    async open(phone) {
      const page = await phone.visit('/assessments/apartments');
      await page.getByRole('button', { name: /^Green Park/ }).click();
      await press(page, 'Link Existing Assessments');
    },
    fill: (page, text, flat) => chooseFlat(page, flat.asmnt_nu, text),
    send: 'Link Assessments',
    rows: async (ask, flat) => ((await buildingOf(ask, flat)) === GREEN_PARK ? [{ text: flat.text }] : []),
    words: (text, other) => [text.replace('.', ''), other],
    state: async (ask, flat) => ({ building: await buildingOf(ask, flat) }),
    changes: {
      'links it to another building': (ask, { asmnt_id }) =>
        ask('assessments/apartments/link/assessments', {
          apartment_id: GREEN_PARK + 1,
          assessments: [{ assessment_id: asmnt_id }],
        }),
    },
    more: {
      enter: (page, { other }) => chooseFlat(page, other.asmnt_nu, '99'),
      takeOut: (page, { other }) => press(page.getByRole('region', { name: other.asmnt_nu }), 'Remove'),
      isStored: async (ask, { other }) => (await buildingOf(ask, other)) === GREEN_PARK,
    },
  },
  {
    name: 'assessment behind a gate',
    by: 'engineer',
    async make(ask, text) {
      const roads = await ask('wrkMnt/dashboard/roadwsegtedta', { svm_id: 501 }, 'engineer');
      for (const road of roads) {
        const all = await ask('wrkMnt/dashboard/getasmntforslctdrd', road, 'engineer');
        const free = all.find(({ asmnt_id }: any) => !usedAssessments.has(asmnt_id));
        usedAssessments.add(free?.asmnt_id);
        if (free) return { ...free, road, text, gate: await newGate(ask, road) };
      }
    },
    async open(phone, { road, gate }) {
      const page = await phone.visit('/roadgatemapping');
      await page.locator('app-road-gate-mapping button.app-row', { hasText: road.rd_nm }).click();
      await page.locator('app-gates button.app-row', { hasText: gate.gate_nm }).click();
      await press(page, 'Add Assesments');
    },
    isChosen: true,
    fill: (page, _, { asmnt_nu }) =>
      page
        .locator('app-choices')
        .getByRole('button', { name: `${asmnt_nu}` })
        .click(),
    lists: ['getgtewseasmnt'],
    send: 'Submit',
    confirms: /^Do you want to|^Confirm/,
    rows: async (ask, { asmnt_id, gate, text }) =>
      (await assessmentsBehind(ask, gate)).filter((it) => it.asmnt_id === asmnt_id).map(() => ({ text })),
    state: async (ask, { road, gate }) =>
      (await gatesOf(ask, road))
        .filter(({ gate_id }) => gate_id === gate.gate_id)
        .map(({ gate_nm }) => ({ gate_nm }))[0],
    ends: { 'removes the gate': (ask, { gate }) => ask('wrkMnt/dashboard/rmvgte', gate, 'engineer') },
  },
  {
    name: 'next stage of a canteen',
    by: 'engineer',
    make: async (ask) => (await sites(ask)).find(({ frd_in, svm_id }) => frd_in && svm_id === 501),
    async open(phone, { lctn_nm }) {
      const page = await phone.visit('/app/tabs/kavelo-canteen');
      const site = page.getByRole('button', { name: lctn_nm, exact: true });
      if ((await site.getAttribute('aria-expanded')) !== 'true') await site.click();
      await press(page, 'Forward to next stage');
    },
    isChosen: true,
    fill: async () => undefined,
    send: 'Forward',
    state: async (ask, site) => ({ stage: (await siteNow(ask, site)).sts_nm }),
    ends: {
      'forwards it': (ask, { lctn_wrk_ctgry_id, wrk_sts_id }) =>
        ask(
          'kavelocanteen/location/forward/stage',
          { wrk_ctgr_id: 1, lctn_wrk_ctgry_id, wrk_sts_id, frwd_ts: TODAY.iso },
          'engineer',
        ),
    },
  },
  {
    name: "a day's counts",
    isChangedAgain: true,
    by: 'secretary',
    async make(ask) {
      if (await countsToday(ask)) return undefined;
      await enterCounts(ask, 50, 40);
      return { isToday: true };
    },
    async open(phone) {
      await press(await phone.visit('/app/tabs/d2dcollections/svmhsehldWstSgrtn'), 'Add');
    },
    async fill(page, text) {
      await page.getByRole('textbox', { name: 'Waste Colleted Houses' }).fill(text);
      await page.getByRole('textbox', { name: 'Waste Segregated Houses' }).fill('40');
    },
    send: 'Submit',
    async rows(ask) {
      const { clctd_hshlds_ct: collected, sgrtd_hshlds_ct: segregated } = await countsToday(ask);
      return [{ collected, segregated }];
    },
    words: (text, other) => [`7${text.slice(-2)}`, `8${other.slice(-2)}`],
    changes: {
      'counts the collected ones': (ask, _, text) => enterCounts(ask, Number(text), 40),
      'counts the segregated ones': (ask) => enterCounts(ask, 50, 45),
    },
  },
  {
    name: 'report on a bin',
    by: 'secretary',
    async make(ask, bn_lctn) {
      const photos = { lng_view: '/uploads/bin.svg', shrt_view: '/uploads/bin.svg' };
      await ask('rivo/add-dustbin', { bn_lctn, ...photos, ...TOWN }, 'secretary');
      return (await ask('rivo/get-dustbin', TOWN)).find(({ lctn_nm }: any) => lctn_nm === bn_lctn);
    },
    open: (phone, bin) => phone.visit('/dustbin/details', bin),
    isChosen: true,
    fill: (page) => page.getByRole('group', { name: 'Bin Removed' }).getByText('No', { exact: true }).click(),
    lists: ['get-dstbn-hstry'],
    send: 'Submit',
    rows: (ask, { dstn_lctn_id }) => ask(`rivo/get-dstbn-hstry/${dstn_lctn_id}`),
  },
  {
    name: 'comment on a ticket',
    by: 'commissioner',
    make: newTicket,
    open: openTicket,
    fill: (page, text) => page.getByLabel('Comment', { exact: true }).fill(text),
    lists: ['open/grievances/ticket'],
    send: 'Send',
    rows: historyOf,
  },
  {
    name: 'inspection of a ticket',
    by: 'commissioner',
    make: newTicket,
    async open(phone, id) {
      await press(await openTicket(phone, id), 'Inspection');
    },
    fill: (page, text) => page.getByLabel('Enter comment here').fill(text),
    send: 'Save',
    rows: historyOf,
  },
  {
    name: 'profile',
    isChangedAgain: true,
    by: 'secretary',
    async make(ask) {
      const [me] = await ask('admin/web/user/profile', undefined, 'secretary');
      return me.eml_tx.startsWith('secretary') ? me : undefined;
    },
    async open(phone) {
      await press(await phone.visit('/app/tabs/profile'), 'Edit Profile');
    },
    fill: (page, text) => page.getByLabel('Email (Optional)').fill(text),
    send: 'UPDATE PROFILE',
    rows: (ask) => ask('admin/web/user/profile', undefined, 'secretary'),
    words: (text, other) => [`a${text}@town.example`, `b${other}@town.example`],
  },
  {
    name: 'apartment',
    by: 'secretary',
    async open(phone) {
      await press(await phone.visit('/apartments/list'), 'Add');
    },
    async fill(page, text) {
      await choose(page, 'Select Cluster', 'Canal Side');
      const values = {
        'Apartment Name': text,
        'No.of Floors': '3',
        'No.of Flats': '12',
        'ZELT tag ID': '48',
      };
      for (const [name, value] of Object.entries(values))
        await page.getByRole('textbox', { name }).fill(value);
    },
    lists: ['zelt/apartments'],
    send: 'Submit',
    rows: (ask) => ask('/zelt/apartments/501'),
  },
  {
    name: 'footpath',
    by: 'secretary',
    make: newFootpath,
    async open(phone, footpath) {
      await press(await openFootpath(phone, footpath), 'Edit');
    },
    fill: (page, text) => page.getByLabel('Footpath Width').fill(text),
    send: 'Save',
    rows: async (ask, { ftpth_id }) =>
      (await footpaths(ask))
        .filter((it) => it.ftpth_id === ftpth_id)
        .map(({ ftpht_wdth_ct }) => ({ ftpht_wdth_ct })),
    ends: {
      'deletes it': (ask, { ftpth_id }) => ask('wrkMnt/delete/footpaths', { ftpth_id }, 'secretary'),
    },
  },
  {
    name: 'repair of a footpath',
    by: 'secretary',
    make: newFootpath,
    async open(phone, footpath) {
      await press(await openFootpath(phone, footpath), 'Raise work request');
    },
    fill: (page, text) => page.getByLabel('Description').fill(text),
    lists: ['infra/work'],
    send: 'Save',
    async rows(ask, { ftpth_id }) {
      const { wrk_id } = (await footpaths(ask)).find((it) => it.ftpth_id === ftpth_id);
      return wrk_id ? ask('wrkMnt/work/stage/history', { wrk_id }) : [];
    },
  },
  {
    name: 'dog',
    by: 'secretary',
    open: (phone) => phone.visit('/dog-birth-control/add-dogs'),
    async fill(page, text) {
      await page.getByLabel('Enter Tag Number').fill(text);
      await page.getByText('Female', { exact: true }).click();
      await takePhoto(page);
    },
    send: 'Submit',
    rows: dogs,
  },
  {
    name: 'kennel of a dog',
    by: 'secretary',
    async make(ask, serial_no) {
      await ask('anmlbrth/add-anml', { ...DOG, serial_no }, 'secretary');
      return (await dogs(ask)).find(({ dg_no }) => dg_no === serial_no);
    },
    async open(phone, { dg_id }) {
      await press(await phone.visit('/dog-birth-control/dbc-smry', { dogId: dg_id }), 'Upload kennel Image');
    },
    fill: (page) => takePhoto(page, 'Upload kennel Image'),
    send: 'Submit Kennel Image',
    rows: async (ask, { dg_id }) =>
      (await ask(`anmlbrth/getdgdtls/${dg_id}`)).map(({ knl_sts }: any) => ({ knl_sts })),
    words: () => ['completed', 'pending'],
    shown: (page) => page.locator('app-record-form app-photo-preview'),
  },
  {
    name: 'comment on trees',
    by: 'secretary',
    async open(phone) {
      const page = await phone.visit('/green-coverage');
      await page.getByRole('button', { name: /^Lake Road/ }).click();
      // The app may ask whether the last comment is saved already.
      await phone.talk();
      await press(page, 'Add Comment');
    },
    fill: (page, text) => page.getByLabel('Comment', { exact: true }).fill(text),
    lists: ['trees/list'],
    send: 'Submit',
    rows: (ask) => ask('rivo/comments/list', TREES),
  },
  {
    name: 'field visit',
    by: 'commissioner',
    open: (phone) => phone.visit('/app/tabs/commisioners/field/visit'),
    async fill(page, text) {
      await takePhoto(page);
      await page.getByLabel('Comments').fill(text);
    },
    send: 'Submit Visit',
    rows: (ask) => ask('CmsnrVst/cmsnr-fld-vst/get-fld-vst'),
  },
  {
    name: 'days of absence',
    by: 'commissioner',
    async open(phone) {
      await press(await phone.visit('/app/tabs/commisioners/field/visit'), 'Mark as Unavailable');
    },
    fill: (page, text) => page.getByLabel('Reason').fill(text),
    lists: ['get-unavble-vst'],
    send: 'Submit',
    rows: (ask) => ask('CmsnrVst/get-unavble-vst'),
  },
  {
    name: 'feedback',
    by: 'secretary',
    async make(ask) {
      const id = await newTicket(ask);
      await closeTicket(ask, id, 'Swept');
      return { tckt_id: id, tckt_sts_nm: 'Closed' };
    },
    open: (phone, session) =>
      phone.visit('/app/tabs/feedback/questions', {
        session,
        category: { tckt_ctgry_id: 101, tckt_ctgry_nm: 'Garbage Not Collected' },
      }),
    async fill(page, text) {
      await page.getByRole('radio', { name: 'Yes' }).click();
      await page.getByLabel('After how many days').fill('2');
      await page.getByLabel('What did you pay').fill('812.5');
      await page.getByLabel('Who came?').fill('Two men');
      await page.getByLabel('మీ అభిప్రాయం').fill('Quick');
      await page.getByRole('radio', { name: '4 stars' }).press('ArrowRight');
      await page.getByLabel('Your Comment').fill(text);
    },
    send: 'Submit',
    rows: async (ask, { tckt_id }) =>
      (await ask(`ctpt/feedback/details/${tckt_id}`)).flatMap(({ qstn }: any) => qstn),
  },
];
