import type {
  GateCoverageOptionCounts,
  SvmSegregationOptionCounts,
} from '../../src/app/pages/work-dashboard/work-dashboard.records.ts';
import { SANITATION, SECRETARIATS } from '../accounts.ts';
import type { Card, FiguresCall } from '../feature.ts';

const gates = ({ n }: FiguresCall): GateCoverageOptionCounts[] => [
  {
    res_gts: n(1240),
    res_cvrd: n(1105),
    com_gts: n(160),
    com_cvrd: n(131),
    tot_gtes: n(1400),
    svm_nm: SECRETARIATS[0].svm_nm,
  },
];

const segregation = ({ n }: FiguresCall): SvmSegregationOptionCounts[] => [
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

export const cards: Card[] = [
  {
    department: SANITATION,
    group: 'Collection',
    name: 'Door to Door Collection',
    address: 'app/tabs/d2dcollections',
    key: 'door_to_door_collection',
    figures: gates,
  },
  {
    department: SANITATION,
    group: 'Segregation',
    name: 'Waste Segregation',
    address: 'app/tabs/d2dcollections/svmhsehldWstSgrtn',
    key: 'svm_hsehld_wst_sgrtn',
    figures: segregation,
  },
  {
    department: SANITATION,
    group: 'Waste and Vehicles',
    name: 'Gate-wise Collection',
    address: 'app/tabs/d2dcollections/garbageDtls',
    key: 'door_to_door_collection',
    figures: gates,
  },
  {
    department: SANITATION,
    group: 'Waste and Vehicles',
    name: 'Household Waste',
    address: 'app/tabs/d2dcollections/hsehldWstSgrtn',
    key: 'hsehld_wst_sgrtn',
    figures: segregation,
  },
];
