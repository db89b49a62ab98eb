import { historyEntry } from './history';

describe('historyEntry', () => {
  it('tells how content the citizen is', () => {
    const atchmnts = [1, 3, 2, 7, 0, undefined].map((sntmnt_id) => ({ sntmnt_id }));
    const { items } = historyEntry({ atchmnts });
    expect(items.map(({ mood }) => mood)).toEqual(['🤩', '😐', '😡', '😡', undefined, undefined]);
  });

  it('reads what the entry itself tells, and what it brought', () => {
    const told = { ky_nm: 'Status', prvsname: 'Assigned', crntname: 'Closed', cmnt_tx: 'Cleaned' };
    const { items } = historyEntry({
      ...told,
      atchmnts: [{ atcht_url_tx: '/a.jpg', fl_type: 'image/jpeg' }],
    });
    expect(items).toMatchObject([
      { title: 'Status', from: 'Assigned', to: 'Closed', text: 'Cleaned' },
      { file: '/a.jpg', type: 'image/jpeg' },
    ]);
  });

  it('names who acted: the user, else whom it was assigned to; for a position both', () => {
    const assigned = { assgn_user: 'Ravi', mble_ph: '9000000012' };
    const who = (group: object) => {
      const { position, person } = historyEntry({ ...assigned, ...group });
      return [position, person];
    };
    expect(who({ fst_nm: 'Meera' })).toEqual([undefined, 'Meera']);
    expect(who({ fst_nm: '' })).toEqual([undefined, 'Ravi']);
    expect(who({ fst_nm: 'Meera', pstn_nm: 'Inspector' })).toEqual(['Inspector', 'Ravi']);
  });

  it('knows a place only when there is one', () => {
    const places = ['16.5', 16.5, '0', 0, null, undefined].map((lat) => historyEntry({ lat }).hasPlace);
    expect(places).toEqual([true, true, false, false, false, false]);
  });
});
