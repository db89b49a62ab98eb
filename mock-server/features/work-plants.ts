import type { WTPParameter, WTPParameterGroup } from '@app/pages/daily-work/plants/wtp/wtp.records';
import { distance } from '../../src/app/providers/position/point.ts';
import { SECRETARIATS } from '../accounts.ts';
import type { Api } from '../api.ts';
import type { MenuEntry } from '../feature.ts';
import { RUNS, TOWN_CENTRE, addPlace, findRun } from '../work.ts';

const createReading = (
  prmtr_nm: string,
  dta_type_nm: string,
  more?: Partial<WTPParameter>,
): WTPParameter => ({
  prmtr_nm,
  dta_type_nm,
  ...more,
});

const createChoice = (name: string, options: string[]) =>
  createReading(name, 'Single Select', {
    radiooptions: options.map((optn_nm, i) => ({ optn_id: i + 1, optn_nm })),
  });

/** The empty form for the daily readings at a water plant. */
const sheet = (): WTPParameterGroup[] => [
  ...['06:00 - 10:00', '10:00 - 14:00', '14:00 - 18:00'].map((hr_rge_nm) => ({
    hr_rge_nm,
    parameters: [
      createReading('pH', 'Decimal'),
      createReading('Residual chlorine (mg/l)', 'Decimal', { dflt_vle_tx: '0.2' }),
      createReading('Pumps running', 'Int'),
      createChoice('నీటి రంగు', ['Clear', 'Cloudy', 'Brown']),
      createReading('Log book', 'image'),
    ],
  })),
  {
    hr_rge_nm: null,
    parameters: [
      createReading('Operator on duty', 'Text'),
      createReading('Checks done', 'Multi Select'),
      createReading('Remarks', 'text_area'),
    ],
  },
];

/** Metres from `TOWN_CENTRE` to the edge of the town. There is no ward beyond. */
const TOWN_RADIUS_M = 5000;

export const menu: MenuEntry[] = [
  {
    name: 'Waste Figures',
    address: '/app/tabs/tickets/Location-Monitoring/category/stp',
    group: 'Monitoring',
    visibleTo: ['plant'],
  },
];

export default (api: Api) =>
  api
    .get('wf/tasks/wtp/:wflw_id/:date', ({ params: { wflw_id, date } }) => {
      const run = RUNS.find((run) => String(run.wflw_id) === wflw_id && run.day === date);
      return run?.sheet ?? sheet();
    })
    .change('wf/wtp/submit', ({ body }) => {
      findRun(body[0].wflw_rn_id).sheet = body;
    })
    .get('cityapp/chatbot/:lat/:lng/sachivalayam', ({ params: { lat, lng } }) => {
      const at = { lat: Number(lat), lng: Number(lng) };
      if (distance(TOWN_CENTRE, at) > TOWN_RADIUS_M) return { wrd: [], svm: [] };
      const svm = SECRETARIATS[Math.floor(at.lng * 200) % SECRETARIATS.length];
      return { wrd: [{ wrd_id: svm.svm_id - 490, wrd_nm: `Ward ${svm.svm_id - 490}` }], svm: [svm] };
    })
    .change('wf/add/blckSpts', ({ body, me }) => {
      const { fnce_nm: name, fnce_ctgry_id, lat, lng, images, svm_id } = body;
      addPlace({
        ...TOWN_CENTRE,
        ...(lat && { lat, lng }),
        name,
        fnce_ctgry_id,
        svm: SECRETARIATS.find((svm) => svm.svm_id === svm_id) ?? SECRETARIATS[0],
        fst_nm: me.user.fst_nm,
        usr_id: me.user.usr_id,
        photos: images.map(({ base64 }: { base64: string }) => base64),
      });
    });
