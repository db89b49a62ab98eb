import { changesIn, isSent, merge } from './changes';

it.each([
  ['a value that only the user has changed', { name: 'b' }, { name: 'a', cap: 1 }, { name: 'b', cap: 1 }, []],
  ['a value that only a colleague has changed', { cap: 2 }, { name: 'x', cap: 1 }, { name: 'x', cap: 2 }, []],
  ['a value that both have changed', { name: 'b' }, { name: 'c', cap: 1 }, { name: 'b', cap: 1 }, ['name']],
  ['a value that both have made the same', { name: 'b' }, { name: 'b ', cap: 1 }, { name: 'b', cap: 1 }, []],
])('%s', (_, changes, now, mine, conflicts) => {
  expect(merge({ name: 'a', cap: 1 }, changes, now)).toMatchObject({ mine, conflicts });
});

describe('what belongs together', () => {
  const before = { photo: 'a.jpg', lat: 1, lng: 1, name: 'a' };
  const of = (changes: object, now: object) =>
    merge(
      before,
      { ...changes },
      { ...before, ...now },
      {
        together: [['photo', 'lat', 'lng']],
      },
    );

  it('changes together: mine goes back whole, and so do theirs', () => {
    const now = { photo: 'c.jpg', lat: 3, lng: 1, name: 'c' };
    const { mine, theirs, news } = of({ photo: 'b.jpg' }, now);
    expect(mine).toEqual({ photo: 'b.jpg', lat: 1, lng: 1, name: 'c' });
    expect([theirs, news]).toEqual([now, ['photo', 'lat']]);
  });

  it('is no news where a colleague has changed something else', () => {
    expect(of({ photo: 'b.jpg' }, { name: 'c' }).conflicts).toEqual([]);
  });

  it('is news where the server shows only a part of it', () => {
    const { news } = merge(
      { state: 'open' },
      { state: 'closed', note: 'mine' },
      { state: 'closed' },
      {
        together: [['state', 'note']],
      },
    );
    expect(news).toEqual(['state']);
  });
});

it.each([
  ['the value that was changed', { name: 'b', cap: '1' }, undefined, { name: 'b' }],
  ['a house number that reads like the same figure', { name: 'a', cap: '1.0' }, undefined, { cap: '1.0' }],
  ['one that was sent and then set back', { name: 'a', cap: 1 }, { name: 'b', cap: 1 }, { name: 'a' }],
])('a user means %s', (_, mine, sent, changes) => {
  expect(changesIn(mine, { name: 'a', cap: 1 }, sent)).toEqual(changes);
});

it.each<[string, unknown, unknown, boolean | undefined]>([
  ['a number', 7, '7.0', true],
  ['a photo at its full address', 'https://a.b/7.jpg', '/7.jpg', true],
  ['a photo with its day', [{ url: '/7.jpg', day: 1 }], ['/7.jpg'], true],
  [
    'a photo that travelled in its record',
    [{ base64: '/9.jpg', lat: 1 }],
    [{ base64: 'data:', lat: 1 }],
    undefined,
  ],
  ['such a photo, taken elsewhere', [{ base64: '/9.jpg', lat: 2 }], [{ base64: 'data:', lat: 1 }], false],
  ["a colleague's photo beside it", ['/7.jpg', '/8.jpg'], ['/7.jpg'], false],
])('%s is what was sent, is not, or may be', (_, value, sent, expected) => {
  expect(isSent(value, sent, ['/7.jpg'])).toBe(expected);
});
