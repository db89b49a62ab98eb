import type { Page } from '@playwright/test';
import { signIn } from './session.ts';
import type { AccountName } from './session.ts';
import { expect, test } from './test.ts';
import { press } from './work.ts';

interface OldRecord {
  who: AccountName;
  /** the screen's address */
  at: string;
  open: (page: Page) => Promise<unknown>;
  /** the route that returns the `record` */
  from: string;
  record: object;
  field: string;
  value: string;
  button: string;
  /** the route that saves the form */
  to: string;
  /** the expected payload */
  sent: object;
}

const openAsset = async (page: Page) => {
  await page.getByRole('button', { name: 'Lake Road' }).click();
  await page.getByRole('button', { name: 'Created By' }).first().click();
  await page.getByRole('button', { name: 'Edit' }).click();
};

const PLACE = { lat: '16.506', lng: '80.628' };
const LEELA = { ownr_id: 8, ownr_nm: ' Leela ', ph_nu: 9000010099 };

/** Old records with gaps and odd values, which a form must send back unchanged. */
const RECORDS: Record<string, OldRecord> = {
  pothole: {
    who: 'engineer',
    at: '/potholes/PotholesDetails',
    open: async (page) => {
      await page.getByRole('button', { name: /Market Street/ }).click();
      await page.getByRole('button', { name: /Road Repair Works ID : 5/ }).click();
      await page.getByRole('button', { name: 'Edit' }).click();
    },
    from: '**/roads/potholes/list',
    record: { ...PLACE, pthle_id: 5, pthle_lngth_ct: null, pthle_wdth_ct: '0.50', pthle_dpth_ct: '' },
    field: 'width',
    value: '0.8',
    button: 'Save',
    to: 'admin/app/Updatepothole',
    sent: { ...PLACE, pthle_id: 5, pthle_lngth_ct: null, pthle_wdth_ct: '0.8', pthle_dpth_ct: '' },
  },
  median: {
    who: 'secretary',
    at: '/kostelvimrodi/medians',
    open: openAsset,
    from: '**/wrkMnt/roads/streetlight/details',
    record: {
      ...{ mdn_id: 9, strt_lndmrk_nm: ' Old gate', end_lnd_mrk_nm: null, img_url_txt_fnl: null },
      ...{ lngth_ct: '12,5', wdth_ct: '1.20', hght_ct: 0, strtlat: '16.506', strtlng: '80.628', endlat: '' },
    },
    field: 'Median Width',
    value: '1.5',
    button: 'Save',
    to: 'wrkMnt/update/medians',
    sent: {
      ...{ mdn_id: 9, strtlnd_mrk_txt: ' Old gate', endlnd_mrk_txt: null, img_url_txt_fnl: null },
      ...{ e_lngth_ct: '12,5', e_wdth_ct: '1.5', e_hght_ct: 0, estrtlat: '16.506', estrtlng: '80.628' },
      eendlat: '',
    },
  },
  'street light': {
    who: 'secretary',
    at: '/kostelvimrodi/streetlights',
    open: openAsset,
    from: '**/wrkMnt/roads/streetlight/details',
    record: {
      ...{ ...PLACE, rd_strt_lght_id: 9, strt_lght_nu: '007', lnd_mrk_txt: null, wtg: '40 W' },
      ...{ strt_lght_typ: null, strt_lght_typ_nm: 'Solar', pstn_id: 77, pstn_nm: 'Roof', cnctd_ccms: 0 },
      ...{ jnctn: '2', wrkng: 3, wrkng_nm: 'Sometimes' },
    },
    field: 'street light number',
    value: 'SL-7',
    button: 'Save',
    to: 'wrkMnt/update/streetlight',
    sent: {
      ...{ ...PLACE, rd_strt_lght_id: 9, strt_lght_nu: 'SL-7', lnd_mrk_txt: null, strt_lght_watt: '40 W' },
      ...{ strt_lght_typ: null, pstntype_id: 77, ccms_id: 0, jctn_id: '2', wrkng_typ: 3 },
    },
  },
  property: {
    who: 'secretary',
    at: '/assessments/edit/1015',
    open: async () => undefined,
    from: '**/assessments/details/1015',
    record: {
      ...{ asmnt_id: 1015, asmnt_nu: null, hs_nu: '04-10', flr_ct: '2.0', site_extnt_ct: '120,5' },
      ...{ plnth_ara_ct: 90, adrs_txt: 'Lake Road ', asmnt_usg_id: '1', asmnt_wrd_id: '31' },
      ...{ asmnt_blck_id: 41, asmnt_lclty_id: 51, asmnt_admn_wrd_id: 31, attachments: null },
      owners: [
        { ownr_nm: 'Sita', ph_nu: '9000010001' },
        { ...LEELA, aadhaar_nu: null },
      ],
    },
    field: 'Phone Number',
    value: '9000010002',
    button: 'Update Assessment',
    to: 'assessments/update/1015',
    sent: {
      asmnt_id: '1015',
      owners: [
        {
          ...{ ownr_id: null, aadhaar_nu: '', ownr_nm: 'Sita' },
          ph_nu: '9000010002',
          ownerFieldsEnabled: true,
        },
        { ...LEELA, aadhaar_nu: '', ownerFieldsEnabled: true },
      ],
    },
  },
};

for (const [name, old] of Object.entries(RECORDS))
  test(`editing an old ${name} sends all unchanged values as they were`, async ({ page }) => {
    await signIn(page, old.who);
    const json = { status: 200, data: [old.record] };
    await page.route(old.from, (route) => route.fulfill({ json }));
    await page.goto(old.at);
    await old.open(page);
    const field = page.getByLabel(old.field).first();
    await expect(field).not.toHaveValue('');
    await field.fill(old.value);
    const sent = page.waitForRequest(`**/apiv1/${old.to}`);
    await press(page, old.button);
    expect((await sent).postDataJSON().data).toEqual(old.sent);
  });
