/*
 * Produces three sample vehicles for a secretariat code, together with their trips and a card of
 * totals. The list is built anew for each call, so the detail route and the card agree without
 * shared state. The code affects just the secretariat's fields; vehicles and trips are otherwise
 * the same everywhere.
 */
import type { TripRecord, VehicleRecord } from '@app/pages/waste/vehicles/vts.records';
import type { VehicleOptionCounts } from '@app/pages/start/dashboard/work-dashboard.records';
import { SANITATION_DEPARTMENT, SECRETARIATS } from '../accounts.ts';
import type { Api } from '../api.ts';
import type { Card } from '../feature.ts';
import { ESCALATION_USERS, formatMoment } from '../tickets.ts';

const DRIVERS = ['Yusuf M.', 'నరేష్', 'Peter D.'];

/**
 * Position `i` links the parallel lists, so a fourth vehicle needs a fourth value in each. An
 * unknown code leaves `svm_nm` undefined but still returns vehicles. The travel date is the part
 * of the current moment before the comma.
 */
const vehiclesOf = (svm_qdrns_cd: string): VehicleRecord[] =>
  ['Tipper TP-14', 'Auto AT-07', 'Compactor CP-02'].map((asrt_nm, i) => ({
    asrt_nm,
    asrt_ctgry_nm: ['Tipper', 'Auto Tipper', 'Compactor'][i],
    svm_nm: SECRETARIATS.find(({ svm_qdrn_cd }) => svm_qdrn_cd === svm_qdrns_cd)?.svm_nm,
    svm_qdrns_cd,
    sts: i === 2 ? 'In Repair' : 'Active',
    opr_sts: ['Moving', 'Stopped', 'Idle'][i],
    dist_trvld: [18.4, 7.9, 0][i],
    trvl_dt: formatMoment().split(',')[0],
    crw_nm: DRIVERS[i],
    crw_ph: `900000004${i}`,
    trps_ct: 3 - i,
    lat: 16.503 + i / 500,
    lng: 80.626 + i / 700,
  }));

/**
 * One trip for each stage. The trip in progress has no actual end, and the assigned one has no
 * actual times at all.
 */
const SAMPLE_TRIPS: TripRecord[] = [
  {
    trp_sqnc_nu: 1,
    trp_status: 'Closed',
    strt_fnce_nm: 'Gandhi Nagar Depot',
    end_fnce_nm: 'Transfer Station',
    sch_start: '06:00',
    sch_end: '08:00',
    actl_strt_ts: '06:10',
    actl_end_ts: '08:05',
    actl_trvl_dstne_ct: 9.2,
    trp_strt_in: 1,
    rt_dvtn: '0.4 KM',
  },
  {
    trp_sqnc_nu: 2,
    trp_status: 'In Progress',
    strt_fnce_nm: 'Vegetable Market',
    end_fnce_nm: 'Transfer Station',
    sch_start: '10:00',
    sch_end: '11:30',
    actl_strt_ts: '10:02',
    trp_strt_in: 1,
    rt_dvtn: '0 KM',
  },
  {
    trp_sqnc_nu: 3,
    trp_status: 'Assigned',
    strt_fnce_nm: 'పాత బస్తీ',
    end_fnce_nm: 'Transfer Station',
    sch_start: '15:00',
    sch_end: '16:30',
  },
];

export const cards: Card[] = [
  {
    department: SANITATION_DEPARTMENT,
    group: 'Waste and Vehicles',
    name: 'Vehicle Details',
    visibleTo: ['commissioner'],
    // The municipal server's address for this screen. The app translates it with `toAppAddress()`.
    address: 'vts/live',
    key: 'vehicle_tracking',
    createFigures({ params }): VehicleOptionCounts[] {
      const vehicles = vehiclesOf(params['code']);
      // From the samples: 3 vehicles, 2 of them active because the third is in repair, and 18.4 +
      // 7.9 + 0 = 26.3, rounded to 26.
      return [
        {
          tot_veh: vehicles.length,
          active_veh_ct: vehicles.filter(({ sts }) => sts === 'Active').length,
          trvld_dist: Math.round(vehicles.reduce((sum, { dist_trvld }) => sum + Number(dist_trvld), 0)),
        },
      ];
    },
  },
];

/**
 * The trips do not depend on the code, and the escalation users on neither category nor code.
 */
export default (api: Api) =>
  api
    .get('vts/svmVehiclesDetails/:code', ({ params }) => ({
      vehDtls: vehiclesOf(params['code']),
      trpDtls: SAMPLE_TRIPS,
    }))
    .get('support/vehicle/Escalations/users/:category/:code', () => [ESCALATION_USERS]);
