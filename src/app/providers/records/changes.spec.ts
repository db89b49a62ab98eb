import { findChangedValues, hasSentValue, merge } from './changes';

it.each([
  [
    "takes the user's value when only they have changed it",
    { name: 'b' },
    { name: 'a', cap: 1 },
    { name: 'b', cap: 1 },
    [],
  ],
  [
    "takes a colleague's value when only they have changed it",
    { cap: 2 },
    { name: 'x', cap: 1 },
    { name: 'x', cap: 2 },
    [],
  ],
  [
    'reports a conflict when both have changed a value',
    { name: 'b' },
    { name: 'c', cap: 1 },
    { name: 'b', cap: 1 },
    ['name'],
  ],
  [
    'reports no conflict when both have entered the same value',
    { name: 'b' },
    { name: 'b ', cap: 1 },
    { name: 'b', cap: 1 },
    [],
  ],
])('merge() %s', (_, changes, now, mine, conflicts) => {
  expect(merge({ name: 'a', cap: 1 }, changes, now)).toMatchObject({ mine, conflicts });
});

describe('merge() with value groups', () => {
  const before = { photo: 'a.jpg', lat: 1, lng: 1, name: 'a' };
  const of = (changes: object, now: object) =>
    merge(
      before,
      { ...changes },
      { ...before, ...now },
      {
        valueGroups: [['photo', 'lat', 'lng']],
      },
    );

  it('takes all values of a group from the same user', () => {
    const now = { photo: 'c.jpg', lat: 3, lng: 1, name: 'c' };
    const { mine, theirs, changedByColleague } = of({ photo: 'b.jpg' }, now);
    expect(mine).toEqual({ photo: 'b.jpg', lat: 1, lng: 1, name: 'c' });
    expect([theirs, changedByColleague]).toEqual([now, ['photo', 'lat']]);
  });

  it('reports no conflict when a colleague has changed a value outside the group', () => {
    expect(of({ photo: 'b.jpg' }, { name: 'c' }).conflicts).toEqual([]);
  });

  it('reports a conflict when the record has only a part of the group', () => {
    const { changedByColleague } = merge(
      { state: 'open' },
      { state: 'closed', note: 'mine' },
      { state: 'closed' },
      {
        valueGroups: [['state', 'note']],
      },
    );
    expect(changedByColleague).toEqual(['state']);
  });
});

it.each([
  ['a changed value', { name: 'b', cap: '1' }, undefined, { name: 'b' }],
  ['a house number that changes from 1 to 1.0', { name: 'a', cap: '1.0' }, undefined, { cap: '1.0' }],
  [
    'a value that the user has changed back after a save',
    { name: 'a', cap: 1 },
    { name: 'b', cap: 1 },
    { name: 'a' },
  ],
])('findChangedValues() returns %s', (_, mine, sent, changes) => {
  expect(findChangedValues(mine, { name: 'a', cap: 1 }, sent)).toEqual(changes);
});

it.each<[string, unknown, unknown, boolean | undefined]>([
  ['the same number in another format', 7, '7.0', true],
  ['the full address of a sent photo', 'https://a.b/7.jpg', '/7.jpg', true],
  ['a sent photo to which the server has added a day', [{ url: '/7.jpg', day: 1 }], ['/7.jpg'], true],
  [
    'a photo that was sent as image data',
    [{ base64: '/9.jpg', lat: 1 }],
    [{ base64: 'data:', lat: 1 }],
    undefined,
  ],
  ['a photo with another location', [{ base64: '/9.jpg', lat: 2 }], [{ base64: 'data:', lat: 1 }], false],
  ['photos to which a colleague has added one', ['/7.jpg', '/8.jpg'], ['/7.jpg'], false],
])('hasSentValue() returns $3 for %s', (_, value, sent, expected) => {
  expect(hasSentValue(value, sent, ['/7.jpg'])).toBe(expected);
});
