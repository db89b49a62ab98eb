import type {
  ConsumerTerminal,
  FiltrationPlant,
  OverheadTank,
  WaterTestRow,
} from '@app/pages/water-green/supply/water.records';
import { Refusal } from '../api.ts';
import type { Api, Call } from '../api.ts';
import { day } from '../days.ts';
import type { MenuEntry } from '../feature.ts';
import { createTable } from '../table.ts';

const samplePoint = (i: number) => ({ lat: 16.506 + i / 700, lng: 80.628 + i / 900 });
const imageUrl = '/uploads/tank.svg';

const plants = createTable<FiltrationPlant>('ws_fltr_plnt_id', [
  { ws_fltr_plnt_nm: 'River Side Plant', cpcty_ct: 1200, imageUrl, ...samplePoint(1) },
  { ws_fltr_plnt_nm: 'Hill Plant', cpcty_ct: 800, ...samplePoint(4) },
]);
const tanks = createTable<OverheadTank>('ws_oht_id', [
  { ws_oht_nm: 'Hill Tank', ws_fltr_plnt_id: 1002, cpcty_ct: 90, imageUrl, ...samplePoint(2) },
  { ws_oht_nm: 'గాంధీ నగర్ ట్యాంక్', ws_fltr_plnt_id: 1001, cpcty_ct: 60, ...samplePoint(3) },
] as never);
const terminals = createTable<ConsumerTerminal>(
  'ws_ct_id',
  ['4-12', '4-13', '4-20'].map((hshld_nu, i) => ({
    hshld_nu,
    ws_oht_id: 1001,
    ...samplePoint(5 + i),
  })) as never,
);
/** Returns the time of a test, as the server writes it. */
const createTestTimes = (daysAgo: number) => {
  const time = new Date(`${day(daysAgo)}T06:30`).toISOString();
  return { qlty_rn_ts: time, crtd_ts: time };
};
const tests = createTable<WaterTestRow>('ws_qlty_rn_id', [
  {
    enty_id: 1001,
    enty_typ_txt: 'tank',
    ph_vl_ct: 7.1,
    chlrn_vl_ct: 0.6,
    ...createTestTimes(4),
    ws_dvc_id: 1,
  },
  {
    enty_id: 1001,
    enty_typ_txt: 'tank',
    ph_vl_ct: 9.1,
    chlrn_vl_ct: 0.1,
    nts_txt: 'Smells of iron',
    ...createTestTimes(12),
    ws_dvc_id: 2,
  },
  {
    enty_id: 1001,
    enty_typ_txt: 'plant',
    ph_vl_ct: 7.4,
    chlrn_vl_ct: 0.9,
    ...createTestTimes(5),
    ws_dvc_id: 1,
  },
] as never);

const plantNameOf = (id: unknown) =>
  plants.rows.find((it) => it.ws_fltr_plnt_id === Number(id))?.ws_fltr_plnt_nm;
const findTank = (id: unknown) => tanks.rows.find((it) => it.ws_oht_id === Number(id));

/** Changes the row with this `id`, or adds a row if there is none. */
function save<Row extends object>(
  of: ReturnType<typeof createTable<Row>>,
  key: string,
  id: unknown,
  row: Partial<Row>,
) {
  const found = id && of.rows.find((it) => String((it as Record<string, unknown>)[key]) === String(id));
  if (found) return Object.assign(found, row);
  return of.add({ body: row, me: { user: {} }, params: {} } as unknown as Call);
}

const parseTest = ({ body }: Call): Partial<WaterTestRow> => ({
  enty_id: body.entityId,
  enty_typ_txt: body.entityType,
  ph_vl_ct: body.phValue,
  chlrn_vl_ct: body.chlorineValue,
  nts_txt: body.notes,
  qlty_rn_ts: body.testDate,
  crtd_ts: body.createdAt ?? new Date().toISOString(),
  img_url_txt: body.imageUrl,
  ws_dvc_id: body.ws_dvc_id,
});

const withClientKeys = (test: WaterTestRow) => ({
  id: String(test.ws_qlty_rn_id),
  entityId: String(test.enty_id),
  entityType: test.enty_typ_txt,
  phValue: test.ph_vl_ct,
  chlorineValue: test.chlrn_vl_ct,
  notes: test.nts_txt,
  testDate: test.qlty_rn_ts,
  imageUrl: test.img_url_txt,
  ws_dvc_id: test.ws_dvc_id,
  createdAt: test.crtd_ts,
});

export const menu: MenuEntry[] = [
  {
    name: 'Water Service Management',
    address: '/water-service',
    icon: 'water',
    visibleTo: ['engineer'],
  },
];

export default (api: Api) =>
  api
    .get('water-service/getFiltrationPlants', () => plants.rows)
    .get('water-service/getOverheadTanks', () =>
      tanks.rows.map((it) => ({ ...it, ws_fltr_plnt_nm: plantNameOf(it.ws_fltr_plnt_id) })),
    )
    .get('water-service/getConsumerTerminals', () =>
      terminals.rows.map((it) => {
        const tank = findTank(it.ws_oht_id);
        return { ...it, ws_oht_nm: tank?.ws_oht_nm, ws_fltr_plnt_nm: plantNameOf(tank?.ws_fltr_plnt_id) };
      }),
    )
    .get('water-service/getDevices', () =>
      ['Pocket meter', 'Test strips'].map((ws_dvc_nm, i) => ({ ws_dvc_id: i + 1, ws_dvc_nm })),
    )
    .get('water-service/getWaterQualityTests', () => tests.rows.map(withClientKeys))
    .post('water-service/getWaterQualityTestsByEntity', ({ body }) =>
      tests.rows.filter(
        (it) => String(it.enty_id) === String(body.entityId) && it.enty_typ_txt === body.entityType,
      ),
    )
    .change('water-service/addFiltrationPlant', ({ body }) => {
      const {
        ws_fltr_plnt_nm,
        ws_fltr_plnt_lat: lat,
        ws_fltr_plnt_lng: lng,
        ws_fltr_plnt_img,
        capacity,
      } = body;
      const row = { ws_fltr_plnt_nm, lat, lng, imageUrl: ws_fltr_plnt_img, cpcty_ct: capacity };
      return { insertId: save(plants, 'ws_fltr_plnt_id', body.plnt_id, row).ws_fltr_plnt_id };
    })
    .change('water-service/addOverheadTank', ({ body }) => {
      const { name: ws_oht_nm, ws_fltr_plnt_id, lat, lng, imageUrl: photo, capacity: cpcty_ct } = body;
      const row = { ws_oht_nm, ws_fltr_plnt_id, lat, lng, imageUrl: photo, cpcty_ct };
      return { insertId: save(tanks, 'ws_oht_id', body.tank_id, row).ws_oht_id };
    })
    .change('water-service/addConsumerTerminal', ({ body }) => {
      const { houseNumber: hshld_nu, ws_oht_id, lat, lng, imageUrl: photo, terminalId } = body;
      const served = terminals.rows.filter(
        (it) => it.ws_oht_id === ws_oht_id && String(it.ws_ct_id) !== terminalId,
      );
      if (served.length > 2) throw new Refusal('This tank serves three houses already');
      const row = { hshld_nu, ws_oht_id, lat, lng, imageUrl: photo };
      return { insertId: save(terminals, 'ws_ct_id', terminalId, row).ws_ct_id };
    })
    .change('water-service/add/watertest', (call) => tests.add({ ...call, body: parseTest(call) }))
    .change('water-service/update/watertest', (call) =>
      save(tests, 'ws_qlty_rn_id', call.body.id, parseTest(call)),
    )
    .change('water-service/delete/watertest', ({ body }) => {
      const at = tests.rows.findIndex((it) => String(it.ws_qlty_rn_id) === String(body.id));
      if (at < 0) throw new Refusal('This test no longer exists');
      tests.rows.splice(at, 1);
    });
