import type { Screen } from '../screen.ts';

const WASTE_GENERATOR = {
  bwg_id: 1001,
  bwg_nm: 'Hotel Godavari',
  bwg_ctgry_nm: 'Hotel',
  aprx_wght: 140,
  formatted_date: '13 Nov 2026',
};
const DUSTBIN = { dstn_lctn_id: 1001, lctn_nm: 'Bus Stand gate', formatted_date: '23 Nov 2026' };
const DRAIN = { swd_id: 1001, lctn_nm: 'Temple Street culvert', i_ts: '18 Nov 2026' };

export const screens: Screen[] = [
  ['/bulkwaste/home', 'secretary', 'Hotel Godavari'],
  ['/bulkwaste/add-bwg', 'secretary', 'Type of BWG'],
  ['/bulkwaste/details', 'secretary', 'Choose a generator from the list.'],
  ['/bulkwaste/details', 'secretary', "60 kg's", { record: WASTE_GENERATOR }],
  ['/dustbin', 'secretary', 'Bus Stand gate'],
  ['/dustbin/add', 'secretary', '(Long view)'],
  ['/dustbin/add', 'commissioner', 'Choose one first'],
  ['/dustbin/details', 'secretary', 'Bin Removed From Location', { record: DUSTBIN }],
  ['/parks', 'secretary', 'Lake Park'],
  ['/parks', 'secretary', 'Capture Images 0/5', { taps: ['Add'] }],
  ['/parks', 'secretary', 'Close', { taps: ['View on map'] }],
  ['/parks', 'state', 'Select ULB'],
  ['/public-wells', 'secretary', 'Temple well'],
  ['/public-wells', 'secretary', 'Utility of Source Water Used as?', { taps: ['Add'] }],
  ['/strom-water-drains', 'secretary', 'Temple Street culvert'],
  ['/strom-water-drains/add-strom-water', 'secretary', 'Is SWD Exist in Ward Secretariat?'],
  ['/strom-water-drains/details', 'secretary', 'Before Image', { record: DRAIN }],
  ['/water-bodies', 'secretary', 'Nandi Cheruvu'],
  ['/water-bodies', 'secretary', 'Encroachments', { taps: ['Add'] }],
];
