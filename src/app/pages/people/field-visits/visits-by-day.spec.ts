import { groupVisitsByDay } from './visits-by-day';

describe('groupVisitsByDay()', () => {
  const visit = (date: string, comment = date) => ({ date, comment });

  it("groups visits by the date in the phone's time zone", () => {
    const beforeMidnight = new Date(2024, 11, 31, 23, 30).toISOString();
    const afterMidnight = new Date(2025, 0, 1, 0, 30).toISOString();
    const visits = [visit('2024-12-31 08:00:00'), visit(beforeMidnight), visit(afterMidnight)];
    expect(groupVisitsByDay(visits)).toEqual([
      { day: '2025-01-01', visits: [visits[2]] },
      { day: '2024-12-31', visits: [visits[1], visits[0]] },
    ]);
  });
});
