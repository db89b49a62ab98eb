import { TestBed } from '@angular/core/testing';
import { encodeRecord } from './base64';
import { Session } from './session';

describe('a session in two tabs', () => {
  const change = (key: string | null, newValue: string | null) =>
    dispatchEvent(new StorageEvent('storage', { key, newValue, storageArea: localStorage }));

  it.each([
    ['goes on with a token that is renewed elsewhere', 'x-access-token', 'new', false],
    [
      'goes on when the secretariat changes, and with it the position that serves it',
      'UsrDtls',
      encodeRecord({ user: { usr_id: 1, pstn_id: 2 } }),
      false,
    ],
    ['ends when somebody else logs in', 'UsrDtls', encodeRecord({ user: { usr_id: 2 } }), true],
    ['ends when another position is chosen', 'pstn_id', null, true],
    ['ends with a logout', null, null, true],
  ])('%s', (_, key, value, ends) => {
    const session = TestBed.inject(Session);
    session.store('x-access-token', 'old');
    session.storeRecord('UsrDtls', { user: { usr_id: 1 } });
    let ended = false;
    session.onEndedElsewhere(() => (ended = true));
    change(key, value);
    expect([ended, !session.user(), !session.text('x-access-token')()]).toEqual([ends, ends, ends]);
    if (key === 'x-access-token') expect(session.text('x-access-token')()).toBe('new');
    // what the other tab has stored is its own
    expect(localStorage.getItem('x-access-token')).toBe('old');
  });
});
