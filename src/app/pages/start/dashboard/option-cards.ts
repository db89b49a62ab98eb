import { addIcons } from '@app/providers/icons';
import bus from '@icons/bus.svg';
import business from '@icons/business.svg';
import cash from '@icons/cash.svg';
import construct from '@icons/construct.svg';
import documentText from '@icons/document-text.svg';
import flag from '@icons/flag.svg';
import home from '@icons/home.svg';
import leaf from '@icons/leaf.svg';
import location from '@icons/location.svg';
import paw from '@icons/paw.svg';
import people from '@icons/people.svg';
import receipt from '@icons/receipt.svg';
import restaurant from '@icons/restaurant.svg';
import sync from '@icons/sync.svg';
import ticket from '@icons/ticket.svg';
import trailSign from '@icons/trail-sign.svg';
import trash from '@icons/trash.svg';
import { formatNumber } from '@app/ui/sums';
import {
  CardLine,
  Lines,
  OptionCard,
  Value,
  asSent,
  difference,
  eachRow,
  firstRow,
  line,
  opens,
  opensPair,
  withShare,
} from './card-lines';
import type {
  AbcOptionCounts,
  BlackSpotOptionCounts,
  CanteenOptionCounts,
  ConstructionOptionCounts,
  DesignationAttendanceRow,
  GateCoverageOptionCounts,
  GrievanceOptionCounts,
  HouseholdSegregationOptionCounts,
  PotholeOptionSummary,
  SecretariatAttendanceSummary,
  SecretaryAttendanceCounts,
  SvmSegregationOptionCounts,
  TaxOptionCounts,
  VehicleOptionCounts,
  WasteTypeRow,
} from './work-dashboard.records';

addIcons({
  bus,
  business,
  cash,
  construct,
  documentText,
  flag,
  home,
  leaf,
  location,
  paw,
  people,
  receipt,
  restaurant,
  sync,
  ticket,
  trailSign,
  trash,
});

export const notice: Lines = () => [{ text: 'Integration in progress' }];

const both = (icon: string, lines: Lines): OptionCard => ({ icon, single: lines, grouped: lines });

type Presence = [total: Value, present: Value];

const secretaries = ({ counts, emp_cnt }: SecretariatAttendanceSummary): Presence =>
  emp_cnt ? [emp_cnt.total_emp, emp_cnt.total_prsnt] : [counts?.TOT_SEC_EMP_CNT, counts?.TOT_SEC_EMP_IN];

const volunteers = ({ counts = {} }: SecretariatAttendanceSummary): Presence =>
  Number(counts.total_emp)
    ? [counts.total_emp, counts.total_prsnt]
    : [counts.TOT_SEC_VV_CNT, counts.TOT_VOL_IN];

const presence = ([total, present]: Presence, heading?: string) =>
  line({ Total: total, Present: present, Absent: difference(total, present) }, { heading });

export const employees = (heading: string, total: Value, present: Value, absent: Value): CardLine =>
  line({ 'Total employees': total, 'Present employees': present, 'Absent employees': absent }, { heading });

const grievances = firstRow<GrievanceOptionCounts>((row) => [
  line({
    'Total Tickets': opens(row.total),
    'Open Tickets': opens(row.inprogress),
    'Closed Tickets': row.closed,
  }),
  line(
    {
      'Level 1 escalations': opens(row.lvl1_escld_ct),
      'Level 2 escalations': opens(row.lvl2_escld_ct),
      'Level 3 escalations': row.lvl3_escld_ct,
    },
    { apart: true },
  ),
]);

const canteens = firstRow<CanteenOptionCounts>((row) => [
  line({ 'Total canteens': row.ttl_lctn_ct, Completed: row.ttl_cmp_lctn_ct, Pending: row.ttl_pndn_lctn_ct }),
]);

export const vehicles = (total: string) =>
  firstRow<VehicleOptionCounts>((row) => [
    line({
      [total]: asSent(row.tot_veh),
      Active: asSent(row.active_veh_ct),
      'Distance Traveled': row.trvld_dist,
    }),
  ]);

export const households = (segregated: string) =>
  firstRow<HouseholdSegregationOptionCounts>((row) => [
    line({
      'Total Households': row.tot_hshlds_ct,
      'Waste Collected Households': row.clctd_hshlds_ct,
      [segregated]: row.sgrtd_hshlds_ct,
    }),
  ]);

export const segregation = (collection: string) =>
  firstRow<SvmSegregationOptionCounts>((row) => [
    line(
      {
        'No.of Households': row.tot_hshlds_ct,
        'No.of HHs Covered': row.clctd_hshlds_ct,
        'No.of HHs Not Covered': row.unclctd_hshlds_ct,
        "No.of WS's": row.svm_ct,
        'No.of WSs with D2D Waste Collection': row.clctd_hshlds_svm,
        'No.of WSs without D2D Waste Collection': row.unclctd_hshlds_svm,
      },
      { heading: collection, icon: 'trash' },
    ),
    line(
      {
        'No.of Households': row.tot_hshlds_ct,
        'No.of HHs with Segregated Waste Collection': row.sgrtd_hshlds_ct,
        'No.of HHs without Segregated Waste Collection': row.unsgrtd_ct,
        "No.of WS's": row.svm_ct,
        'No of WSs with Segregated Waste Collection': row.sgrtd_hshlds_svm,
        'No of WSs without Segregated Waste Collection': row.unsgrtd_hshlds_svm,
      },
      { heading: 'Collection of Segregated Waste', icon: 'leaf' },
    ),
  ]);

export const workers = (weekOff: string, heading?: CardLine) =>
  eachRow<DesignationAttendanceRow>((row) => [
    line(
      { Total: row.tot_emp, Present: row.prsnt_ct, Absent: row.ab_ct, [weekOff]: row.wkf_ct },
      heading ?? { heading: row.dsgn_nm },
    ),
  ]);

const gates = (apartments: string) =>
  firstRow<GateCoverageOptionCounts>((row) => {
    const gatesOf = (heading: string, icon: string, total: Value, covered: Value) =>
      line(
        { 'Total gates': total, Covered: covered, Uncovered: difference(total, covered) },
        { heading, icon },
      );
    return [
      gatesOf('Households', 'home', row.res_gts, row.res_cvrd),
      // The server doesn't count the gates of apartments yet.
      gatesOf(apartments, 'business', 0, 0),
      gatesOf('Commercial', 'receipt', row.com_gts, row.com_cvrd),
    ];
  });

export const taxes =
  (households: (value: Value) => string | number): Lines =>
  (data) => {
    const [property = {}, water = {}]: Partial<TaxOptionCounts>[] = Array.isArray(data) ? data : [];
    const thisYear = ({ crnt_yr_dmnd_ct, crnt_yr_clctn_ct }: Partial<TaxOptionCounts>) => ({
      'Current Year Demand / Current Year Collection': opensPair(crnt_yr_dmnd_ct, crnt_yr_clctn_ct),
    });
    const arrears = ({ arr_dmnd_ct, arr_clctn_ct }: Partial<TaxOptionCounts>) => ({
      'Arrear Demand / Arrear Collection': opensPair(arr_dmnd_ct, arr_clctn_ct),
    });
    return [
      line({ 'Total Households for Property Tax': { value: households(property.ttl_hs_hld), opens: true } }),
      line({
        ...thisYear(property),
        'Current Year Penalty Demand / Current Year Penalty Collection': opensPair(
          property.crnt_yr_pnlty_dmnd_ct,
          property.crnt_yr_pnlty_clctn_ct,
        ),
      }),
      line({
        ...arrears(property),
        'Arrear Penalty Demand / Arrear Penalty Collection': opensPair(
          property.arr_pnlty_dmnd_ct,
          property.arr_pnlty_clctn_ct,
        ),
      }),
      line({ '': { value: 'Water Tax', opens: true } }),
      line({ ...thisYear(water), ...arrears(water) }),
    ];
  };

const potholes: Lines = ({ tot, cmp, resData }: Partial<PotholeOptionSummary>) => [
  line({
    'Reported / Identified': tot,
    'Repaired / Completed': cmp,
    'In Progress': difference(tot, cmp),
  }),
  { heading: 'Road Type' },
  ...(resData ?? []).map(({ rd_typ_nm, total, completed }) => ({
    cells: [rd_typ_nm, total, completed, difference(total, completed)],
  })),
];

const waste = (withNames: boolean) =>
  eachRow<WasteTypeRow>((row) => {
    const heading = withNames ? row.wste_typ_nm : undefined;
    const received = { 1: 'Waste', 2: 'Waste', 3: 'Waste', 4: 'Quantity' }[row.wste_typ_id];
    if (!received) return [{ heading }];
    return [
      line(
        {
          [`${received} Received at Plant\n(In MT's)`]: opens(row.gnrtd_wt),
          "Processed\n(In MT's)": opens(row.prcsnd_wt),
          "Balance\n(In MT's)": row.unprcsd_wt,
        },
        { heading },
      ),
    ];
  });

/** How the cards look, by their key `hndlr_tx`. Other cards only show their title. */
export const OPTION_CARDS: Record<string, OptionCard | undefined> = {
  svm_attendanec: {
    icon: 'people',
    single: (data) => [presence(secretaries(data))],
    grouped: (data) => [
      presence(secretaries(data), 'Secretary Attendance'),
      presence(volunteers(data), 'Volunteers attendance'),
    ],
    titleBelow: true,
  },
  svm_attdnc: {
    icon: 'people',
    single: firstRow<SecretaryAttendanceCounts>((row) => [
      employees('Secretary attendance', row.scrtry_ttl, row.scrtry_prsnt, row.scrtry_absnt),
    ]),
  },
  ph_attendance: {
    icon: 'people',
    single: workers('Week off', { heading: 'PH Workers', icon: 'people' }),
    grouped: workers('Weekoff'),
  },
  Grievances: both('ticket', grievances),
  unauth_cnst: {
    icon: 'construct',
    single: firstRow<ConstructionOptionCounts>((row) => [
      line({ Total: opens(row.total), Open: opens(row.open), Close: row.closed }),
    ]),
  },
  kavelo_canteen: { ...both('restaurant', canteens), titleOnly: ['grouped'] },
  blackspots: {
    icon: 'flag',
    single: firstRow<BlackSpotOptionCounts>((row) => [
      line({
        'Master Blackspots': row.ttl_blck_spt_ct,
        Greenspots: row.ttl_grn_blck_spt_ct,
        'Active Blackspots': row.blck_spt_ct,
      }),
    ]),
  },
  abc: {
    icon: 'paw',
    single: firstRow<AbcOptionCounts>((row) => [
      line({
        'Total Stray Dogs': row.strlzd_vcnated,
        'Sterilized & Vaccinated': withShare(row.no_strlzd_vcnated, row.strlzd_vcnated),
        'To be Sterilized & Vaccinated': withShare(row.strilized, row.strlzd_vcnated),
      }),
    ]),
  },
  vehicle_tracking: {
    icon: 'bus',
    single: vehicles('Total Vehicles'),
    grouped: vehicles('Total vehicles'),
  },
  hsehld_wst_sgrtn: both('leaf', households('Waste Segregated Households')),
  svm_hsehld_wst_sgrtn: { icon: 'leaf', single: segregation('Door to Door Garbage Collection') },
  door_to_door_collection: { icon: 'trash', single: gates('Apartment'), grouped: gates('Appartement') },
  m_tax: { icon: 'cash', single: taxes((value) => formatNumber(value, 0)) },
  erp_tax: { icon: 'cash', single: notice },
  pthle_dta: both('trail-sign', potholes),
  waste_prccessing: { icon: 'sync', single: waste(true), grouped: waste(false) },
  tkt_dta: { ...both('ticket', notice), titleOnly: ['single', 'grouped'] },
  fnce_dta: { ...both('location', notice), titleOnly: ['single', 'grouped'] },
  unassessed_prprty: { icon: 'document-text', grouped: notice, titleOnly: ['grouped'] },
  underassessed_prprty: { icon: 'document-text', grouped: notice, titleOnly: ['grouped'] },
};
