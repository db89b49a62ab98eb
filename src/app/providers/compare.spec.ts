import { mentionsAnyFile, simplifyTexts, sameValue } from './compare';

it.each([
  ['Lake Park', ' Lake Park ', true],
  ['4.50', 4.5, true],
  [null, '', true],
  [undefined, null, true],
  ['', 0, false],
  ['4', '5', false],
  [16.5061234567, 16.506123, true],
  ['a', 'b', false],
  [{ lat: 1 }, { lat: 1 }, true],
  [{ fl_name: null }, { fl_name: '' }, true],
  [['a'], ['b'], false],
])('sameValue(%j, %j) returns %s', (a, b, isSame) => expect(sameValue(a, b)).toBe(isSame));

it.each([
  ["It's open & smells", 'IT&#39;S OPEN &amp; SMELLS ', true],
  [
    'The drain beside the school is full, and its cover is broken',
    'The drain beside the school is full, and its cove',
    true,
  ],
  ['4-2 & 4-3', '4-2 &amp; 4-3', true],
  ['4-10', '41-0', false],
  ['పార్కు', 'పార్క్', false],
])('sameValue() returns $2 for "$0" and "$1" after simplifyTexts()', (sent, stored, isLike) =>
  expect(sameValue(simplifyTexts({ it: sent }).it, simplifyTexts({ it: stored }).it)).toBe(isLike),
);

it.each([
  ['/uploads/7.jpg', true],
  ['uploads/7.jpg', true],
  ['https://other.in/uploads/7.jpg', true],
  ['/uploads/17.jpg', false],
  ['/uploads/7.jpg.bak', false],
  ['/uploads/8.jpg', false],
])('mentionsAnyFile() returns $1 for /uploads/7.jpg when the record contains the photo $0', (url, isIts) =>
  expect(mentionsAnyFile({ photos: [{ url }] }, ['https://a.b/uploads/7.jpg'])).toBe(isIts),
);
