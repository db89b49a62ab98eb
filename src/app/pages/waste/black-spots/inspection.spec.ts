import { findSpotIdsWithDraft, createInspectionForm, isExpiredInspection } from './inspection';

const inspection = (day?: string) =>
  createInspectionForm({ blck_spt_id: 7, blck_spt_cd: 'BS7' } as never, day).name;

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 11, 24, 0, 5) });
});

it.each<[string, () => unknown, { begun: string[]; tooLate: boolean }]>([
  ["returns false for today's inspection", () => inspection(), { begun: ['7'], tooLate: false }],
  ["returns true for yesterday's inspection", () => inspection('2026-12-23'), { begun: [], tooLate: true }],
  ["returns false for a draft of the spot's record", () => 'black spot 7', { begun: [], tooLate: false }],
  [
    "returns false for yesterday's draft of another form",
    () => 'weights 7 2026-12-23 5',
    { begun: [], tooLate: false },
  ],
])('isExpiredInspection() %s', (_, name, { begun, tooLate }) => {
  const entry = `12/501/${name()}/photos`;
  expect([...findSpotIdsWithDraft([entry, entry])]).toEqual(begun);
  expect(isExpiredInspection(entry)).toBe(tooLate);
});
