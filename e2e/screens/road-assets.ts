import type { Screen } from '../screen.ts';

const TEMPLE_STREET = 'Temple Street (Tar)';
const REPAIR = 'Repair, Temple Street';

export const screens: Screen[] = [
  ['/drains', 'secretary', 'Market Street (Cement)'],
  ['/drains/adddrains', 'secretary', 'Depth of drain(m)'],
  ['/footpath', 'secretary', 'Market Street (Cement)'],
  ['/footpath', 'secretary', 'Lakshmi Devi', { taps: [TEMPLE_STREET] }],
  ['/footpath', 'secretary', 'Upload Start Image', { taps: [TEMPLE_STREET, 'Add footpath'] }],
  ['/footpath', 'secretary', 'Water tank', { taps: [TEMPLE_STREET, '# 1001'] }],
  ['/footpath', 'secretary', 'Update Start Image', { taps: [TEMPLE_STREET, '# 1001', 'Edit'] }],
  ['/footpath', 'secretary', 'Final Long View', { taps: [TEMPLE_STREET, '# 1001', 'Raise work request'] }],
  ['/footpath', 'secretary', 'In Progress', { taps: ['Works'] }],
  ['/footpath', 'secretary', 'Upload final images', { taps: ['Works', REPAIR] }],
  ['/footpath', 'secretary', 'Damaged by the rain', { taps: ['Works', REPAIR, 'Timeline'] }],
  ['/footpath/addfootpath', 'secretary', 'Long View Start'],
  ['/kostelvimrodi', 'commissioner', 'Under Ground Drains'],
  ['/kostelvimrodi/dashboard', 'state', 'Choose a kind of asset first.'],
  ['/kostelvimrodi/dashboard', 'state', 'Devanagar', { record: { rte: 'ugd', txt: 'Under Ground Drains' } }],
  ['/kostelvimrodi/potholesData', 'commissioner', 'Nandipura -> Lake View-3'],
  ['/kostelvimrodi/roadsData', 'state', 'Gravel Roads', { record: { road: 'Municipal' } }],
  ['/kostelvimrodi/medians', 'secretary', 'Market Street (Cement)'],
  ['/kostelvimrodi/medians', 'state', 'Each ward secretariat has its own. Choose one first.'],
  ['/kostelvimrodi/medians/addmedians', 'secretary', 'Long View Start'],
  ['/kostelvimrodi/plantation', 'secretary', 'Market Street (Cement)'],
  ['/kostelvimrodi/plantation/addplantation', 'secretary', 'No.of Plants'],
  ['/streetlights', 'secretary', 'Market Street (Cement)'],
  ['/streetlights', 'secretary', 'Conventional', { taps: [TEMPLE_STREET, 'Add street light'] }],
  ['/streetlights/addstreetlights', 'secretary', 'Type of Light'],
  ['/ugd', 'secretary', 'Market Street (Cement)'],
  ['/ugd/addugds', 'secretary', 'Diameter of pipe(m)'],
];
