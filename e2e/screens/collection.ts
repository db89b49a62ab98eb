import type { Screen } from '../screen.ts';

const COLLECTION = '/app/tabs/d2dcollections';
const GATES_CARD = { handlerData: [{ svm_nm: 'Old Fort-9', tot_gtes: 3, res_gts: 3, res_cvrd: 1 }] };

export const screens: Screen[] = [
  [COLLECTION, 'secretary', '/ 224'],
  [`${COLLECTION}/garbageDtls`, 'secretary', 'Gandhi Nagar-1', { record: GATES_CARD }],
  [`${COLLECTION}/garbageDtls`, 'secretary', 'Temple Street [45]', { taps: ['Streets'] }],
  [
    `${COLLECTION}/garbageDtls`,
    'secretary',
    'Coverage overall Month',
    { taps: ['Streets', 'Temple Street [45]', '6-15'] },
  ],
  [`${COLLECTION}/hsehldWstSgrtn`, 'commissioner', '6010'],
  [`${COLLECTION}/hsehldWstSgrtn`, 'state', 'Devanagar'],
  [`${COLLECTION}/svmhsehldWstSgrtn`, 'commissioner', 'Station Road-4'],
  [`${COLLECTION}/svmhsehldWstSgrtn`, 'secretary', 'Total Houses', { taps: ['Add'] }],
  [`${COLLECTION}/svmhsehldWstSgrtn`, 'state', 'ULB : Nandipura', { taps: ['Nandipura'] }],
  [`${COLLECTION}/ward-sachivalyam`, 'commissioner', 'Lake View-3'],
];
