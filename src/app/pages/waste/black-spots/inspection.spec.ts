import { spotIdsWithDraft, createInspectionForm, isExpiredInspection } from './inspection';

const inspection = (day?: string) =>
  createInspectionForm({ blck_spt_id: 7, blck_spt_cd: 'BS7' } as never, day).name;

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 11, 24, 0, 5) });
});

it.each<[string, () => unknown, { begun: string[]; tooLate: boolean }]>([
  ["today's inspection hasn't expired", () => inspection(), { begun: ['7'], tooLate: false }],
  ["yesterday's inspection has expired", () => inspection('2026-12-23'), { begun: [], tooLate: true }],
  ["the form for a spot's record never expires", () => 'black spot 7', { begun: [], tooLate: false }],
  [
    "another form's draft from yesterday hasn't expired",
    () => 'weights 7 2026-12-23 5',
    { begun: [], tooLate: false },
  ],
])(
  'isExpiredInspection() finds drafts of inspections from earlier days: %s',
  (_, name, { begun, tooLate }) => {
    const entry = `12/501/${name()}/photos`;
    expect([...spotIdsWithDraft([entry, entry])]).toEqual(begun);
    expect(isExpiredInspection(entry)).toBe(tooLate);
  },
);
