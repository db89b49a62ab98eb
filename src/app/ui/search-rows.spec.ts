import { searchRows, searchGroups } from './search-rows';

describe('searchRows()', () => {
  const rows = [
    { id: 4711, name: 'Garbage', street: 'Lake Road', photo: '/4712.svg' },
    { id: 12, name: 'నీరు', street: 'Ward/\u200bHill  Colony', photo: '/lake.svg' },
    { id: 13, name: null, street: undefined, photo: '' },
  ];

  it.each([
    ['', [4711, 12, 13]],
    ['  ', [4711, 12, 13]],
    ['gARB', [4711]],
    ['711', [4711]],
    ['#4711', [4711]],
    ['lake road ', [4711]],
    ['lake', [4711]],
    ['నీ', [12]],
    ['ward/hill colony', [12]],
    ['lake  road\u200b', [4711]],
    ['garbagelake', []],
    ['null', []],
    ['svg', []],
  ])('returns the rows that contain "%s"', (search, ids) => {
    const found = searchRows(rows, search, ({ id, name, street }) => [`#${id}`, name, street]);
    expect(found.map(({ id }) => id)).toEqual(ids);
  });
});

describe('searchGroups()', () => {
  const groups = [
    {
      name: 'Drains',
      rows: [
        { id: 1, text: 'Blocked' },
        { id: 2, text: 'Lid missing' },
      ],
    },
    { name: 'Roads', rows: [{ id: 3, text: 'Pothole beside a blocked drain' }] },
    { name: 'Parks', rows: undefined },
  ];

  it.each([
    ['', { Drains: [1, 2], Roads: [3], Parks: [] }],
    ['blocked', { Drains: [1], Roads: [3] }],
    ['drains', { Drains: [1, 2] }],
    ['drain', { Drains: [1, 2], Roads: [3] }],
    ['park', { Parks: [] }],
    ['nothing', {}],
  ])('returns the groups and rows that contain "%s"', (search, expected) => {
    const shows = { nameKey: 'name', textsOf: ({ text }: { text: string }) => [text] } as const;
    const found = searchGroups(groups, ({ rows }) => rows, search, shows);
    expect(
      Object.fromEntries(found.map(({ group, rows }) => [group.name, rows.map(({ id }) => id)])),
    ).toEqual(expected);
  });
});
