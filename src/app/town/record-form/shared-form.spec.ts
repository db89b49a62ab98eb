import { said } from './shared-form';

it('tells a photo from none', () => {
  const form = { photos: [{ caption: 'Test Image', photo: 'url' }] };
  expect(said(form, {}, ['url'], { url: '/uploads/tap.png' })).toBe('Test Image');
  expect(said(form, {}, ['url'], { url: '' })).toBe('Test Image: –');
});
