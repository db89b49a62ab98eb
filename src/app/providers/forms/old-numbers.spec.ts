import { TestBed } from '@angular/core/testing';
import { get, keys, set } from 'idb-keyval';
import { KeyValueStore } from '../device/key-value-store';
import { removeOldNumbers } from './old-numbers';

const NUMBER = '123412341234';
const owner = (aadhaar_nu: string) => ({ ownr_nm: 'Sita', aadhaar_nu });

it('removes Aadhaar numbers from the drafts of all users, and leaves everything else alone', async () => {
  const text = 'House Number: 50000-1, Owner : 12341234, Owner Sita: Sita 9000010001';
  const others = {
    'entry/9/501/assessment 1016/record': { 'owner 5': owner('#1234') },
    'entry/9/501/assessment 1016/ about': { text },
    'entry/9/501/assessment 1015/photos': [{ image: new Blob(['photo']) }],
    'entry/9/501/close 7/remarks': NUMBER,
  };
  const drafts = {
    'entry/9/501/assessment 1015/record': { hs_nu: '4', 'owner new1': owner(NUMBER) },
    'entry/9/501/assessment 1015/ sent': { entered: JSON.stringify(owner(NUMBER)), to: null },
    'entry/9/501/assessment 1015/ about': { text: `${text} ${NUMBER}`, at: '/' },
    'entry/8/502/flats of 7/units': [{ assessment: { owners: [owner(NUMBER)] } }],
  };
  for (const [key, value] of Object.entries({ ...others, ...drafts })) await set(key, value);
  const before = await keys();
  await removeOldNumbers(TestBed.inject(KeyValueStore));

  const stored = await Promise.all(Object.keys(drafts).map((key) => get(key)));
  expect(JSON.stringify(stored)).not.toContain('12341234');
  expect(stored[0]).toMatchObject({ hs_nu: '4', 'owner new1': { ownr_nm: 'Sita' } });
  expect(stored[2]).toEqual({ text: 'House Number: 50000-1', at: '/' });
  expect(await Promise.all(Object.keys(others).map((key) => get(key)))).toEqual(Object.values(others));
  expect(await keys()).toEqual(before);
});
