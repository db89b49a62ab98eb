import type {
  AbcOptionCounts,
  BlackSpotOptionCounts,
  CanteenOptionCounts,
  ConstructionOptionCounts,
  DepartmentRow,
  DesignationAttendanceRow,
  GateCoverageOptionCounts,
  GrievanceOptionCounts,
  GrievanceTile,
  PotholeOptionSummary,
  SecretariatAttendanceSummary,
  SecretaryAttendanceCounts,
  SvmSegregationOptionCounts,
  TaxOptionCounts,
  VehicleOptionCounts,
  WasteTypeRow,
  WorkCategory,
  WorkOption,
} from '../../src/app/pages/work-dashboard/work-dashboard.records.ts';
import type { CommissionerVisitRow } from '../../src/app/town/visit-classes.ts';
import { SECRETARIATS } from '../accounts.ts';
import type { Api, Call } from '../api.ts';

const DEPARTMENTS: DepartmentRow[] = [
  { dprt_id: 1000003, app_dprt_nm: 'Sanitation & Environment' },
  { dprt_id: 1000004, app_dprt_nm: 'Engineering and Public Works' },
  { dprt_id: 1000005, app_dprt_nm: 'పట్టణ ప్రణాళిక విభాగం' },
];

type Option = [name: string, key: string, address: string, more?: Partial<WorkOption>];

const LOCATIONS = 'app/tabs/tickets/Location-Monitoring/sanitary/CategoryDetails';

/** What each department works on. A category with one option is a card of its own. */
const CATEGORIES: Record<number, Record<string, Option[]>> = {
  1000003: {
    Attendance: [
      ['Secretariat Attendance', 'svm_attendanec', 'app/tabs/attendance/svmattendance'],
      ['Public Health Workers', 'ph_attendance', 'app/tabs/attendance'],
    ],
    Secretaries: [['Secretaries', 'svm_attdnc', 'app/tabs/attendance/svmattendanceDtls']],
    Workers: [['పారిశుధ్య కార్మికుల హాజరు', 'ph_attendance', 'app/tabs/attendance']],
    Collection: [['Door to Door Collection', 'door_to_door_collection', 'app/tabs/d2dcollections']],
    Segregation: [['Waste Segregation', 'svm_hsehld_wst_sgrtn', 'app/tabs/d2dcollections/svmhsehldWstSgrtn']],
    'Waste and Vehicles': [
      ['Gate-wise Collection', 'door_to_door_collection', 'app/tabs/d2dcollections/garbageDtls'],
      ['Household Waste', 'hsehld_wst_sgrtn', 'app/tabs/d2dcollections/hsehldWstSgrtn'],
      ['Vehicle Tracking', 'vehicle_tracking', 'app/tabs/vehicles'],
      ['Waste Processing', 'waste_prccessing', 'app/tabs/wasteprocessing/selectplant'],
    ],
    'Black Spots': [['Garbage Black Spots', 'blackspots', '/BlackSpotMonitoring']],
    Dogs: [['Dog Birth Control', 'abc', '/dog-birth-control']],
    Plants: [['Waste Processing Plants', 'waste_prccessing', 'app/tabs/wasteprocessing/selectplant']],
    'Kavelo Canteen': [
      ['Canteens', 'kavelo_canteen', 'app/tabs/kavelo-canteen'],
      ['Canteen Grievances', 'Grievances', 'app/tabs/grievances/Escalated', { tckt_ctgry_id: 1204 }],
    ],
  },
  1000004: {
    Roads: [['Potholes', 'pthle_dta', LOCATIONS, { fnce_ctgry_id: 15 }]],
    'Street Works': [
      ['Drain Repairs', 'pthle_dta', LOCATIONS, { fnce_ctgry_id: 7 }],
      ['Work Tickets', 'tkt_dta', LOCATIONS],
      ['Work Places', 'fnce_dta', LOCATIONS],
    ],
    'Street Lights': [
      ['Street Light Grievances', 'Grievances', 'app/tabs/grievances/Escalated', { tckt_ctgry_id: 1205 }],
    ],
  },
  1000005: {
    Constructions: [
      [
        'Unauthorised Constructions',
        'unauth_cnst',
        'app/tabs/grievances/Escalated',
        { tckt_ctgry_id: 1203, hndlr_in: 1 },
      ],
    ],
    Taxes: [['Municipal Taxes', 'm_tax', 'app/tabs/tax/svm']],
    'State Taxes': [['ERP Taxes', 'erp_tax', 'app/tabs/tax/state']],
    Assessments: [
      ['Un-assessed Properties', 'unassessed_prprty', 'unAssessedPage'],
      ['Under-assessed Properties', 'underassessed_prprty', 'underAssessedPage'],
    ],
  },
};

const categoriesOf = (department: number): WorkCategory[] =>
  Object.entries(CATEGORIES[department] ?? {}).map(([wrk_grp_nm, options]) => ({
    wrk_grp_nm,
    options: options.map(([optn_nm, hndlr_tx, ov_url_tx, more]) => ({
      optn_nm,
      hndlr_tx,
      ov_url_tx,
      ...more,
    })),
  }));

/** Writes a number that is true to the place: more in a whole town, others in each secretariat. */
type Scale = (of: number) => number;

function scaleOf(svm: string | undefined, department = 0): Scale {
  const i = SECRETARIATS.findIndex(({ svm_id }) => String(svm_id) === svm);
  const factor = (i < 0 ? 9 : 1 + i * 0.35) * (department ? 0.6 : 1);
  return (of) => Math.round(of * factor);
}

const tax = (n: Scale, of: number): TaxOptionCounts => ({
  ttl_hs_hld: n(of),
  crnt_yr_dmnd_ct: n(of * 1450),
  crnt_yr_clctn_ct: n(of * 930),
  crnt_yr_pnlty_dmnd_ct: n(of * 61),
  crnt_yr_pnlty_clctn_ct: n(of * 18),
  arr_dmnd_ct: n(of * 420),
  arr_clctn_ct: n(of * 155),
  arr_pnlty_dmnd_ct: n(of * 75),
  arr_pnlty_clctn_ct: n(of * 9),
});

const FIGURES: Record<string, (n: Scale) => object> = {
  svm_attendanec: (n): SecretariatAttendanceSummary => ({
    counts: { TOT_SEC_EMP_CNT: n(10), TOT_SEC_EMP_IN: n(8), TOT_SEC_VV_CNT: n(48), TOT_VOL_IN: n(39) },
    result: SECRETARIATS.map(({ svm_nm }, i) => ({
      SECRETARIAT_NAME: svm_nm,
      TOT_SEC_EMP_CNT: 10,
      TOT_SEC_EMP_IN: 9 - i,
      TOT_SEC_VV_CNT: 48,
      TOT_VOL_IN: 40 - i * 3,
    })),
  }),
  svm_attdnc: (n): SecretaryAttendanceCounts[] => [
    {
      scrtry_ttl: n(10),
      scrtry_prsnt: n(9),
      scrtry_absnt: n(10) - n(9),
      vlntr_ttl: n(48),
      vlntr_prsnt: n(39),
      vlntr_absnt: n(48) - n(39),
    },
  ],
  ph_attendance: (n): DesignationAttendanceRow[] => [
    { dsgn_nm: 'Sanitary Worker', tot_emp: n(42), prsnt_ct: n(35), ab_ct: n(3), wkf_ct: n(4) },
    { dsgn_nm: 'డ్రైవర్', tot_emp: n(6), prsnt_ct: n(5), ab_ct: 0, wkf_ct: n(1) },
  ],
  Grievances: (n): GrievanceOptionCounts[] => [
    {
      total: n(31),
      inprogress: n(7),
      closed: n(31) - n(7),
      lvl1_escld_ct: n(2),
      lvl2_escld_ct: n(1),
      lvl3_escld_ct: 0,
    },
  ],
  unauth_cnst: (n): ConstructionOptionCounts[] => [{ total: n(12), open: n(5), closed: n(12) - n(5) }],
  kavelo_canteen: (n): CanteenOptionCounts[] => [
    { ttl_lctn_ct: n(3), ttl_cmp_lctn_ct: n(2), ttl_pndn_lctn_ct: n(3) - n(2) },
  ],
  blackspots: (n): BlackSpotOptionCounts[] => [
    { ttl_blck_spt_ct: n(14), ttl_grn_blck_spt_ct: n(9), blck_spt_ct: n(14) - n(9) },
  ],
  abc: (n): AbcOptionCounts[] => [
    { strlzd_vcnated: n(120), no_strlzd_vcnated: n(74), strilized: n(120) - n(74) },
  ],
  vehicle_tracking: (n): VehicleOptionCounts[] => [
    { tot_veh: n(5), active_veh_ct: n(4), trvld_dist: n(63) + 0.4 },
  ],
  hsehld_wst_sgrtn: (n) => segregation(n),
  svm_hsehld_wst_sgrtn: (n) => segregation(n),
  door_to_door_collection: (n): GateCoverageOptionCounts[] => [
    {
      res_gts: n(1240),
      res_cvrd: n(1105),
      com_gts: n(160),
      com_cvrd: n(131),
      tot_gtes: n(1400),
      svm_nm: SECRETARIATS[0].svm_nm,
    },
  ],
  m_tax: (n): TaxOptionCounts[] => [tax(n, 1190), tax(n, 640)],
  pthle_dta: (n): PotholeOptionSummary => ({
    tot: n(38),
    cmp: n(26),
    resData: [
      { rd_typ_nm: 'Cement road', total: n(9), completed: n(8) },
      { rd_typ_nm: 'Tar road', total: n(24), completed: n(15) },
      { rd_typ_nm: 'మట్టి రోడ్డు', total: n(5), completed: n(3) },
    ],
  }),
  waste_prccessing: (n): WasteTypeRow[] => [
    { wste_typ_id: 1, wste_typ_nm: 'Wet Waste', gnrtd_wt: n(13) + 0.5, prcsnd_wt: n(12), unprcsd_wt: 1.5 },
    { wste_typ_id: 2, wste_typ_nm: 'Dry Waste', gnrtd_wt: n(8), prcsnd_wt: n(6), unprcsd_wt: n(2) },
    { wste_typ_id: 4, wste_typ_nm: 'Liquid Waste', gnrtd_wt: n(21), prcsnd_wt: n(21), unprcsd_wt: 0 },
  ],
};

function segregation(n: Scale): SvmSegregationOptionCounts[] {
  return [
    {
      tot_hshlds_ct: n(1290),
      clctd_hshlds_ct: n(1164),
      unclctd_hshlds_ct: n(1290) - n(1164),
      sgrtd_hshlds_ct: n(840),
      unsgrtd_ct: n(1290) - n(840),
      svm_ct: 4,
      clctd_hshlds_svm: 4,
      unclctd_hshlds_svm: 0,
      sgrtd_hshlds_svm: 3,
      unsgrtd_hshlds_svm: 1,
    },
  ];
}

function tiles({ body }: Call<{ svm_id?: number; dprt_id?: number }>): GrievanceTile[] {
  const n = scaleOf(String(body.svm_id), body.dprt_id);
  const tile = (tckt_srce_id: number, tckt_srce_nm: string, of: number): GrievanceTile => {
    const [rcvd, inprgrs] = [n(of), n(of * 0.2)];
    const [open, closed] = [n(of * 0.06), n(of * 0.11)];
    return {
      tckt_srce_id,
      tckt_srce_nm,
      rcvd,
      inprgrs,
      clsd: rcvd - inprgrs,
      sla_tkt_ct: open + closed,
      opn_sla_tkt_ct: open,
      cls_sla_tkt_ct: closed,
    };
  };
  return [tile(1000004, 'Field App', 84), tile(13, 'HALVIK Portal', 47), tile(2, 'వార్డు సచివాలయం', 26)];
}

function visits({ body }: Call<{ date: string }>): CommissionerVisitRow[] {
  const first = ['05:48', '06:12', '06:30', '07:05', '08:40', '09:55', '10:20', '11:15'];
  const visited = first.map((time, i) => ({
    rle_id: i % 4 === 3 ? 5000004 : 23,
    visits: 1 + (i % 3),
    fst_v_ts: `${body.date} ${time}:00`,
  }));
  return [
    ...visited,
    { rle_id: 23, visits: 0, exception: 'On leave' },
    { rle_id: 23, visits: 0, exception: '' },
    { rle_id: 5000004, visits: 0, exception: null },
  ];
}

const figures = ({ params, body }: Call<WorkOption>) =>
  FIGURES[body.hndlr_tx]?.(scaleOf(params['svm'])) ?? [];

/** 0: all of them. */
const categories = ({ params }: Call) => {
  const department = Number(params['department']);
  return department ? categoriesOf(department) : DEPARTMENTS.flatMap(({ dprt_id }) => categoriesOf(dprt_id));
};

export default (api: Api) =>
  api
    .get('admin/app/dprtmntLst', () => DEPARTMENTS)
    .get('wf/workMontoring/categories/list/:department', categories)
    .post('wf/workMontoring/fechdata', figures)
    .post('wf/workMontoring/fechdata/:svm/:code{[^/]*}', figures)
    .post('support/grievances/cardData', tiles)
    .post('CmsnrVst/allcmsnrs', visits);
