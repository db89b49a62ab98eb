import type { PlantDetails } from './plants.records';
import { createPlantEditForm } from './plant-forms';

const PLANT = { plnt_id: 7, plnt_type_id: 3, cpcty_ct: 40, adrs_tx: 'Canal Road' } as PlantDetails;

it.each<[string, object, object, object]>([
  [
    'malformed numbers unchanged',
    { tchn_mble_ph: '98480.22330', cpcty_ct: '1.2.3', dstnce_fm_ulm_ct: '07.50' },
    {},
    { tchn_mble_ph: '98480.22330', cpcty_ct: '1.2.3', dstnce_fm_ulm_ct: '07.50', adrs_tx: 'Mill Road' },
  ],
  ['a corrected number as a number', { cpcty_ct: '1.2.3' }, { cpcty_ct: '60.5' }, { cpcty_ct: 60.5 }],
  ['no value for an untouched checkbox', { lnd_lse_in: '1' }, {}, { lnd_lse_in: undefined }],
  ['0 for a cleared checkbox', { lnd_lse_in: '1' }, { lnd_lse_in: false }, { lnd_lse_in: 0 }],
  ['no type when none is selected', { plnt_type_id: 0 }, {}, { plnt_type_id: undefined }],
])('the form of createPlantEditForm() sends %s', (_, old, typed, sent) => {
  const form = createPlantEditForm({ ...PLANT, ...old });
  const entered = { ...form.record, adrs_tx: 'Mill Road', ...typed };
  const [, body] = form.request(entered, { location: {}, owner: {} });
  expect({ lnd_lse_in: undefined, ...body }).toMatchObject(sent);
});

it('createPlantEditForm() requires no value that the plant never had', () => {
  const { fields = [] } = createPlantEditForm({ ...PLANT, plnt_type_id: 0, adrs_tx: ' ' });
  expect(fields.filter(({ required }) => required).map(({ label }) => label)).toEqual(['Capacity']);
});

it('createPlantEditForm() sends a photo only when it is new', () => {
  const form = createPlantEditForm({ ...PLANT, attachments: [{ base64: '/old.jpg' }] });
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
