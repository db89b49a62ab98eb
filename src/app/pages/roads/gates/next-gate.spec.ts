import { incrementGateName } from './next-gate';

it.each([
  ['Gate-0', 'Gate-1'],
  ['Gate-9', 'Gate-10'],
  ['Gate-3-B', 'Gate-4'],
  ['Gate-', 'Gate-1'],
  ['Main', undefined],
  ['Gate-B', undefined],
])('incrementGateName(%s) returns %s', (highest, next) => expect(incrementGateName(highest)).toBe(next));
