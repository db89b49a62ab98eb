import { environment } from '@environment';
import { atServer, pageAt } from './at-server';

it('looks for a file without a host at the server, and leaves whole addresses as they are', () => {
  const whole = [
    'https://photos.example/1.jpg',
    '//photos.example/1.jpg',
    'data:image/png;base64,AA==',
    'blob:x',
    '',
  ];
  expect(whole.map(atServer)).toEqual(whole);
  expect(['/uploads/1.jpg', 'uploads/1.jpg'].map(atServer)).toEqual(
    Array(2).fill(`${environment.origin}/uploads/1.jpg`),
  );
  expect([null, undefined].map(atServer)).toEqual(['', '']);
});

it('opens pages of the web, and nothing that could run here', () => {
  const pages = ['https://photos.example/1.pdf', '//photos.example/1.pdf', '/uploads/1.pdf', 'uploads/1.pdf'];
  const traps = ['javascript:alert(1)', 'data:text/html,x', 'blob:x', 'Intent:#Intent;end', 'file:///a', ''];
  expect([...pages, ...traps, undefined].filter(pageAt)).toEqual(pages);
});
