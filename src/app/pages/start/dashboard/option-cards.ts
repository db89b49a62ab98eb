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
  LineBuilder,
  OptionCard,
  OptionalCount,
  countOrEmpty,
  difference,
  linesOfEachRow,
  linesOfFirstRow,
  figureLine,
  tappableCount,
  tappablePair,
  countWithShare,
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

export const integrationNotice: LineBuilder = () => [{ text: 'Integration in progress' }];

const cardWithSameLines = (icon: string, lines: LineBuilder): OptionCard => ({
  icon,
  ownCard: lines,
  sharedCard: lines,
});

type AttendanceCounts = [total: OptionalCount, present: OptionalCount];

const secretaryAttendanceOf = ({ counts, emp_cnt }: SecretariatAttendanceSummary): AttendanceCounts =>
  emp_cnt ? [emp_cnt.total_emp, emp_cnt.total_prsnt] : [counts?.TOT_SEC_EMP_CNT, counts?.TOT_SEC_EMP_IN];

const volunteerAttendanceOf = ({ counts = {} }: SecretariatAttendanceSummary): AttendanceCounts =>
  Number(counts.total_emp)
    ? [counts.total_emp, counts.total_prsnt]
    : [counts.TOT_SEC_VV_CNT, counts.TOT_VOL_IN];

const attendanceLine = ([total, present]: AttendanceCounts, heading?: string) =>
  figureLine({ Total: total, Present: present, Absent: difference(total, present) }, { heading });

export const employeeAttendanceLine = (
  heading: string,
  total: OptionalCount,
  present: OptionalCount,
  absent: OptionalCount,
): CardLine =>
  figureLine(
    { 'Total employees': total, 'Present employees': present, 'Absent employees': absent },
    { heading },
  );

const grievanceLines = linesOfFirstRow<GrievanceOptionCounts>((row) => [
  figureLine({
    'Total Tickets': tappableCount(row.total),
    'Open Tickets': tappableCount(row.inprogress),
    'Closed Tickets': row.closed,
  }),
  figureLine(
    {
      'Level 1 escalations': tappableCount(row.lvl1_escld_ct),
      'Level 2 escalations': tappableCount(row.lvl2_escld_ct),
      'Level 3 escalations': row.lvl3_escld_ct,
    },
    { hasLineAbove: true },
  ),
]);

const canteenLines = linesOfFirstRow<CanteenOptionCounts>((row) => [
  figureLine({
    'Total canteens': row.ttl_lctn_ct,
    Completed: row.ttl_cmp_lctn_ct,
    Pending: row.ttl_pndn_lctn_ct,
  }),
]);

export const vehicleLines = (total: string) =>
  linesOfFirstRow<VehicleOptionCounts>((row) => [
    figureLine({
      [total]: countOrEmpty(row.tot_veh),
      Active: countOrEmpty(row.active_veh_ct),
      'Distance Traveled': row.trvld_dist,
    }),
  ]);

export const householdLines = (segregated: string) =>
  linesOfFirstRow<HouseholdSegregationOptionCounts>((row) => [
    figureLine({
      'Total Households': row.tot_hshlds_ct,
      'Waste Collected Households': row.clctd_hshlds_ct,
      [segregated]: row.sgrtd_hshlds_ct,
    }),
  ]);

export const wasteSegregationLines = (collection: string) =>
  linesOfFirstRow<SvmSegregationOptionCounts>((row) => [
    figureLine(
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
    figureLine(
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

export const workerAttendanceLines = (weekOff: string, heading?: CardLine) =>
  linesOfEachRow<DesignationAttendanceRow>((row) => [
    figureLine(
      { Total: row.tot_emp, Present: row.prsnt_ct, Absent: row.ab_ct, [weekOff]: row.wkf_ct },
      heading ?? { heading: row.dsgn_nm },
    ),
  ]);

const gateLines = (apartments: string) =>
  linesOfFirstRow<GateCoverageOptionCounts>((row) => {
    const gatesOf = (heading: string, icon: string, total: OptionalCount, covered: OptionalCount) =>
      figureLine(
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

export const taxLines =
  (households: (value: OptionalCount) => string | number): LineBuilder =>
  (data) => {
    const [property = {}, water = {}]: Partial<TaxOptionCounts>[] = Array.isArray(data) ? data : [];
    const thisYear = ({ crnt_yr_dmnd_ct, crnt_yr_clctn_ct }: Partial<TaxOptionCounts>) => ({
      'Current Year Demand / Current Year Collection': tappablePair(crnt_yr_dmnd_ct, crnt_yr_clctn_ct),
    });
    const arrears = ({ arr_dmnd_ct, arr_clctn_ct }: Partial<TaxOptionCounts>) => ({
      'Arrear Demand / Arrear Collection': tappablePair(arr_dmnd_ct, arr_clctn_ct),
    });
    return [
      figureLine({
        'Total Households for Property Tax': { value: households(property.ttl_hs_hld), opensScreen: true },
      }),
      figureLine({
        ...thisYear(property),
        'Current Year Penalty Demand / Current Year Penalty Collection': tappablePair(
          property.crnt_yr_pnlty_dmnd_ct,
          property.crnt_yr_pnlty_clctn_ct,
        ),
      }),
      figureLine({
        ...arrears(property),
        'Arrear Penalty Demand / Arrear Penalty Collection': tappablePair(
          property.arr_pnlty_dmnd_ct,
          property.arr_pnlty_clctn_ct,
        ),
      }),
      figureLine({ '': { value: 'Water Tax', opensScreen: true } }),
      figureLine({ ...thisYear(water), ...arrears(water) }),
    ];
  };

const potholeLines: LineBuilder = ({ tot, cmp, resData }: Partial<PotholeOptionSummary>) => [
  figureLine({
    'Reported / Identified': tot,
    'Repaired / Completed': cmp,
    'In Progress': difference(tot, cmp),
  }),
  { heading: 'Road Type' },
  ...(resData ?? []).map(({ rd_typ_nm, total, completed }) => ({
    cells: [rd_typ_nm, total, completed, difference(total, completed)],
  })),
];

const wasteLines = (withNames: boolean) =>
  linesOfEachRow<WasteTypeRow>((row) => {
    const heading = withNames ? row.wste_typ_nm : undefined;
    const received = { 1: 'Waste', 2: 'Waste', 3: 'Waste', 4: 'Quantity' }[row.wste_typ_id];
    if (!received) return [{ heading }];
    return [
      figureLine(
        {
          [`${received} Received at Plant\n(In MT's)`]: tappableCount(row.gnrtd_wt),
          "Processed\n(In MT's)": tappableCount(row.prcsnd_wt),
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
    ownCard: (data) => [attendanceLine(secretaryAttendanceOf(data))],
    sharedCard: (data) => [
      attendanceLine(secretaryAttendanceOf(data), 'Secretary Attendance'),
      attendanceLine(volunteerAttendanceOf(data), 'Volunteers attendance'),
    ],
    isTitleBelow: true,
  },
  svm_attdnc: {
    icon: 'people',
    ownCard: linesOfFirstRow<SecretaryAttendanceCounts>((row) => [
      employeeAttendanceLine('Secretary attendance', row.scrtry_ttl, row.scrtry_prsnt, row.scrtry_absnt),
    ]),
  },
  ph_attendance: {
    icon: 'people',
    ownCard: workerAttendanceLines('Week off', { heading: 'PH Workers', icon: 'people' }),
    sharedCard: workerAttendanceLines('Weekoff'),
  },
  Grievances: cardWithSameLines('ticket', grievanceLines),
  unauth_cnst: {
    icon: 'construct',
    ownCard: linesOfFirstRow<ConstructionOptionCounts>((row) => [
      figureLine({ Total: tappableCount(row.total), Open: tappableCount(row.open), Close: row.closed }),
    ]),
  },
  kavelo_canteen: {
    ...cardWithSameLines('restaurant', canteenLines),
    layoutsWithOnlyTitleTappable: ['sharedCard'],
  },
  blackspots: {
    icon: 'flag',
    ownCard: linesOfFirstRow<BlackSpotOptionCounts>((row) => [
      figureLine({
        'Master Blackspots': row.ttl_blck_spt_ct,
        Greenspots: row.ttl_grn_blck_spt_ct,
        'Active Blackspots': row.blck_spt_ct,
      }),
    ]),
  },
  abc: {
    icon: 'paw',
    ownCard: linesOfFirstRow<AbcOptionCounts>((row) => [
      figureLine({
        'Total Stray Dogs': row.strlzd_vcnated,
        'Sterilized & Vaccinated': countWithShare(row.no_strlzd_vcnated, row.strlzd_vcnated),
        'To be Sterilized & Vaccinated': countWithShare(row.strilized, row.strlzd_vcnated),
      }),
    ]),
  },
  vehicle_tracking: {
    icon: 'bus',
    ownCard: vehicleLines('Total Vehicles'),
    sharedCard: vehicleLines('Total vehicles'),
  },
  hsehld_wst_sgrtn: cardWithSameLines('leaf', householdLines('Waste Segregated Households')),
  svm_hsehld_wst_sgrtn: { icon: 'leaf', ownCard: wasteSegregationLines('Door to Door Garbage Collection') },
  door_to_door_collection: {
    icon: 'trash',
    ownCard: gateLines('Apartment'),
    sharedCard: gateLines('Appartement'),
  },
  m_tax: { icon: 'cash', ownCard: taxLines((value) => formatNumber(value, 0)) },
  erp_tax: { icon: 'cash', ownCard: integrationNotice },
  pthle_dta: cardWithSameLines('trail-sign', potholeLines),
  waste_prccessing: { icon: 'sync', ownCard: wasteLines(true), sharedCard: wasteLines(false) },
  tkt_dta: {
    ...cardWithSameLines('ticket', integrationNotice),
    layoutsWithOnlyTitleTappable: ['ownCard', 'sharedCard'],
  },
  fnce_dta: {
    ...cardWithSameLines('location', integrationNotice),
    layoutsWithOnlyTitleTappable: ['ownCard', 'sharedCard'],
  },
  unassessed_prprty: {
    icon: 'document-text',
    sharedCard: integrationNotice,
    layoutsWithOnlyTitleTappable: ['sharedCard'],
  },
  underassessed_prprty: {
    icon: 'document-text',
    sharedCard: integrationNotice,
    layoutsWithOnlyTitleTappable: ['sharedCard'],
  },
};
