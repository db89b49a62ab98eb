import type { Apartment, Assessment, Owner } from '@app/pages/property/assessments/assessments.records';
import type { Api, Call } from '../api.ts';
import type { MenuEntry } from '../feature.ts';
import { createTable } from '../table.ts';
import { ROADS } from '../roads.ts';
import { findOutline } from './assessments-boundaries.ts';

const USAGES = ['Residential', 'Shop', 'Office', 'School'].map((asmnt_usg_nm, i) => ({
  asmnt_usg_id: i + 1,
  asmnt_usg_nm,
}));
const WARDS = ['Gandhi Nagar', 'పాత బస్తీ', 'Lake View'].map((wrd_nm, i) => ({
  wrd_id: 31 + i,
  wrd_nm,
  wrd_nu: `${i + 1}`,
}));
const BLOCKS = ['Block A', 'Block B', 'Block C'].map((blck_nm, i) => ({
  blck_id: 41 + i,
  blck_nm,
  blck_nu: `${i + 1}`,
}));
const LOCALITIES = ['Temple Street', 'Market Road', 'చెరువు వీధి'].map((lclty_nm, i) => ({
  lclty_id: 51 + i,
  lclty_nm,
  lclty_nu: `${i + 1}`,
}));

const OWNERS = ['Sita Devi', 'రాము', 'Anand Rao', 'Lakshmi'];

const assessments = createTable<Assessment>(
  'asmnt_id',
  Array.from({ length: 120 }, (_, i) => {
    const [ward, block, locality] = [WARDS[i % 3], BLOCKS[i % 3], LOCALITIES[i % 3]];
    const usage = USAGES[i % 7 ? 0 : (i / 7) % 4];
    return {
      ...usage,
      asmnt_nu: `10870${4001 + i}`,
      hh_id: 70001 + i,
      hs_nu: `${1 + (i % 9)}-${11 + i}`,
      elmnt_id: i >= 49 && i < 52 ? 88001 + i - 49 : null,
      undr_asd_in: i % 11 === 4 ? 1 : 0,
      unasd_in: i % 8 === 3 ? 1 : 0,
      adrs_txt: `${locality.lclty_nm}, ${block.blck_nm}, ${ward.wrd_nm}`,
      flr_ct: 1 + (i % 3),
      site_extnt_ct: 120 + i,
      plnth_ara_ct: 90 + i,
      lat: 16.506 + (i % 10) / 2000,
      lng: 80.628 + (i % 12) / 2000,
      asmnt_wrd_id: ward.wrd_id,
      asmnt_wrd_nm: ward.wrd_nm,
      asmnt_blck_id: block.blck_id,
      blck_nm: block.blck_nm,
      asmnt_lclty_id: locality.lclty_id,
      lclty_nm: locality.lclty_nm,
      asmnt_admn_wrd_id: ward.wrd_id,
      asmnt_admn_wrd_nu: ward.wrd_nu,
      owners: [{ ownr_id: 90001 + i, aadhaar_nu: '', ownr_nm: OWNERS[i % 4], ph_nu: `90000${10001 + i}` }],
      attachments: ['/uploads/building.svg', '/uploads/street.svg'].map((atcht_url_tx) => ({ atcht_url_tx })),
    };
  }),
);

const apartments = createTable<Apartment>(
  'aprtmnt_id',
  ['Green Park Towers', 'శ్రీనిలయం', 'Lake View Houses'].map((aprtmnt_nm, i) => ({
    aprtmnt_nm,
    adrs_txt: `${LOCALITIES[i].lclty_nm}, ${WARDS[i].wrd_nm}`,
    prprty_typ: i === 2 ? 'group_house' : 'apartment',
    flrs_ct: 5 - i,
    flts_ct: i === 2 ? 0 : 20 - i,
    coordinates: { lat: 16.506 + i / 2000, lng: 80.628 + i / 2000 },
  })),
);
for (const flat of assessments.rows.slice(100, 104)) flat.aprtmnt_id = 1001;

/** Requests contain whole objects, such as a ward. Records only have their ids. */
function parseBody({ body }: Call): Partial<Assessment> {
  const { asmnt_wrd_id, asmnt_blck_id, asmnt_lclty_id, asmnt_admn_wrd_id, asmnt_usg_id, ...plain } = body;
  const owners = plain.owners?.map((owner: Owner, i: number) => ({
    ...owner,
    ownr_id: owner.ownr_id || Date.now() + i,
  }));
  return {
    ...plain,
    ...(asmnt_wrd_id && { asmnt_wrd_id: asmnt_wrd_id.wrd_id }),
    ...(asmnt_blck_id && { asmnt_blck_id: asmnt_blck_id.blck_id }),
    ...(asmnt_lclty_id && { asmnt_lclty_id: asmnt_lclty_id.lclty_id }),
    ...(asmnt_admn_wrd_id && {
      asmnt_admn_wrd_id: asmnt_admn_wrd_id.wrd_id,
      asmnt_admn_wrd_nu: asmnt_admn_wrd_id.wrd_nu,
    }),
    ...(asmnt_usg_id && asmnt_usg_id),
    ...(owners && { owners }),
    ...(plain.attachments && {
      attachments: plain.attachments.map(({ url }: { url: string }) => ({ atcht_url_tx: url })),
    }),
  };
}

export const menu: MenuEntry[] = [
  { name: 'Assessment', address: '/assessments', group: 'Property', visibleTo: ['secretary'] },
];

export default (api: Api) =>
  api
    .get('assessments/list', () => assessments.rows)
    .get('assessments/details/:asmnt_id', (call) => {
      const assessment = assessments.findRow(call);
      return [{ ...assessment, boundary_coordinates: findOutline(assessment.asmnt_id) }];
    })
    .get('assessments/formfields', () => [USAGES, WARDS, BLOCKS, LOCALITIES, WARDS])
    .change('assessments/addassessment', (call) => {
      assessments.add({ ...call, body: parseBody(call) }, { unasd_in: 1, undr_asd_in: 0 });
    })
    .change('assessments/update/:asmnt_id', (call) => {
      Object.assign(assessments.findRow(call), parseBody(call));
    })
    .get('citizens/aadhaar/:number', ({ params: { number } }) =>
      number.endsWith('0')
        ? null
        : { ownr_id: Number(number.slice(-6)), name: 'Meena Kumari', phone: '9000020002' },
    )
    .get('assessments/roads/list', () => ROADS.map(({ rd_id, rd_nm }) => ({ rd_id, rd_nm })))
    .get('assessments/apartments/list', () => apartments.rows)
    .change('assessments/apartments/add', (call) => {
      apartments.add(call);
    })
    .get('assessments/apartments/:aprtmnt_id', (call) => [apartments.findRow(call)])
    .get('assessments/apartments/:aprtmnt_id/assessments', (call) => assessments.list(call, ['aprtmnt_id']))
    .get('assessments/search/:text', ({ params: { text } }) =>
      assessments.rows.filter(({ asmnt_nu, adrs_txt }) =>
        `${asmnt_nu}\n${adrs_txt}`.toLowerCase().includes(text.trim().toLowerCase()),
      ),
    )
    .change('assessments/apartments/link/assessments', ({ body }) => {
      for (const { assessment_id } of body.assessments) {
        const flat = assessments.rows.find(({ asmnt_id }) => asmnt_id === assessment_id);
        if (flat) flat.aprtmnt_id = body.apartment_id;
      }
    })
    .change('assessments/apartments/remove-assessment', (call) => {
      assessments.findRow(call).aprtmnt_id = null;
    });
