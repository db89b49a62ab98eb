import { sameValue } from './same';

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
])('%o and %o are the same: %s', (a, b, isSame) => expect(sameValue(a, b)).toBe(isSame));
