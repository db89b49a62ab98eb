import { toEscalationLevels, highestLevelOfSelectedUser } from './escalation-levels';

describe('escalation levels', () => {
  it('toEscalationLevels() returns only levels that have a user', () => {
    const users = {
      lvl1_usr_id: 21,
      lvl1_usr: 'Farid',
      lvl2_usr_id: 0,
      lvl2_usr: 'Nobody',
      lvl3_usr_id: '22',
    };
    expect(toEscalationLevels([users])).toEqual([
      { id: 1, usr_id: 21, name: 'Farid' },
      { id: 3, usr_id: '22', name: '' },
    ]);
    expect(toEscalationLevels([])).toEqual([]);
  });

  it('highestLevelOfSelectedUser() returns the higher level when a user has two', () => {
    const levels = toEscalationLevels([{ lvl1_usr_id: 21, lvl2_usr_id: 13, lvl3_usr_id: '21' }]);
    expect([1, 2, 3, ''].map((picked) => highestLevelOfSelectedUser(levels, picked)?.id)).toEqual([
      3,
      2,
      3,
      undefined,
    ]);
  });
});
