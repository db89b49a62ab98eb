import type { PlantDetails } from './plants.records';
import { changedPlant } from './plant-forms';

const PLANT = { plnt_id: 7, plnt_type_id: 3, cpcty_ct: 40, adrs_tx: 'Canal Road' } as PlantDetails;

it('sends a photo only if it is new, with its place', () => {
  const form = changedPlant({ ...PLANT, attachments: [{ base64: '/old.jpg' }] });
  const send = (changes: object) => form.request({ ...form.record, ...changes }, { at: {}, owner: {} })[1];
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
