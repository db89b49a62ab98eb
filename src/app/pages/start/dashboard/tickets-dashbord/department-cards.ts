import { countOrZero, linesOfFirstRow } from '../card-lines';
import {
  OPTION_CARDS,
  employeeAttendanceLine,
  householdLines,
  wasteSegregationLines,
  taxLines,
  vehicleLines,
  workerAttendanceLines,
} from '../option-cards';
import type { SecretaryAttendanceCounts } from '../work-dashboard.records';

/** How the department dashboard shows each kind of work. `undefined`: only the title. */
export const DEPARTMENT_CARDS: typeof OPTION_CARDS = {
  ...OPTION_CARDS,
  svm_attendanec: undefined,
  blackspots: undefined,
  abc: undefined,
  kavelo_canteen: { ...OPTION_CARDS['kavelo_canteen']!, layoutsWithOnlyTitleTappable: undefined },
  svm_attdnc: {
    icon: 'people',
    ownCard: linesOfFirstRow<SecretaryAttendanceCounts>((row) => [
      employeeAttendanceLine('Secretary attendance', row.scrtry_ttl, row.scrtry_prsnt, row.scrtry_absnt),
      employeeAttendanceLine('Volunteers attendance', row.vlntr_ttl, row.vlntr_prsnt, row.vlntr_absnt),
    ]),
  },
  vehicle_tracking: {
    icon: 'bus',
    ownCard: vehicleLines('Total vehicles'),
    sharedCard: vehicleLines('Total vehicles'),
  },
  hsehld_wst_sgrtn: {
    icon: 'leaf',
    ownCard: householdLines('Waste Segregated Households'),
    sharedCard: householdLines('Waste Segration Households'),
  },
  svm_hsehld_wst_sgrtn: { icon: 'leaf', ownCard: wasteSegregationLines('Door to door Garbage Collection') },
  ph_attendance: { ...OPTION_CARDS['ph_attendance']!, sharedCard: workerAttendanceLines('Week off') },
  m_tax: { icon: 'cash', ownCard: taxLines(countOrZero) },
};
