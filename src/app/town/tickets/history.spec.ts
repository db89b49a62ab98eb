import { createHistoryEntry } from './history';

describe('createHistoryEntry()', () => {
  it('returns an emoji for the mood of the citizen', () => {
    const atchmnts = [1, 3, 2, 7, 0, undefined].map((sntmnt_id) => ({ sntmnt_id }));
    const { items } = createHistoryEntry({ atchmnts });
    expect(items.map(({ emoji }) => emoji)).toEqual(['🤩', '😐', '😡', '😡', undefined, undefined]);
  });

  it('returns the change and its attachments as items', () => {
    const told = { ky_nm: 'Status', prvsname: 'Assigned', crntname: 'Closed', cmnt_tx: 'Cleaned' };
    const { items } = createHistoryEntry({
      ...told,
      atchmnts: [{ atcht_url_tx: '/a.jpg', fl_type: 'image/jpeg' }],
    });
    expect(items).toMatchObject([
      { title: 'Status', oldValue: 'Assigned', newValue: 'Closed', text: 'Cleaned' },
      { file: '/a.jpg', type: 'image/jpeg' },
    ]);
  });

  it('returns the assigned user when the acting user is unknown', () => {
    const assigned = { assgn_user: 'Ravi', mble_ph: '9000000012' };
    const who = (group: object) => {
      const { position, person } = createHistoryEntry({ ...assigned, ...group });
      return [position, person];
    };
    expect(who({ fst_nm: 'Meera' })).toEqual([undefined, 'Meera']);
    expect(who({ fst_nm: '' })).toEqual([undefined, 'Ravi']);
    expect(who({ fst_nm: 'Meera', pstn_nm: 'Inspector' })).toEqual(['Inspector', 'Ravi']);
  });

  it('has no location when the latitude is 0 or missing', () => {
    const places = ['16.5', 16.5, '0', 0, null, undefined].map(
      (lat) => createHistoryEntry({ lat }).hasLocation,
    );
    expect(places).toEqual([true, true, false, false, false, false]);
  });
});
