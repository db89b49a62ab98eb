import type { ErpAssessmentDetails, PropertyRequest } from '@app/pages/property/requests/requests.records';
import { Refusal } from '../api.ts';
import type { Api, Call } from '../api.ts';
import { dayWithMonthName } from '../days.ts';
import type { MenuEntry } from '../feature.ts';
import { createTable } from '../table.ts';

/** The assessments that the tax office knows, by number. */
const ERP_ASSESSMENTS: Record<string, ErpAssessmentDetails> = {
  '1050101000': {
    ownr_nm: 'Imran S.',
    ownr_ph: 9000000121,
    lcltry_nm: 'Old Fort',
    adrs_tx: '4-12, Temple Street',
  },
  '1050101001': {
    ownr_nm: 'సుజాత',
    ownr_ph: 9000000122,
    lcltry_nm: 'Gandhi Nagar',
    adrs_tx: '7-3, Lake Road',
  },
};

const REASONS = ['Additional floor', 'Used as a shop', 'Area is larger'].map((undr_asmnt_rsn_nm, i) => ({
  undr_asmnt_rsn_id: i + 1,
  undr_asmnt_rsn_nm,
}));

const unassessed = createTable<PropertyRequest>('asmnt_chnge_ky', [
  {
    asmnt_chnge_ky: 2001,
    undr_asmnt_sts_nm: 'Open',
    ownr_nm: 'Venkat Rao',
    ownr_ph: 9000000131,
    svm_id: 501,
    svm_nm: 'Gandhi Nagar-1',
    adrs_tx: '9-41, Ring Road',
    lcltry_nm: 'Gandhi Nagar',
    rqst_crte_dt: dayWithMonthName(6),
    aprt_in: 0,
    bldnm_flr_ct: 2,
    ctzn_intd_in: 1,
    opn_nte_tx: 'House is new, nobody has measured it',
  },
]);
const underassessed = createTable<PropertyRequest>('asmnt_chnge_ky', [
  {
    asmnt_chnge_ky: 2002,
    asmnt_id: '1050101001',
    undr_asmnt_sts_nm: 'Open',
    ownr_nm: 'సుజాత',
    ownr_ph: 9000000122,
    svm_nm: 'Gandhi Nagar-1',
    adrs_tx: '7-3, Lake Road',
    lcltry_nm: 'Gandhi Nagar',
    rqst_crte_dt: dayWithMonthName(3),
    undr_asmnt_rsn_nm: 'Additional floor',
    aprt_in: 0,
    bldnm_flr_ct: 3,
    ctzn_intd_in: 0,
    opn_nte_tx: 'Third floor since summer',
  },
]);

function addRequest(requests: typeof unassessed, call: Call) {
  const { bldng_flr_ct, svm_id, undr_asmnt_rsn_id } = call.body;
  const svm_nm = call.me.user.lctn?.svmData?.find((it) => it.svm_id === svm_id)?.svm_nm ?? '';
  const reason = REASONS.find((it) => it.undr_asmnt_rsn_id === undr_asmnt_rsn_id)?.undr_asmnt_rsn_nm;
  const known = { svm_nm, bldnm_flr_ct: bldng_flr_ct, undr_asmnt_rsn_nm: reason };
  const { asmnt_chnge_ky } = requests.add(call, {
    ...known,
    undr_asmnt_sts_nm: 'Open',
    rqst_crte_dt: dayWithMonthName(),
  });
  return { insertId: asmnt_chnge_ky };
}

function close(requests: typeof unassessed, call: Call) {
  if (!ERP_ASSESSMENTS[call.body.asmnt_id]) throw new Refusal('The numbers differ', 700, {});
  return Object.assign(requests.findRow(call), { undr_asmnt_sts_nm: 'Closed' });
}

export const menu: MenuEntry[] = [
  // The municipal server's addresses for these screens. The app translates them with `toAppAddress()`.
  { name: 'Un-Assessed', address: 'ulberp/unassessed', group: 'Property', visibleTo: ['secretary'] },
  { name: 'Under-Assessed', address: 'ulberp/underassessed', group: 'Property', visibleTo: ['secretary'] },
];

export default (api: Api) =>
  api
    .get('/ulberp/un-assesed/requests', () => unassessed.rows)
    .change('ulberp/un-assesed/requests', (call) => addRequest(unassessed, call))
    .change('/ulberp/un-assesed/requests/close', (call) => close(unassessed, call))
    .get('/ulberp/under-assesed/requests', () => underassessed.rows)
    .change('ulberp/under-assesed/requests', (call) => addRequest(underassessed, call))
    .change('/ulberp/under-assesed/requests/close', (call) => close(underassessed, call))
    .get('/ulberp//under-assesed/reaons', () => REASONS)
    .get('/ulberp/assesment/:asmnt_id/poperty-tax/details', ({ params }) => {
      const found = ERP_ASSESSMENTS[params['asmnt_id']];
      return found ? [found] : [];
    });
