import { count, firstRow } from '../card-lines';
import { OPTION_CARDS, employees, households, segregation, taxes, vehicles, workers } from '../option-cards';
import type { SecretaryAttendanceCounts } from '../work-dashboard.records';

/** How the department dashboard shows each kind of work. `undefined`: only the title. */
export const DEPARTMENT_CARDS: typeof OPTION_CARDS = {
  ...OPTION_CARDS,
  svm_attendanec: undefined,
  blackspots: undefined,
  abc: undefined,
  kavelo_canteen: { ...OPTION_CARDS['kavelo_canteen']!, titleOnly: undefined },
  svm_attdnc: {
    icon: 'people',
    single: firstRow<SecretaryAttendanceCounts>((row) => [
      employees('Secretary attendance', row.scrtry_ttl, row.scrtry_prsnt, row.scrtry_absnt),
      employees('Volunteers attendance', row.vlntr_ttl, row.vlntr_prsnt, row.vlntr_absnt),
    ]),
  },
  vehicle_tracking: { icon: 'bus', single: vehicles('Total vehicles'), grouped: vehicles('Total vehicles') },
  hsehld_wst_sgrtn: {
    icon: 'leaf',
    single: households('Waste Segregated Households'),
    grouped: households('Waste Segration Households'),
  },
  svm_hsehld_wst_sgrtn: { icon: 'leaf', single: segregation('Door to door Garbage Collection') },
  ph_attendance: { ...OPTION_CARDS['ph_attendance']!, grouped: workers('Week off') },
  m_tax: { icon: 'cash', single: taxes(count) },
};
