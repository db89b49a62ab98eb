import { begunToday, inspectionOf, isTooLate } from './inspection';

const inspection = (day?: string) => inspectionOf({ blck_spt_id: 7, blck_spt_cd: 'BS7' } as never, day).name;

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 11, 24, 0, 5) });
});

it.each<[string, () => unknown, { begun: string[]; tooLate: boolean }]>([
  ["today's", () => inspection(), { begun: ['7'], tooLate: false }],
  ['one begun before midnight', () => inspection('2026-12-23'), { begun: [], tooLate: true }],
  ['the record of a spot', () => 'black spot 7', { begun: [], tooLate: false }],
  ["another form's entry of yesterday", () => 'weights 7 2026-12-23 5', { begun: [], tooLate: false }],
])('tells whether an entry is an inspection that can still be sent: %s', (_, name, { begun, tooLate }) => {
  const entry = `12/501/${name()}/photos`;
  expect([...begunToday([entry, entry])]).toEqual(begun);
  expect(isTooLate(entry)).toBe(tooLate);
});
