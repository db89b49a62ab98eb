import { environment } from '@environment';
import { fullUrl, safePageUrl } from './file-urls';

it("fullUrl() adds the server's address only when the file's address has no host", () => {
  const whole = [
    'https://photos.example/1.jpg',
    '//photos.example/1.jpg',
    'data:image/png;base64,AA==',
    'blob:x',
    '',
  ];
  expect(whole.map(fullUrl)).toEqual(whole);
  expect(['/uploads/1.jpg', 'uploads/1.jpg'].map(fullUrl)).toEqual(
    Array(2).fill(`${environment.origin}/uploads/1.jpg`),
  );
  expect([null, undefined].map(fullUrl)).toEqual(['', '']);
});

it('safePageUrl() returns undefined for links that could run code, such as javascript:', () => {
  const pages = ['https://photos.example/1.pdf', '//photos.example/1.pdf', '/uploads/1.pdf', 'uploads/1.pdf'];
  const traps = ['javascript:alert(1)', 'data:text/html,x', 'blob:x', 'Intent:#Intent;end', 'file:///a', ''];
  expect([...pages, ...traps, undefined].filter(safePageUrl)).toEqual(pages);
});
