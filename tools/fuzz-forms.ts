import type { Locator, Page } from '@playwright/test';
import type { AccountName } from '../e2e/session.ts';
import { press, takePhoto } from '../e2e/work.ts';
import { day, reverseDate } from '../mock-server/days.ts';
import { expect } from './fuzz-phone.ts';
import type { Phone } from './fuzz-phone.ts';

/* eslint-disable @typescript-eslint/no-explicit-any -- the server's replies have no types here */

/** Sends a request to the server without the app, for example as a colleague. */
export type CallServer = (
  path: string,
  body?: unknown,
  account?: AccountName,
  method?: string,
) => Promise<any>;

/** What a colleague can do with a record, such as 'deletes it'. */
type ColleagueActions = Record<
  string,
  (callServer: CallServer, record: any, text: string) => Promise<unknown>
>;

/** How to open, fill in and send one of the app's forms, and how to read what the server has stored. */
export interface TestForm {
  name: string;
  account: AccountName;
  /** finds or creates the record that the form changes; undefined if there is none */
  prepareRecord?: (callServer: CallServer, text: string) => Promise<any>;
  open: (phone: Phone, record: any) => Promise<unknown>;
  fill: (page: Page, text: string, record: any) => Promise<unknown>;
  /** lists that may load late or fail, each by a part of its route */
  listRoutes?: string[];
  /** whether to repeat `fill()` each time the form opens */
  needsRefill?: true;
  /** whether the form has one draft for all records */
  hasSingleDraft?: true;
  /** whether the same record can be changed again after a save */
  canChangeAgain?: true;
  /** questions that the user confirms before the form is sent */
  expectedQuestions?: RegExp;
  /** name of the button that sends the form */
  sendButton: string;
  /** finds the sign of a successful save, if no message appears */
  findSaveConfirmation?: (page: Page) => Locator;
  /** reads the stored rows; a save must add the entered text to exactly one of them */
  readRows?: (callServer: CallServer, record: any) => Promise<object[]>;
  /** reads the record's values as colleagues see them; default: the first of `readRows()` */
  readState?: (callServer: CallServer, record: any) => Promise<object | undefined>;
  /** ways in which a colleague can change the record */
  colleagueChanges?: ColleagueActions;
  /** ways in which a colleague can close or delete the record */
  colleagueClosings?: ColleagueActions;
  /** returns the texts that the user and a colleague enter. Default: numbers */
  createTexts?: (text: string, other: string) => [userText: string, colleagueText: string];
  /** finds what the user has entered; default: a text field with the text */
  findEnteredText?: (page: Page) => Locator;
  /** something to add and remove again, such as a second owner */
  extraInput?: {
    add: (page: Page, record: any) => Promise<unknown>;
    remove: (page: Page, record: any) => Promise<unknown>;
    /** enters again what drafts lack, such as Aadhaar numbers */
    refill?: (page: Page) => Promise<unknown>;
    isStored: (callServer: CallServer, record: any) => Promise<boolean>;
  };
}

/** Whether the open form contains what the user has entered. */
export const formContains = async ({ findEnteredText }: TestForm, page: Page, text: string) =>
  findEnteredText
    ? (await findEnteredText(page).count()) > 0
    : page.evaluate(
        (text) =>
          [...document.querySelectorAll('input, textarea')].some((it) => 'value' in it && it.value === text),
        text,
      );

const selectOption = async (page: Page, field: string, option: string) => {
  await page.getByRole('button', { name: new RegExp(`^${field}`) }).click();
  const list = page.locator('app-choices');
  await list.getByRole('button', { name: option, exact: true }).click();
  await expect(list).toHaveCount(0);
};

async function selectFlat(page: Page, number: string, flat: string) {
  const form = page.locator('app-add-assessment-modal');
  await form.getByLabel('Search Assessments').fill(number);
  await form.getByRole('checkbox', { name: number }).click();
  await form.getByRole('region', { name: number }).getByLabel('Flat No.').fill(flat);
}

const FETCH_OWNER_HINT = 'Fetch the owner by the Aadhaar number first.';

async function fetchOwner(page: Page) {
  const owner = page.getByRole('region', { name: 'Owner 2' });
  await owner.getByLabel('Aadhaar Number').fill('999900001111');
  await press(owner, 'Fetch');
  await expect(owner.getByLabel('Owner Name')).toHaveValue('Meena Kumari');
  await expect(page.getByText(FETCH_OWNER_HINT)).toHaveCount(0);
}

const TOWN = { svm_id: 501, ulb_id: 51 };
const POINT = { lat: 16.506, lng: 80.628 };
const MONITORING_ADDRESS = '/app/tabs/tickets/Location-Monitoring';
const TODAY = { iso: day(), date: reverseDate(day()) };

/** Creates a place of work, and returns its task. */
async function createTask(callServer: CallServer, fnce_nm: string) {
  await callServer(
    'wf/add/blckSpts',
    { fnce_nm, fnce_ctgry_id: 3, images: [], svm_id: 501, ...POINT },
    'secretary',
  );
  const groups = await callServer('wf/fncs/dtls/3/2');
  const { wflw_id } = groups.flatMap((it: any) => it.details).find((it: any) => it.fnce_nm === fnce_nm);
  return { wflw_id, wflw_nm: fnce_nm, mx_img_ct: 1 };
}

async function readRun(callServer: CallServer, { wflw_id }: { wflw_id: number }) {
  const groups = await callServer(`wf/Ctgry/runs/${TODAY.iso}/3`, undefined, 'secretary');
  return groups.flatMap((it: any) => it.details).find((it: any) => it.wflw_id === wflw_id);
}

async function readStages(callServer: CallServer, task: { wflw_id: number }): Promise<any[]> {
  const { wflw_rn_id } = await readRun(callServer, task);
  return wflw_rn_id ? callServer(`wf/user/current/workflow-run/${wflw_rn_id}/${TODAY.iso}`) : [];
}

const readAssignments = async (callServer: CallServer): Promise<any[]> =>
  (await callServer('wf/workflows/category/3')).Assigned;

const readParameterGroups = (callServer: CallServer, { wflw_id }: { wflw_id: number }) =>
  callServer(`wf/tasks/wtp/${wflw_id}/${TODAY.iso}`) as Promise<any[]>;

const isOperatorParameter = ({ prmtr_nm }: any) => prmtr_nm === 'Operator on duty';

const POTHOLE = { rd_id: 301, ...TOWN, pthle_wdth_ct: '1', pthle_dpth_ct: '1' };
const PHOTOS = { lng_vw_img_txt: '/uploads/road.svg', shrt_vw_img_txt: '/uploads/road.svg' };
const readPotholes = (callServer: CallServer) =>
  callServer('wrkMnt/roads/potholes/list', POTHOLE, 'engineer') as Promise<any[]>;

const outlineAt = ({ lat, lng }: typeof POINT) => [
  [lat, lng],
  [lat, lng + 1e-4],
  [lat + 1e-4, lng],
];

async function createProperty(callServer: CallServer, text: string) {
  const asmnt_nu = text.replace('.', '');
  const [model] = await callServer('assessments/details/1001');
  const { hs_nu, adrs_txt, flr_ct, site_extnt_ct, plnth_ara_ct, lat, lng, owners, attachments } = model;
  const record = {
    ...{ asmnt_nu, hs_nu, adrs_txt, flr_ct, site_extnt_ct, plnth_ara_ct, lat, lng, owners, attachments },
    asmnt_usg_id: { asmnt_usg_id: model.asmnt_usg_id, asmnt_usg_nm: model.asmnt_usg_nm },
    asmnt_wrd_id: { wrd_id: model.asmnt_wrd_id },
    asmnt_blck_id: { blck_id: model.asmnt_blck_id },
    asmnt_lclty_id: { lclty_id: model.asmnt_lclty_id },
    asmnt_admn_wrd_id: { wrd_id: model.asmnt_admn_wrd_id, wrd_nu: model.asmnt_admn_wrd_nu },
  };
  await callServer('assessments/addassessment', record, 'secretary');
  const all = await callServer('assessments/list');
  return all.find((it: any) => it.asmnt_nu === asmnt_nu);
}
const readBuildingId = async (callServer: CallServer, { asmnt_id }: any) =>
  (await callServer(`assessments/details/${asmnt_id}`))[0].aprtmnt_id;
const GREEN_PARK_ID = 1001;

const createTicketReader = (type: number) => async (callServer: CallServer) =>
  (await callServer(`admin/app/e-complaints/gettickets/${type}`, { tckt_type_id: type })).flatMap(
    ({ details }: any) => details,
  );

const GRIEVANCE = {
  ...{ tckt_ctgry_id: 101, tkt_srce_id: 1000004, svm_id: 501 },
  ...{ ctzn_nm: 'Padma', addr_tx: 'Weavers Street', lng_dscn_tx: 'Rubbish at the corner' },
};
const createTicket = async (callServer: CallServer): Promise<number> =>
  (await callServer('admin/web/e-complaints/tickets', GRIEVANCE, 'secretary')).insertId;
const readTicket = async (callServer: CallServer, id: number) =>
  (await callServer(`admin/web/e-complaints/tickets/${id}/2`))[0];
const readTicketState = async (callServer: CallServer, id: number) => {
  const { tckt_sts_nm, prsnt_escln_user } = await readTicket(callServer, id);
  return { status: tckt_sts_nm, escalated: prsnt_escln_user };
};
const readHistory = (callServer: CallServer, id: number) =>
  callServer(`open/grievances/ticket/${id}/history/grouped`);
const openTicket = (phone: Phone, id: number) => phone.visit(`/grievance/details?tckt_id=${id}`);
const closeTicket = (callServer: CallServer, id: number, cmnt_tx: string) =>
  callServer(
    `admin/web/e-complaints/ticket/${id}`,
    { cmnt_tx, selectedReason: 1, attachments: [] },
    'commissioner',
    'PUT',
  );
const reopenTicket = (callServer: CallServer, id: number, cmnt_tx: string) =>
  callServer(`support/grievances/tickets/${id}/comment`, { cmnt_tx, atchmnts: [], r_in: 1 });
const escalateTicket = (callServer: CallServer, tckt_id: number) =>
  callServer('support/ticket/Escalations', { tckt_id, escltnLvl: 3, escltnuser: '22' });

const readRequests = (callServer: CallServer) => callServer('/ulberp/un-assesed/requests') as Promise<any[]>;

const readGates = (callServer: CallServer, road: any) =>
  callServer('wrkMnt/dashboard/crntrddta', road, 'engineer') as Promise<any[]>;
const readGateAssessments = (callServer: CallServer, gate: any) =>
  callServer('wrkMnt/dashboard/getgtewseasmnt', gate, 'engineer') as Promise<any[]>;
const usedAssessmentIds = new Set<unknown>();
let lastGateNumber = 100;
async function createGate(callServer: CallServer, road: any) {
  await callServer('wrkMnt/dashboard/addgte', { ...road, newgte: `Gate-${++lastGateNumber}` }, 'engineer');
  return (await readGates(callServer, road)).at(-1);
}

const SITES_QUERY = { wrk_ctgr_id: 1, griddata: 1 };
const readSites = (callServer: CallServer) =>
  callServer('kavelocanteen/location/list', SITES_QUERY, 'engineer') as Promise<any[]>;
const readSite = async (callServer: CallServer, { lctn_id }: any) =>
  (await readSites(callServer)).find((it) => it.lctn_id === lctn_id);

const readTodaysCounts = async (callServer: CallServer) =>
  (await callServer('kruv/d2d/svmwasteSegregation', TOWN, 'secretary')).find(
    (it: any) => it.clctn_dt === TODAY.date,
  );
const saveCounts = (callServer: CallServer, cvrd_hse: number, seg_hse: number) =>
  callServer(
    'kruv/d2d/svmaddHouseWstSeg',
    { svm_id: 501, dt: TODAY.iso, tot_hse_ct: 1375, cvrd_hse, seg_hse },
    'secretary',
  );

const readWaterTests = (callServer: CallServer) =>
  callServer('water-service/getWaterQualityTests') as Promise<any[]>;

const FOOTPATHS_QUERY = { infra_ctgry_id: 4, svm_id: 501, rd_id: 304 };
const readFootpaths = (callServer: CallServer) =>
  callServer('wrkMnt/roads/streetlight/details', FOOTPATHS_QUERY, 'secretary') as Promise<any[]>;
async function createFootpath(callServer: CallServer, text: string) {
  const strtlnd_mrk_txt = `Stone ${text.replace('.', '')}`;
  await callServer('wrkMnt/add/footpaths', { ...FOOTPATHS_QUERY, strtlnd_mrk_txt }, 'secretary');
  return (await readFootpaths(callServer)).find((it) => it.strtlnd_mrk_txt === strtlnd_mrk_txt);
}
async function openFootpath(phone: Phone, { ftpth_id }: any) {
  const page = await phone.visit('/kostelvimrodi/footpath');
  await page.getByRole('button', { name: 'Lake Road' }).click();
  await page.locator('app-assets button', { hasText: `# ${ftpth_id}` }).click();
  return page;
}

const DOG = { gender_id: 1, attachments: [{ imge_url_tx: '/uploads/dog.svg' }] };
const readDogs = (callServer: CallServer) => callServer('anmlbrth/dgdtls/all') as Promise<any[]>;

const TREES_QUERY = { rd_id: 6101 };

export const FORMS: TestForm[] = [
  {
    name: 'dustbin',
    account: 'secretary',
    open: (phone) => phone.visit('/dustbin/add'),
    async fill(page, text) {
      await page.getByLabel('Location of bin').fill(text);
      for (const view of ['Long', 'Short']) await takePhoto(page, `Photo of the bin (${view} view)`);
    },
    sendButton: 'ADD BIN',
    readRows: (callServer) => callServer('rivo/get-dustbin', TOWN),
  },
  {
    name: 'ticket',
    account: 'secretary',
    async open(phone) {
      const page = await phone.visit('/grievance/Category');
      await page.locator('app-select-category').getByText('Garbage Not Collected').click();
    },
    async fill(page, text) {
      await page.getByLabel('Name', { exact: true }).fill('Padma');
      await page.getByLabel('Address', { exact: true }).fill('14-2, Weavers Street');
      await page.getByLabel('Describe your Request').fill(text);
    },
    listRoutes: ['open/wards', 'support/employee'],
    sendButton: 'Submit',
    readRows: createTicketReader(2),
  },
  {
    name: 'service order',
    account: 'secretary',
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
    listRoutes: ['open/ward/sachivalayams'],
    sendButton: 'Submit',
    readRows: createTicketReader(3),
  },
  {
    name: 'tank',
    account: 'engineer',
    open: (phone) => phone.visit('/water-service/overhead-tanks/new'),
    async fill(page, text) {
      await page.getByLabel('Name', { exact: true }).fill(text);
      await page.getByLabel('Capacity').fill('40');
      await selectOption(page, 'Filtration plant', 'Hill Plant');
      await press(page, 'Where I am');
    },
    sendButton: 'Create Overhead Tank',
    readRows: (callServer) => callServer('water-service/getOverheadTanks'),
  },
  {
    name: 'water test',
    canChangeAgain: true,
    account: 'engineer',
    async prepareRecord(callServer) {
      const test = { entityId: 1001, entityType: 'tank', phValue: 7, chlorineValue: 1, ws_dvc_id: 1 };
      const all = { ...test, notes: 'Clear', testDate: new Date().toISOString() };
      const { ws_qlty_rn_id } = await callServer('water-service/add/watertest', all, 'engineer');
      return { ...all, id: String(ws_qlty_rn_id) };
    },
    open: (phone, { id }) => phone.visit(`/water-service/water-quality-test/edit/${id}`),
    fill: (page, text) => page.getByLabel('Notes').fill(text),
    listRoutes: ['getDevices'],
    sendButton: 'Update Water Quality Test',
    readRows: async (callServer, { id }) =>
      (await readWaterTests(callServer))
        .filter((it) => it.id === id)
        .map(({ notes, phValue, chlorineValue }) => ({ notes, phValue, chlorineValue })),
    colleagueChanges: {
      'writes other notes': (callServer, test, notes) =>
        callServer('water-service/update/watertest', { ...test, notes }, 'engineer'),
      'measures again': (callServer, test) =>
        callServer('water-service/update/watertest', { ...test, phValue: 8, chlorineValue: 2 }, 'engineer'),
    },
    colleagueClosings: {
      'deletes it': (callServer, { id }) => callServer('water-service/delete/watertest', { id }, 'engineer'),
    },
  },
  {
    name: 'property with owners',
    account: 'secretary',
    prepareRecord: async (callServer, text) => (await createProperty(callServer, text)).asmnt_id,
    open: (phone, id) => phone.visit(`/assessments/edit/${id}`),
    fill: (page, text) => page.getByLabel('Owner Name').first().fill(text),
    sendButton: 'Update Assessment',
    readRows: async (callServer, id) => (await callServer(`assessments/details/${id}`))[0].owners,
    async readState(callServer, id) {
      const [{ adrs_txt, owners }] = await callServer(`assessments/details/${id}`);
      return { adrs_txt, owner: owners[0].ownr_nm };
    },
    colleagueChanges: {
      async 'names another owner'(callServer, id, ownr_nm) {
        const [{ owners }] = await callServer(`assessments/details/${id}`);
        await callServer(`assessments/update/${id}`, { owners: [{ ...owners[0], ownr_nm }] }, 'secretary');
      },
      'corrects the address': (callServer, id, adrs_txt) =>
        callServer(`assessments/update/${id}`, { adrs_txt }, 'secretary'),
    },
    extraInput: {
      async add(page) {
        await press(page, 'Add Owner');
        await fetchOwner(page);
      },
      async refill(page) {
        if (await page.getByText(FETCH_OWNER_HINT).count()) await fetchOwner(page);
      },
      remove: (page) => press(page.getByRole('region', { name: 'Owner 2' }), 'Remove'),
      isStored: async (callServer, id) =>
        (await callServer(`assessments/details/${id}`))[0].owners.length > 1,
    },
  },
  {
    name: 'outline',
    account: 'secretary',
    expectedQuestions: /neighbours' boundaries/,
    prepareRecord: async (_, text) => ({
      id: `${4000 + Number(text) * 100}`,
      lat: Number(text),
      lng: POINT.lng,
    }),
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
    listRoutes: ['nearby-polygons'],
    sendButton: 'Save',
    readRows: async (callServer, { id }) =>
      (await callServer(`assessments/${id}/boundary`)).map((it: any) => ({
        outline: `${JSON.parse(it.bndry_jsn).length} corners`,
      })),
    createTexts: () => ['4 corners', '3 corners'],
    colleagueChanges: {
      async 'draws it'(callServer, { id, lat, lng }) {
        const [known] = await callServer(`assessments/${id}/boundary`);
        const boundary_coordinates = outlineAt({ lat, lng });
        const record = { elmnt_id: known?.elmnt_id, aprtmnt_id: id, boundary_coordinates };
        await callServer('assessments/boundary', record, 'secretary');
      },
    },
    findEnteredText: (page) => page.getByText(/^[\d.]+ m$/).nth(3),
  },
  {
    name: 'task stage',
    account: 'secretary',
    prepareRecord: createTask,
    open: (phone, wf) => phone.visit(`${MONITORING_ADDRESS}/sanitary/workRun`, { wf, date: TODAY.date }),
    async fill(page, text) {
      await takePhoto(page);
      await page.getByLabel('Comments').fill(text);
    },
    listRoutes: ['wf/stages'],
    sendButton: 'Save',
    findSaveConfirmation: (page) => page.getByRole('button', { name: 'Whole place Saved' }),
    readRows: async (callServer, task) =>
      (await readStages(callServer, task)).flatMap(({ notes }) => notes ?? []),
  },
  {
    name: 'readings of a plant',
    account: 'secretary',
    prepareRecord: createTask,
    open: (phone, wf) => phone.visit(`${MONITORING_ADDRESS}/category/wtp`, { wf, date: TODAY.date }),
    fill: (page, text) => page.getByLabel('Operator on duty').fill(text),
    expectedQuestions: /^Some hours are empty/,
    sendButton: 'Submit',
    readRows: async (callServer, task) =>
      (await readParameterGroups(callServer, task))
        .flatMap(({ parameters }) => parameters)
        .filter(isOperatorParameter)
        .map(({ valve }) => ({ valve })),
    colleagueChanges: {
      async 'enters it'(callServer, task, text) {
        const { wflw_rn_id } = await readRun(callServer, task);
        const sheet = await readParameterGroups(callServer, task);
        for (const group of sheet) {
          Object.assign(group, { wflw_rn_id, wflw_id: task.wflw_id, date: TODAY.iso });
          for (const line of group.parameters.filter(isOperatorParameter)) line.valve = text;
        }
        await callServer('wf/wtp/submit', sheet, 'secretary');
      },
    },
  },
  {
    name: 'weights of a plant',
    canChangeAgain: true,
    account: 'plant',
    async prepareRecord(callServer, plnt_nm) {
      const plant = { plnt_nm, plnt_type_id: 1, ...TOWN };
      await callServer('admin/app/wasteprocessing/add-plant', plant, 'state');
      const all = await callServer('admin/app/wasteprocessing/plants/list');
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
    listRoutes: ['wasteprocessing/details'],
    sendButton: 'SUBMIT',
    async readRows(callServer, { plnt_id }) {
      const [{ gnrtd_wt, prcsd_wt }] = await callServer('admin/app/wasteprocessing/details', {
        plnt_id,
        ulb_id: 51,
      });
      return [{ gnrtd_wt, prcsd_wt }];
    },
    colleagueChanges: {
      'enters them': (callServer, { plnt_id, wste_typ_id }, text) =>
        callServer(
          'admin/app/wasteprocessing',
          { plnt_id, wste_typ_id, ulb_id: 51, date: TODAY.iso, gnrtd_wt: Number(text), prcsd_wt: 2 },
          'plant',
        ),
    },
  },
  {
    name: 'assignment',
    account: 'commissioner',
    async prepareRecord(callServer, text) {
      const { wflw_id } = await createTask(callServer, text);
      return (await readAssignments(callServer)).find((it) => it.wflw_id === wflw_id);
    },
    open: (phone, data) =>
      phone.visit(`${MONITORING_ADDRESS}/sanitary/AssignPage`, { data, edit_in: 1, kind: 3 }),
    async fill(page) {
      await press(page, 'Edit');
      await selectOption(page, 'Assign To', 'Imran Basha');
    },
    listRoutes: ['wf/workflows/schedule'],
    sendButton: 'update',
    readRows: async (callServer, task) =>
      (await readAssignments(callServer)).filter(({ wflw_id }) => wflw_id === task.wflw_id),
    createTexts: () => ['Imran Basha', 'Nagamani K.'],
    findEnteredText: (page) => page.getByRole('button', { name: /^Assign To.*Imran Basha/ }),
    colleagueChanges: {
      'assigns somebody else': (callServer, { wflw_id }) =>
        callServer('wf/workflows/update/employes', { data: { wflw_id }, selctdEmply: { usr_id: 302 } }),
    },
  },
  {
    name: 'pothole',
    canChangeAgain: true,
    account: 'engineer',
    async prepareRecord(callServer, text) {
      const pthle_lngth_ct = text.replace('.', '');
      await callServer(
        'admin/app/addpothole',
        { ...POTHOLE, ...PHOTOS, ...POINT, pthle_lngth_ct },
        'engineer',
      );
      return (await readPotholes(callServer)).find((it) => it.pthle_lngth_ct === pthle_lngth_ct);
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
    listRoutes: ['Allroads'],
    sendButton: 'Save',
    readRows: async (callServer, { pthle_id }) =>
      (await readPotholes(callServer))
        .filter((it) => it.pthle_id === pthle_id)
        .map(({ pthle_dpth_ct }) => ({ pthle_dpth_ct })),
    colleagueChanges: {
      'measures the depth': (callServer, { pthle_id }, pthle_dpth_ct) =>
        callServer('admin/app/Updatepothole', { pthle_id, pthle_dpth_ct }, 'engineer'),
    },
    colleagueClosings: {
      'deletes it': (callServer, { pthle_id }) =>
        callServer(`admin/app/delete/potholes/${pthle_id}`, undefined, 'engineer'),
    },
  },
  {
    name: 'closing of a ticket',
    account: 'commissioner',
    prepareRecord: createTicket,
    async open(phone, id) {
      await press(await openTicket(phone, id), 'Close Ticket');
    },
    fill: (page, text) => page.getByRole('textbox', { name: 'Enter remarks...' }).fill(text),
    listRoutes: ['closure-reasons'],
    sendButton: 'Update',
    readRows: readHistory,
    readState: readTicketState,
    colleagueChanges: { 'escalates it': escalateTicket },
    colleagueClosings: { 'closes it': closeTicket },
  },
  {
    name: 'reopening of a ticket',
    account: 'commissioner',
    async prepareRecord(callServer) {
      const id = await createTicket(callServer);
      await closeTicket(callServer, id, 'Swept');
      return id;
    },
    async open(phone, id) {
      await press(await openTicket(phone, id), 'Reopen');
    },
    fill: (page, text) => page.getByLabel('Your Comment').fill(text),
    sendButton: 'Submit',
    readRows: readHistory,
    readState: readTicketState,
    colleagueClosings: {
      async 'reopens and escalates it'(callServer, id, text) {
        await reopenTicket(callServer, id, text);
        await escalateTicket(callServer, id);
      },
    },
  },
  {
    name: 'escalation of a ticket',
    account: 'commissioner',
    prepareRecord: createTicket,
    async open(phone, id) {
      await press(await openTicket(phone, id), 'Escalate');
    },
    fill: (page, text) => page.getByRole('radio', { name: text }).click(),
    sendButton: 'save',
    readRows: async (callServer, id) => [await readTicketState(callServer, id)],
    createTexts: () => ['Farid Khan', 'Thomas Raj'],
    findEnteredText: (page) => page.getByRole('radio', { name: 'Farid Khan', checked: true }),
    colleagueChanges: { 'escalates it to somebody else': escalateTicket },
    colleagueClosings: { 'closes it': closeTicket },
  },
  {
    name: 'closing of a request',
    account: 'secretary',
    async prepareRecord(callServer) {
      const request = { ownr_nm: 'Venkat Rao', bldng_flr_ct: 2, ...TOWN };
      return (await callServer('ulberp/un-assesed/requests', request, 'secretary')).insertId;
    },
    async open(phone, id) {
      const page = await phone.visit('/planning/unassessed');
      await page.getByRole('button', { name: new RegExp(`^\\d+${id}`) }).click();
    },
    async fill(page, text) {
      await page.getByLabel('Assessment Number').fill('1050101000');
      await page.getByLabel('Close Remarks').fill(text);
    },
    sendButton: 'Save',
    async readState(callServer, id) {
      const { undr_asmnt_sts_nm } = (await readRequests(callServer)).find(
        ({ asmnt_chnge_ky }) => asmnt_chnge_ky === id,
      );
      return { undr_asmnt_sts_nm };
    },
    colleagueClosings: {
      'closes it': (callServer, asmnt_chnge_ky, clse_nte_tx) =>
        callServer('/ulberp/un-assesed/requests/close', {
          asmnt_chnge_ky,
          asmnt_id: '1050101001',
          clse_nte_tx,
        }),
    },
  },
  {
    name: 'flat of a building',
    account: 'secretary',
    hasSingleDraft: true,
    async prepareRecord(callServer, text) {
      const [flat, other] = [
        await createProperty(callServer, `7${text}`),
        await createProperty(callServer, `8${text}`),
      ];
      return { ...flat, text: text.replace('.', ''), other };
    },
    async open(phone) {
      const page = await phone.visit('/assessments/apartments');
      await page.getByRole('button', { name: /^Green Park/ }).click();
      await press(page, 'Link Existing Assessments');
    },
    fill: (page, text, flat) => selectFlat(page, flat.asmnt_nu, text),
    sendButton: 'Link Assessments',
    readRows: async (callServer, flat) =>
      (await readBuildingId(callServer, flat)) === GREEN_PARK_ID ? [{ text: flat.text }] : [],
    createTexts: (text, other) => [text.replace('.', ''), other],
    readState: async (callServer, flat) => ({ building: await readBuildingId(callServer, flat) }),
    colleagueChanges: {
      'links it to another building': (callServer, { asmnt_id }) =>
        callServer('assessments/apartments/link/assessments', {
          apartment_id: GREEN_PARK_ID + 1,
          assessments: [{ assessment_id: asmnt_id }],
        }),
    },
    extraInput: {
      add: (page, { other }) => selectFlat(page, other.asmnt_nu, '99'),
      remove: (page, { other }) => press(page.getByRole('region', { name: other.asmnt_nu }), 'Remove'),
      isStored: async (callServer, { other }) => (await readBuildingId(callServer, other)) === GREEN_PARK_ID,
    },
  },
  {
    name: 'assessment behind a gate',
    account: 'engineer',
    async prepareRecord(callServer, text) {
      const roads = await callServer('wrkMnt/dashboard/roadwsegtedta', { svm_id: 501 }, 'engineer');
      for (const road of roads) {
        const all = await callServer('wrkMnt/dashboard/getasmntforslctdrd', road, 'engineer');
        const free = all.find(({ asmnt_id }: any) => !usedAssessmentIds.has(asmnt_id));
        usedAssessmentIds.add(free?.asmnt_id);
        if (free) return { ...free, road, text, gate: await createGate(callServer, road) };
      }
    },
    async open(phone, { road, gate }) {
      const page = await phone.visit('/roadgatemapping');
      await page.locator('app-road-gate-mapping button.app-row', { hasText: road.rd_nm }).click();
      await page.locator('app-gates button.app-row', { hasText: gate.gate_nm }).click();
      await press(page, 'Add Assesments');
    },
    needsRefill: true,
    fill: (page, _, { asmnt_nu }) =>
      page
        .locator('app-choices')
        .getByRole('button', { name: `${asmnt_nu}` })
        .click(),
    listRoutes: ['getgtewseasmnt'],
    sendButton: 'Submit',
    expectedQuestions: /^Do you want to|^Confirm/,
    readRows: async (callServer, { asmnt_id, gate, text }) =>
      (await readGateAssessments(callServer, gate))
        .filter((it) => it.asmnt_id === asmnt_id)
        .map(() => ({ text })),
    readState: async (callServer, { road, gate }) =>
      (await readGates(callServer, road))
        .filter(({ gate_id }) => gate_id === gate.gate_id)
        .map(({ gate_nm }) => ({ gate_nm }))[0],
    colleagueClosings: {
      'removes the gate': (callServer, { gate }) => callServer('wrkMnt/dashboard/rmvgte', gate, 'engineer'),
    },
  },
  {
    name: 'next stage of a canteen',
    account: 'engineer',
    prepareRecord: async (callServer) =>
      (await readSites(callServer)).find(({ frd_in, svm_id }) => frd_in && svm_id === 501),
    async open(phone, { lctn_nm }) {
      const page = await phone.visit('/app/tabs/kavelo-canteen');
      const site = page.getByRole('button', { name: lctn_nm, exact: true });
      if ((await site.getAttribute('aria-expanded')) !== 'true') await site.click();
      await press(page, 'Forward to next stage');
    },
    needsRefill: true,
    fill: async () => undefined,
    sendButton: 'Forward',
    readState: async (callServer, site) => ({ stage: (await readSite(callServer, site)).sts_nm }),
    colleagueClosings: {
      'forwards it': (callServer, { lctn_wrk_ctgry_id, wrk_sts_id }) =>
        callServer(
          'kavelocanteen/location/forward/stage',
          { wrk_ctgr_id: 1, lctn_wrk_ctgry_id, wrk_sts_id, frwd_ts: TODAY.iso },
          'engineer',
        ),
    },
  },
  {
    name: "a day's counts",
    canChangeAgain: true,
    account: 'secretary',
    async prepareRecord(callServer) {
      if (await readTodaysCounts(callServer)) return undefined;
      await saveCounts(callServer, 50, 40);
      return { isToday: true };
    },
    async open(phone) {
      await press(await phone.visit('/app/tabs/d2dcollections/svmhsehldWstSgrtn'), 'Add');
    },
    async fill(page, text) {
      await page.getByRole('textbox', { name: 'Waste Colleted Houses' }).fill(text);
      await page.getByRole('textbox', { name: 'Waste Segregated Houses' }).fill('40');
    },
    sendButton: 'Submit',
    async readRows(callServer) {
      const { clctd_hshlds_ct: collected, sgrtd_hshlds_ct: segregated } = await readTodaysCounts(callServer);
      return [{ collected, segregated }];
    },
    createTexts: (text, other) => [`7${text.slice(-2)}`, `8${other.slice(-2)}`],
    colleagueChanges: {
      'counts the collected ones': (callServer, _, text) => saveCounts(callServer, Number(text), 40),
      'counts the segregated ones': (callServer) => saveCounts(callServer, 50, 45),
    },
  },
  {
    name: 'report on a bin',
    account: 'secretary',
    async prepareRecord(callServer, bn_lctn) {
      const photos = { lng_view: '/uploads/bin.svg', shrt_view: '/uploads/bin.svg' };
      await callServer('rivo/add-dustbin', { bn_lctn, ...photos, ...TOWN }, 'secretary');
      return (await callServer('rivo/get-dustbin', TOWN)).find(({ lctn_nm }: any) => lctn_nm === bn_lctn);
    },
    open: (phone, bin) => phone.visit('/dustbin/details', bin),
    needsRefill: true,
    fill: (page) => page.getByRole('group', { name: 'Bin Removed' }).getByText('No', { exact: true }).click(),
    listRoutes: ['get-dstbn-hstry'],
    sendButton: 'Submit',
    readRows: (callServer, { dstn_lctn_id }) => callServer(`rivo/get-dstbn-hstry/${dstn_lctn_id}`),
  },
  {
    name: 'comment on a ticket',
    account: 'commissioner',
    prepareRecord: createTicket,
    open: openTicket,
    fill: (page, text) => page.getByLabel('Comment', { exact: true }).fill(text),
    listRoutes: ['open/grievances/ticket'],
    sendButton: 'Send',
    readRows: readHistory,
  },
  {
    name: 'inspection of a ticket',
    account: 'commissioner',
    prepareRecord: createTicket,
    async open(phone, id) {
      await press(await openTicket(phone, id), 'Inspection');
    },
    fill: (page, text) => page.getByLabel('Enter comment here').fill(text),
    sendButton: 'Save',
    readRows: readHistory,
  },
  {
    name: 'profile',
    canChangeAgain: true,
    account: 'secretary',
    async prepareRecord(callServer) {
      const [me] = await callServer('admin/web/user/profile', undefined, 'secretary');
      return me.eml_tx.startsWith('secretary') ? me : undefined;
    },
    async open(phone) {
      await press(await phone.visit('/app/tabs/profile'), 'Edit Profile');
    },
    fill: (page, text) => page.getByLabel('Email (Optional)').fill(text),
    sendButton: 'UPDATE PROFILE',
    readRows: (callServer) => callServer('admin/web/user/profile', undefined, 'secretary'),
    createTexts: (text, other) => [`a${text}@town.example`, `b${other}@town.example`],
  },
  {
    name: 'apartment',
    account: 'secretary',
    async open(phone) {
      await press(await phone.visit('/apartments/list'), 'Add');
    },
    async fill(page, text) {
      await selectOption(page, 'Select Cluster', 'Canal Side');
      const values = {
        'Apartment Name': text,
        'No.of Floors': '3',
        'No.of Flats': '12',
        'ZELT tag ID': '48',
      };
      for (const [name, value] of Object.entries(values))
        await page.getByRole('textbox', { name }).fill(value);
    },
    listRoutes: ['zelt/apartments'],
    sendButton: 'Submit',
    readRows: (callServer) => callServer('/zelt/apartments/501'),
  },
  {
    name: 'footpath',
    account: 'secretary',
    prepareRecord: createFootpath,
    async open(phone, footpath) {
      await press(await openFootpath(phone, footpath), 'Edit');
    },
    fill: (page, text) => page.getByLabel('Footpath Width').fill(text),
    sendButton: 'Save',
    readRows: async (callServer, { ftpth_id }) =>
      (await readFootpaths(callServer))
        .filter((it) => it.ftpth_id === ftpth_id)
        .map(({ ftpht_wdth_ct }) => ({ ftpht_wdth_ct })),
    colleagueClosings: {
      'deletes it': (callServer, { ftpth_id }) =>
        callServer('wrkMnt/delete/footpaths', { ftpth_id }, 'secretary'),
    },
  },
  {
    name: 'repair of a footpath',
    account: 'secretary',
    prepareRecord: createFootpath,
    async open(phone, footpath) {
      await press(await openFootpath(phone, footpath), 'Raise work request');
    },
    fill: (page, text) => page.getByLabel('Description').fill(text),
    listRoutes: ['infra/work'],
    sendButton: 'Save',
    async readRows(callServer, { ftpth_id }) {
      const { wrk_id } = (await readFootpaths(callServer)).find((it) => it.ftpth_id === ftpth_id);
      return wrk_id ? callServer('wrkMnt/work/stage/history', { wrk_id }) : [];
    },
  },
  {
    name: 'dog',
    account: 'secretary',
    open: (phone) => phone.visit('/dog-birth-control/add-dogs'),
    async fill(page, text) {
      await page.getByLabel('Enter Tag Number').fill(text);
      await page.getByText('Female', { exact: true }).click();
      await takePhoto(page);
    },
    sendButton: 'Submit',
    readRows: readDogs,
  },
  {
    name: 'kennel of a dog',
    account: 'secretary',
    async prepareRecord(callServer, serial_no) {
      await callServer('anmlbrth/add-anml', { ...DOG, serial_no }, 'secretary');
      return (await readDogs(callServer)).find(({ dg_no }) => dg_no === serial_no);
    },
    async open(phone, { dg_id }) {
      await press(await phone.visit('/dog-birth-control/dbc-smry', { dogId: dg_id }), 'Upload kennel Image');
    },
    fill: (page) => takePhoto(page, 'Upload kennel Image'),
    sendButton: 'Submit Kennel Image',
    readRows: async (callServer, { dg_id }) =>
      (await callServer(`anmlbrth/getdgdtls/${dg_id}`)).map(({ knl_sts }: any) => ({ knl_sts })),
    createTexts: () => ['completed', 'pending'],
    findEnteredText: (page) => page.locator('app-record-form app-photo-preview'),
  },
  {
    name: 'comment on trees',
    account: 'secretary',
    async open(phone) {
      const page = await phone.visit('/green-coverage');
      await page.getByRole('button', { name: /^Lake Road/ }).click();
      // The app may ask whether the last comment is saved already.
      await phone.answerAlerts();
      await press(page, 'Add Comment');
    },
    fill: (page, text) => page.getByLabel('Comment', { exact: true }).fill(text),
    listRoutes: ['trees/list'],
    sendButton: 'Submit',
    readRows: (callServer) => callServer('rivo/comments/list', TREES_QUERY),
  },
  {
    name: 'field visit',
    account: 'commissioner',
    open: (phone) => phone.visit('/app/tabs/commisioners/field/visit'),
    async fill(page, text) {
      await takePhoto(page);
      await page.getByLabel('Comments').fill(text);
    },
    sendButton: 'Submit Visit',
    readRows: (callServer) => callServer('CmsnrVst/cmsnr-fld-vst/get-fld-vst'),
  },
  {
    name: 'days of absence',
    account: 'commissioner',
    async open(phone) {
      await press(await phone.visit('/app/tabs/commisioners/field/visit'), 'Mark as Unavailable');
    },
    fill: (page, text) => page.getByLabel('Reason').fill(text),
    listRoutes: ['get-unavble-vst'],
    sendButton: 'Submit',
    readRows: (callServer) => callServer('CmsnrVst/get-unavble-vst'),
  },
  {
    name: 'feedback',
    account: 'secretary',
    async prepareRecord(callServer) {
      const id = await createTicket(callServer);
      await closeTicket(callServer, id, 'Swept');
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
    sendButton: 'Submit',
    readRows: async (callServer, { tckt_id }) =>
      (await callServer(`ctpt/feedback/details/${tckt_id}`)).flatMap(({ qstn }: any) => qstn),
  },
];
