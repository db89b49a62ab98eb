import { changesIn, merged } from './changes';

it.each([
  ['a value that only the user has changed', { name: 'b' }, { name: 'a', cap: 1 }, { name: 'b', cap: 1 }, []],
  ['a value that only a colleague has changed', { cap: 2 }, { name: 'x', cap: 1 }, { name: 'x', cap: 2 }, []],
  ['a value that both have changed', { name: 'b' }, { name: 'c', cap: 1 }, { name: 'b', cap: 1 }, ['name']],
  ['a value that both have made the same', { name: 'b' }, { name: 'b ', cap: 1 }, { name: 'b', cap: 1 }, []],
])('%s', (_, changes, now, record, clashes) => {
  expect(merged({ name: 'a', cap: 1 }, changes, now)).toEqual({ record, clashes });
});

it.each([
  ['the value that was changed', { name: 'b', cap: '1' }, undefined, { name: 'b' }],
  ['a house number that reads like the same figure', { name: 'a', cap: '1.0' }, undefined, { cap: '1.0' }],
  ['one that was sent and then set back', { name: 'a', cap: 1 }, { name: 'b', cap: 1 }, { name: 'a' }],
])('a user means %s', (_, mine, sent, changes) => {
  expect(changesIn(mine, { name: 'a', cap: 1 }, sent)).toEqual(changes);
});
