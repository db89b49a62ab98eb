import { TestBed } from '@angular/core/testing';
import { encodeRecord } from './base64';
import { Session } from './session';
import { CurrentSecretariat } from './current-secretariat';

const svmData = [
  { svm_id: 501, svm_nm: 'Lake View', pstn_id: 11 },
  { svm_id: 502, svm_nm: 'Canal Side', pstn_id: 12 },
];
const officer = (usr_id = 1) => ({ user: { usr_id, lctn: { svm_id: 501, svmData } } });

/** Calls `followOtherTabs()`, and removes its listeners after the test. */
const follow = (session: Session, callbacks: Partial<Parameters<Session['followOtherTabs']>[0]> = {}) => {
  const listening = vi.spyOn(window, 'addEventListener');
  session.followOtherTabs({ onLogout: () => undefined, onLogin: () => undefined, ...callbacks });
  const { calls } = listening.mock;
  listening.mockRestore();
  onTestFinished(() => calls.forEach(([type, listener]) => removeEventListener(type, listener)));
};

it.each<[string, (session: Session) => void, number | undefined]>([
  [
    'restores the selected secretariat when the same user logs in after the session has expired',
    (it) => (it.expire(), it.storePosition(officer())),
    502,
  ],
  [
    'forgets the selected secretariat when another user logs in after the session has expired',
    (it) => (it.expire(), it.storePosition(officer(2))),
    undefined,
  ],
  [
    'forgets the selected secretariat after a logout',
    (it) => (it.clear(), it.storePosition(officer())),
    undefined,
  ],
  [
    'forgets the selected secretariat when the user logs out after the session has expired',
    (it) => (it.expire(), it.clear(), it.storePosition(officer())),
    undefined,
  ],
])('Session %s', (_, goOn, svm_id) => {
  const session = TestBed.inject(Session);
  session.storePosition(officer());
  session.selectSvm(svmData[1]);
  goOn(session);
  expect(session.selectedSvm()?.svm_id).toBe(svm_id);
});

it('CurrentSecretariat.recordOwner() keeps its position when another browser tab selects a different one', () => {
  const session = TestBed.inject(Session);
  const sent = () => {
    const { svm_id, pstn_id } = TestBed.inject(CurrentSecretariat).recordOwner();
    return [svm_id, pstn_id];
  };
  session.storePosition(officer());
  follow(session);
  const chooseElsewhere = (pstn_id: number) => {
    const { user } = officer();
    const newValue = encodeRecord({ user: { ...user, pstn_id } });
    dispatchEvent(new StorageEvent('storage', { key: 'UsrDtls', newValue, storageArea: localStorage }));
  };
  chooseElsewhere(12);
  expect(sent()).toEqual([501, 11]);
  session.selectSvm(svmData[1]);
  chooseElsewhere(11);
  expect(sent()).toEqual([502, 12]);
});

describe('Session in two tabs', () => {
  const change = (key: string | null, newValue: string | null) =>
    dispatchEvent(new StorageEvent('storage', { key, newValue, storageArea: localStorage }));
  const tokenOf = (usr_id: number) => `head.${btoa(JSON.stringify({ usr_id }))}.sign`;

  it.each([
    ['stores the new token when another tab has renewed it', 'x-access-token', 'new', false],
    [
      'continues when another tab selects another secretariat',
      'UsrDtls',
      encodeRecord({ user: { usr_id: 1, pstn_id: 2 } }),
      false,
    ],
    ['ends when another user logs in', 'UsrDtls', encodeRecord({ user: { usr_id: 2 } }), true],
    ['ends when another tab selects another position', 'pstn_id', null, true],
    ['ends when the user logs out in another tab', null, null, true],
  ])('reacts to a change in the other tab: %s', (_, key, value, ends) => {
    const session = TestBed.inject(Session);
    session.store('x-access-token', 'old');
    session.storePosition({ user: { usr_id: 1 } });
    let ended = false;
    follow(session, { onLogout: () => (ended = true) });
    change(key, value);
    expect([ended, !session.user(), !session.storedText('x-access-token')()]).toEqual([ends, ends, ends]);
    if (key === 'x-access-token') expect(session.storedText('x-access-token')()).toBe('new');
    // This tab must not write to local storage.
    expect(localStorage.getItem('x-access-token')).toBe('old');
  });

  it.each([
    ['the logout', null],
    ['the session had expired', 'UsrDtls'],
  ])('removes a token that was renewed after %s', (_, key) => {
    const session = TestBed.inject(Session);
    session.storePosition(officer());
    follow(session);
    localStorage.clear();
    session.store('x-access-token', 'new');
    // Another tab had renewed it before the logout. A busy tab learns of both late.
    change('x-access-token', 'old');
    change(key, null);
    expect(localStorage.getItem('x-access-token')).toBeNull();
  });

  it("keeps the token while another tab changes the user's position", () => {
    const session = TestBed.inject(Session);
    session.store('x-access-token', 'shared');
    session.storePosition(officer());
    follow(session);
    localStorage.removeItem('UsrDtls');
    change('UsrDtls', null);
    expect(localStorage.getItem('x-access-token')).toBe('shared');
  });

  it('keeps the login id after a reload', () => {
    // A clock that is set back shows the same time twice.
    vi.useFakeTimers({ toFake: ['Date'] });
    onTestFinished(() => void vi.useRealTimers());
    const next = () => TestBed.runInInjectionContext(() => new Session()).loginId;
    sessionStorage.clear();
    const login = next();
    expect(next()).toBe(login);
    sessionStorage.clear();
    expect(next()).not.toBe(login);
  });

  it('keeps the login id when the browser restores a tab without its session storage', () => {
    const session = TestBed.inject(Session);
    session.storePosition(officer());
    sessionStorage.clear();
    expect(TestBed.runInInjectionContext(() => new Session()).loginId).toBe(session.loginId);
  });

  it("ignores another user's token", () => {
    const before = TestBed.inject(Session);
    before.store('x-access-token', tokenOf(1));
    before.storePosition({ user: { usr_id: 1 } });
    const session = TestBed.runInInjectionContext(() => new Session());
    follow(session);
    localStorage.setItem('x-access-token', tokenOf(2));
    change('x-access-token', tokenOf(2));
    expect(session.storedText('x-access-token')()).toBe(tokenOf(1));
  });

  it.each([
    ['takes over a login in another tab', 1, true],
    ['ignores a login in another tab when the token belongs to another user', 2, false],
  ])('reacts to a login in the other tab: %s', (_, owner, isIn) => {
    const waiting = TestBed.inject(Session);
    follow(waiting);
    const session = TestBed.runInInjectionContext(() => new Session());
    session.store('x-access-token', tokenOf(1));
    session.storePosition(officer());
    localStorage.setItem('x-access-token', tokenOf(owner));
    change('pstnLgn', '1');
    // With the same number, a restored tab still finds the records that the user has opened.
    expect([!!waiting.user(), waiting.loginId === session.loginId]).toEqual([isIn, isIn]);
    expect(!!TestBed.runInInjectionContext(() => new Session()).user()).toBe(isIn);
  });

  it.each([
    ['keeps the selected secretariat after a reload', () => undefined, 502],
    [
      'forgets the selected secretariat after a reload when another user has logged in',
      () => localStorage.setItem('UsrDtls', encodeRecord(officer(2))),
      undefined,
    ],
    [
      'forgets the selected secretariat after a reload when the position has changed',
      () => localStorage.setItem('pstn_id', '9'),
      undefined,
    ],
  ])('%s', (_, meanwhile, svm_id) => {
    const before = TestBed.inject(Session);
    before.storePosition(officer());
    before.selectSvm(svmData[1]);
    meanwhile();
    expect(TestBed.runInInjectionContext(() => new Session()).selectedSvm()?.svm_id).toBe(svm_id);
  });

  it.each<[string, () => void, [ended: boolean, isOut: boolean, token: string | null]]>([
    ['ends after a logout in another tab', () => localStorage.clear(), [true, true, null]],
    [
      'ends after the login of another user',
      () => localStorage.setItem('UsrDtls', encodeRecord({ user: { usr_id: 2 } })),
      [true, true, null],
    ],
    ['takes over another position', () => localStorage.setItem('pstn_id', '9'), [true, false, 'old']],
    [
      'uses the token that another tab has renewed',
      () => localStorage.setItem('x-access-token', 'new'),
      [false, false, 'new'],
    ],
  ])(
    'applies changes from the other tab when the browser restores a cached page: %s',
    async (_, meanwhile, expected) => {
      const session = TestBed.inject(Session);
      session.store('x-access-token', 'old');
      session.storePosition({ user: { usr_id: 1 } });
      let ended = false;
      follow(session, { onLogout: () => (ended = true) });
      meanwhile();
      dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true }));
      // The app has to open the login before the user is in again: otherwise, the old screen stays.
      expect(session.isLoggedIn()).toBe(!ended);
      await new Promise((done) => setTimeout(done));
      expect([ended, !session.user(), session.storedText('x-access-token')()]).toEqual(expected);
    },
  );

  // The login by one-time code stores a menu instead of a position.
  it.each(['pstnLgn', 'mnuDtls'])(
    'takes over a login that has stored %s when the browser restores a cached page',
    async (key) => {
      const session = TestBed.inject(Session);
      const begun = new Promise<void>((done) => follow(session, { onLogin: done }));
      localStorage.setItem('UsrDtls', encodeRecord(officer()));
      localStorage.setItem(key, encodeRecord([]));
      dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true }));
      await begun;
      expect(session.user()).toBeDefined();
    },
  );

  it.each([
    ['takes over a login of the same user in the other tab', 1, [1]],
    ['ignores a login of another user in the other tab', 2, []],
  ])('%s after the session has expired', (_, usr_id, users) => {
    const session = TestBed.inject(Session);
    session.storePosition(officer());
    const begun: unknown[] = [];
    follow(session, { onLogin: () => begun.push(session.user()?.usr_id) });
    session.expire();
    localStorage.setItem('UsrDtls', encodeRecord(officer(usr_id)));
    change('pstnLgn', '1');
    expect([begun, session.user()?.usr_id]).toEqual([users, users[0]]);
  });
});
