import type { PlantDetails } from './plants.records';
import { changedPlant } from './plant-forms';

const PLANT = { plnt_id: 7, plnt_type_id: 3, cpcty_ct: 40, adrs_tx: 'Canal Road' } as PlantDetails;

it.each<[string, object, object, object]>([
  [
    'values that are no numbers',
    { tchn_mble_ph: '98480.22330', cpcty_ct: '1.2.3', dstnce_fm_ulm_ct: '07.50' },
    {},
    { tchn_mble_ph: '98480.22330', cpcty_ct: '1.2.3', dstnce_fm_ulm_ct: '07.50', adrs_tx: 'Mill Road' },
  ],
  ['a number in place of one', { cpcty_ct: '1.2.3' }, { cpcty_ct: '60.5' }, { cpcty_ct: 60.5 }],
  ['a box that nobody has touched', { lnd_lse_in: '1' }, {}, { lnd_lse_in: undefined }],
  ['a box that was cleared', { lnd_lse_in: '1' }, { lnd_lse_in: false }, { lnd_lse_in: 0 }],
  ['no type while none is chosen', { plnt_type_id: 0 }, {}, { plnt_type_id: undefined }],
])('changes one value of an old record, which has %s', (_, old, typed, sent) => {
  const form = changedPlant({ ...PLANT, ...old });
  const entered = { ...form.record, adrs_tx: 'Mill Road', ...typed };
  const [, body] = form.request(entered, { location: {}, owner: {} });
  expect({ lnd_lse_in: undefined, ...body }).toMatchObject(sent);
});

it('leaves empty what was never known of a plant, and nothing else', () => {
  const { fields = [] } = changedPlant({ ...PLANT, plnt_type_id: 0, adrs_tx: ' ' });
  expect(fields.filter(({ required }) => required).map(({ label }) => label)).toEqual(['Capacity']);
});

it('sends a photo only if it is new, with its place', () => {
  const form = changedPlant({ ...PLANT, attachments: [{ base64: '/old.jpg' }] });
  const send = (changes: object) =>
    form.request({ ...form.record, ...changes }, { location: {}, owner: {} })[1];
  const same = { plnt_id: 7, cpcty_ct: 50, adrs_tx: 'Canal Road', attachments: [] };
  expect(send({ cpcty_ct: '50', lat: 16, lng: 80 })).toMatchObject(same);
  expect(send({ cpcty_ct: '50', lat: 16, lng: 80 })).not.toHaveProperty('lat');
  const photo = { base64: 'data:image/jpeg' };
  expect(send({ photo, lat: 16, lng: 80 })).toMatchObject({
    lat: 16,
    lng: 80,
    attachments: [photo],
  });
});
