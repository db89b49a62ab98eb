import type { Values } from '@app/ui/fields/fields';
import { PLANTS, TANKS, TERMINALS } from './assets';
import type { ConsumerTerminal } from './water.records';

const terminal = (ws_ct_id: number, ws_oht_id = 7) => ({ ws_ct_id, ws_oht_id }) as ConsumerTerminal;

it('TERMINALS.findRefusalReason() refuses a fourth terminal of the same tank', () => {
  const rows = [terminal(1), terminal(2), terminal(3), terminal(4, 8)];
  const refused = (record: Values) => TERMINALS.findRefusalReason!(record, rows);
  expect(refused({ ws_oht_id: '7' })).toMatch('already has 3 terminals');
  expect(refused({ ws_oht_id: 8 })).toBeUndefined();
  expect(refused({ ws_oht_id: 7, ws_ct_id: 3 })).toBeUndefined();
});

it('TANKS.request() sends the id of a tank that is already stored', () => {
  const tank = { ws_oht_nm: 'Hill', cpcty_ct: '40.5', ws_fltr_plnt_id: 2, lat: '16.5', lng: 80.6 };
  const sent = { name: 'Hill', ws_fltr_plnt_id: 2, lat: 16.5, lng: 80.6, capacity: 40.5 };
  expect(TANKS.request(tank)[1]).toEqual({ ...sent, imageUrl: '', tank_id: undefined });
  const stored = { ...tank, ws_oht_id: 9, imageUrl: '/old' };
  expect(TANKS.request(stored)[1]).toEqual({ ...sent, imageUrl: '/old', tank_id: '9' });
});

it('PLANTS.request() sends a stored capacity unchanged when it has a unit', () => {
  const plant = { ws_fltr_plnt_id: 1, ws_fltr_plnt_nm: 'Hill', lat: '16.50', lng: '80.60' };
  const sent = { ws_fltr_plnt_lat: 16.5, ws_fltr_plnt_lng: 80.6 };
  const of = (cpcty_ct: unknown) => PLANTS.request({ ...plant, cpcty_ct })[1];
  expect(of('1200 KL')).toMatchObject({ ...sent, ws_fltr_plnt_cap: '1200 KL', capacity: '1200 KL' });
  expect(of('7.20')).toMatchObject({ ...sent, ws_fltr_plnt_cap: 7.2, capacity: 7.2 });
  expect(TANKS.request({ ws_oht_id: 9, cpcty_ct: '1200 KL' })[1]).toMatchObject({ capacity: '1200 KL' });
});
