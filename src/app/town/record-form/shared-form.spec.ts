import { describeValues, sharedRecordOf } from './shared-form';

it('describeValues() returns "–" for a missing photo', () => {
  const form = { photos: [{ caption: 'Test Image', photo: 'url' }] };
  expect(describeValues(form, {}, ['url'], { url: '/uploads/tap.png' })).toBe('Test Image');
  expect(describeValues(form, {}, ['url'], { url: '' })).toBe('Test Image: –');
});

it('describeValues() returns how far a location was moved', () => {
  const form = { fields: [{ key: 'name', label: 'Name' }] };
  const tank = { name: 'Hill Tank', lat: 16.5, lng: 80.6 };
  expect(describeValues(form, {}, ['name', 'lat', 'lng'], tank)).toBe(
    'Name: Hill Tank, Location: 16.50000, 80.60000',
  );
  const moved = (lat: number, lng: number) => describeValues({ record: tank }, {}, ['lat'], { lat, lng });
  expect(moved(16.501, 80.6)).toBe('Location: 111 m north of where it was');
  expect(moved(16.5, 80.599)).toBe('Location: 107 m west of where it was');
  expect(moved(16.5, 80.6)).toBe('Location: where it was');
});

it('sharedRecordOf() groups latitude and longitude as one value', () => {
  const form = { name: 'tank 7', heading: 'Edit', request: () => ['tank', {}] as const };
  const { valueGroups } = sharedRecordOf({ ...form, reread: async () => undefined }, () => ({}));
  expect(valueGroups).toEqual([['lat', 'lng']]);
});

it('describeValues() leaves out values without a label', () => {
  expect(describeValues({}, {}, ['wrk_id'], { wrk_id: 1015 })).toBe('');
});
