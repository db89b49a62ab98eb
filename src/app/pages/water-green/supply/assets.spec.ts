import type { Values } from '@app/ui/fields/fields';
import { TANKS, TERMINALS } from './assets';
import type { ConsumerTerminal } from './water.records';

const terminal = (ws_ct_id: number, ws_oht_id = 7) => ({ ws_ct_id, ws_oht_id }) as ConsumerTerminal;

it('refuses a fourth terminal of a tank, but not a change of the third', () => {
  const rows = [terminal(1), terminal(2), terminal(3), terminal(4, 8)];
  const refused = (record: Values) => TERMINALS.refused!(record, rows);
  expect(refused({ ws_oht_id: '7' })).toMatch('already has 3 terminals');
  expect(refused({ ws_oht_id: 8 })).toBeUndefined();
  expect(refused({ ws_oht_id: 7, ws_ct_id: 3 })).toBeUndefined();
});

it('tells a change from a new record by its id, and keeps its photo', () => {
  const tank = { ws_oht_nm: 'Hill', cpcty_ct: '40.5', ws_fltr_plnt_id: 2, lat: '16.5', lng: 80.6 };
  const sent = { name: 'Hill', ws_fltr_plnt_id: 2, lat: 16.5, lng: 80.6, capacity: 40.5 };
  expect(TANKS.request(tank)[1]).toEqual({ ...sent, imageUrl: '', tank_id: undefined });
  const stored = { ...tank, ws_oht_id: 9, imageUrl: '/old' };
  expect(TANKS.request(stored)[1]).toEqual({ ...sent, imageUrl: '/old', tank_id: '9' });
});
