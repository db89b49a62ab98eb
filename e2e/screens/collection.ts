import type { Screen } from '../screen.ts';

const COLLECTION_ADDRESS = '/app/tabs/d2dcollections';
const GATES_CARD = { handlerData: [{ svm_nm: 'Old Fort-9', tot_gtes: 3, res_gts: 3, res_cvrd: 1 }] };

export const screens: Screen[] = [
  [COLLECTION_ADDRESS, 'secretary', '/ 224'],
  [`${COLLECTION_ADDRESS}/garbageDtls`, 'secretary', 'Gandhi Nagar-1', { record: GATES_CARD }],
  [`${COLLECTION_ADDRESS}/garbageDtls`, 'secretary', 'Temple Street [45]', { taps: ['Streets'] }],
  [
    `${COLLECTION_ADDRESS}/garbageDtls`,
    'secretary',
    'Coverage overall Month',
    { taps: ['Streets', 'Temple Street [45]', '6-15'] },
  ],
  [`${COLLECTION_ADDRESS}/hsehldWstSgrtn`, 'commissioner', '6010'],
  [`${COLLECTION_ADDRESS}/hsehldWstSgrtn`, 'state', 'Devanagar'],
  [`${COLLECTION_ADDRESS}/svmhsehldWstSgrtn`, 'commissioner', 'Station Road-4'],
  [`${COLLECTION_ADDRESS}/svmhsehldWstSgrtn`, 'secretary', 'Total Houses', { taps: ['Add'] }],
  [`${COLLECTION_ADDRESS}/svmhsehldWstSgrtn`, 'state', 'ULB : Nandipura', { taps: ['Nandipura'] }],
  [`${COLLECTION_ADDRESS}/ward-sachivalyam`, 'commissioner', 'Lake View-3'],
];
