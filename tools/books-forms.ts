import type { Locator, Page } from '@playwright/test';
import type { AccountName } from '../e2e/session.ts';
import { press, takePhoto } from '../e2e/work.ts';
import { day, turned } from '../sandbox/days.ts';
import { expect } from './books-phone.ts';
import type { Phone } from './books-phone.ts';

/* eslint-disable @typescript-eslint/no-explicit-any -- replies of the server, each form knows its own */

/** Asks the server, or changes something there, past the app. */
export type Ask = (path: string, body?: unknown, by?: AccountName) => Promise<any>;

/** A way to enter something that no other sending says. */
export interface BookForm {
  name: string;
  by: AccountName;
  /** makes the record that is changed, and gives what tells it */
  make?: (ask: Ask, text: string) => Promise<any>;
  open: (phone: Phone, record: any) => Promise<unknown>;
  fill: (page: Page, text: string) => Promise<unknown>;
  /** the button that sends it */
  send: string;
  /** what the app says once it is saved */
  done: RegExp;
  /** what shows that where the app says nothing */
  proof?: (page: Page) => Locator;
  /** what the server holds: a row for each time that it was stored */
  rows: (ask: Ask, record: any) => Promise<object[]>;
  /** a colleague enters this in the same place */
  change?: (ask: Ask, record: any, text: string) => Promise<unknown>;
  /** the user's own words and a colleague's, where they can't say what they like */
  words?: [mine: string, theirs: string];
  /** what stands in the form then, if that is no text */
  shown?: (page: Page) => Locator;
}

const choose = async (page: Page, field: string, option: string) => {
  await page.getByRole('button', { name: new RegExp(`^${field}`) }).click();
  const list = page.locator('app-choices');
  await list.getByRole('button', { name: option, exact: true }).click();
  await expect(list).toHaveCount(0);
};

const TOWN = { svm_id: 501, ulb_id: 51 };
const AT = { lat: 16.506, lng: 80.628 };
const MONITORING = '/app/tabs/tickets/Location-Monitoring';
const TODAY = { iso: day(), date: turned(day()) };

/** A place of work with a task that nobody else does. */
async function newTask(ask: Ask, fnce_nm: string) {
  await ask('wf/add/blckSpts', { fnce_nm, fnce_ctgry_id: 3, images: [], ...TOWN, ...AT }, 'secretary');
  const groups = await ask('wf/fncs/dtls/3/2');
  const { wflw_id } = groups.flatMap((it: any) => it.details).find((it: any) => it.fnce_nm === fnce_nm);
  return { wflw_id, wflw_nm: fnce_nm, mx_img_ct: 1 };
}

/** The day's run of a task, once somebody has begun it. */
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

const POTHOLE = { rd_id: 301, ...TOWN, pthle_wdth_ct: '1', pthle_dpth_ct: '1' };
const PHOTOS = { lng_vw_img_txt: '/uploads/road.svg', shrt_vw_img_txt: '/uploads/road.svg' };
const potholes = (ask: Ask) => ask('wrkMnt/roads/potholes/list', POTHOLE, 'engineer') as Promise<any[]>;

const outlineAt = ({ lat, lng }: typeof AT) => [
  [lat, lng],
  [lat, lng + 1e-4],
  [lat + 1e-4, lng],
];

/** One of each kind. */
export const FORMS: BookForm[] = [
  {
    name: 'dustbin',
    by: 'secretary',
    open: (phone) => phone.visit('/dustbin/add'),
    async fill(page, text) {
      await page.getByLabel('Location of bin').fill(text);
      for (const view of ['Long', 'Short']) await takePhoto(page, `Photo of the bin (${view} view)`);
    },
    send: 'ADD BIN',
    done: /^Dustbin Added successfully/,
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
    send: 'Submit',
    done: /^Ticket Created/,
    rows: (ask) => ask('admin/app/e-complaints/gettickets/2', { tckt_type_id: 2 }),
  },
  {
    name: 'service order',
    by: 'secretary',
    async open(phone) {
      const page = await phone.visit('/app/tabs/services');
      await press(page, 'Create');
      await page.locator('app-create-ulbservices').getByText('SEPTIC TANK CLEANING').first().click();
    },
    async fill(page, text) {
      await page.getByLabel('Customer').fill('Anita Joseph');
      await page.getByLabel('Phone No').fill('9000000113');
      await page.getByLabel('Enter Address').fill('4-7, Old Mill Lane');
      await page.getByLabel('Describe your Request').fill(text);
    },
    send: 'Submit',
    done: /^Ticket Created/,
    proof: (page) => page.getByText('Transaction No'),
    rows: (ask) => ask('admin/app/e-complaints/gettickets/3', { tckt_type_id: 3 }),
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
    done: /created successfully$/,
    rows: (ask) => ask('water-service/getOverheadTanks'),
  },
  {
    name: 'water test',
    by: 'engineer',
    async make(ask) {
      const test = { entityId: 1001, entityType: 'tank', phValue: 7, chlorineValue: 1, ws_dvc_id: 1 };
      const all = { ...test, notes: 'Clear', testDate: new Date().toISOString() };
      const { ws_qlty_rn_id } = await ask('water-service/add/watertest', all, 'engineer');
      return { ...all, id: String(ws_qlty_rn_id) };
    },
    open: (phone, { id }) => phone.visit(`/water-service/water-quality-test/edit/${id}`),
    fill: (page, text) => page.getByLabel('Notes').fill(text),
    send: 'Update Water Quality Test',
    done: /updated successfully$/,
    rows: async (ask, { id }) =>
      (await ask('water-service/getWaterQualityTests')).filter((it: any) => `${it.ws_qlty_rn_id}` === id),
    change: (ask, test, notes) => ask('water-service/update/watertest', { ...test, notes }, 'engineer'),
  },
  {
    name: 'property with owners',
    by: 'secretary',
    async make(ask, text) {
      const asmnt_nu = text.replace('.', '');
      const [{ asmnt_id: _, ...like }] = await ask('assessments/details/1001');
      const record = {
        ...like,
        asmnt_nu,
        asmnt_usg_id: { asmnt_usg_id: like.asmnt_usg_id, asmnt_usg_nm: like.asmnt_usg_nm },
        asmnt_wrd_id: { wrd_id: like.asmnt_wrd_id },
        asmnt_blck_id: { blck_id: like.asmnt_blck_id },
        asmnt_lclty_id: { lclty_id: like.asmnt_lclty_id },
        asmnt_admn_wrd_id: { wrd_id: like.asmnt_admn_wrd_id, wrd_nu: like.asmnt_admn_wrd_nu },
      };
      await ask('assessments/addassessment', record, 'secretary');
      const all = await ask('assessments/list');
      return all.find((it: any) => it.asmnt_nu === asmnt_nu).asmnt_id;
    },
    open: (phone, id) => phone.visit(`/assessments/edit/${id}`),
    fill: (page, text) => page.getByLabel('Owner Name').fill(text),
    send: 'Update Assessment',
    done: /updated successfully$/,
    rows: async (ask, id) => (await ask(`assessments/details/${id}`))[0].owners,
    async change(ask, id, ownr_nm) {
      const [{ owners }] = await ask(`assessments/details/${id}`);
      await ask(`assessments/update/${id}`, { owners: [{ ...owners[0], ownr_nm }] }, 'secretary');
    },
  },
  {
    name: 'outline',
    by: 'secretary',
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
    send: 'Save',
    done: /^Boundary saved successfully/,
    rows: async (ask, { id }) =>
      (await ask(`assessments/${id}/boundary`)).map(
        (it: any) => `${JSON.parse(it.bndry_jsn).length} corners`,
      ),
    words: ['4 corners', '3 corners'],
    async change(ask, { id, lat, lng }) {
      const [known] = await ask(`assessments/${id}/boundary`);
      const boundary_coordinates = outlineAt({ lat, lng });
      const record = { elmnt_id: known?.elmnt_id, aprtmnt_id: id, boundary_coordinates };
      await ask('assessments/boundary', record, 'secretary');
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
    send: 'Save',
    done: /^Saved|Task details are saved|^This task is done already/,
    proof: (page) => page.getByRole('button', { name: 'Whole place Saved' }),
    rows: async (ask, task) => (await stagesOf(ask, task)).flatMap(({ notes }) => notes ?? []),
  },
  {
    name: 'readings of a plant',
    by: 'secretary',
    make: newTask,
    open: (phone, wf) => phone.visit(`${MONITORING}/category/wtp`, { wf, date: TODAY.date }),
    fill: (page, text) => page.getByLabel('Operator on duty').fill(text),
    send: 'Submit',
    done: /^Task completed successfully|^This task is done already/,
    rows: async (ask, task) => (await sheetOf(ask, task)).flatMap(({ parameters }) => parameters),
    async change(ask, task, text) {
      const { wflw_rn_id } = await runOf(ask, task);
      const sheet = await sheetOf(ask, task);
      const isIt = ({ prmtr_nm }: any) => prmtr_nm === 'Operator on duty';
      for (const group of sheet) {
        group.wflw_rn_id = wflw_rn_id;
        for (const line of group.parameters.filter(isIt)) line.valve = text;
      }
      await ask('wf/wtp/submit', sheet, 'secretary');
    },
  },
  {
    name: 'weights of a plant',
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
    send: 'SUBMIT',
    done: /^Saved$/,
    rows: async (ask, { plnt_id }) => [
      (await ask('admin/app/wasteprocessing/details', { plnt_id, ulb_id: 51 }))[0],
    ],
    change: (ask, { plnt_id, wste_typ_id }, text) =>
      ask(
        'admin/app/wasteprocessing',
        { plnt_id, wste_typ_id, ulb_id: 51, date: TODAY.iso, gnrtd_wt: Number(text), prcsd_wt: 2 },
        'plant',
      ),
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
    send: 'update',
    done: /^Updated Successfully/,
    rows: async (ask, task) => (await assignments(ask)).filter(({ wflw_id }) => wflw_id === task.wflw_id),
    words: ['Imran Basha', 'Nagamani K.'],
    shown: (page) => page.getByRole('button', { name: /^Assign To.*Imran Basha/ }),
    change: (ask, { wflw_id }) =>
      ask('wf/workflows/update/employes', { data: { wflw_id }, selctdEmply: { usr_id: 302 } }),
  },
  {
    name: 'pothole',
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
      await page.getByText(`Length : ${pthle_lngth_ct}m`).click();
      await press(page, 'Edit');
    },
    fill: (page, text) => page.getByLabel('Depth').fill(text),
    send: 'Save',
    done: /^Pothole Updated successfully/,
    rows: async (ask, { pthle_id }) =>
      (await potholes(ask))
        .filter((it) => it.pthle_id === pthle_id)
        .map(({ pthle_dpth_ct }) => ({ pthle_dpth_ct })),
    change: (ask, { pthle_id }, pthle_dpth_ct) =>
      ask('admin/app/Updatepothole', { pthle_id, pthle_dpth_ct }, 'engineer'),
  },
];
