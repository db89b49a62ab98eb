import { TestBed } from '@angular/core/testing';
import { encodeRecord } from './base64';
import { Session } from './session';
import { CurrentSecretariat } from './svm-in-use';

const svmData = [
  { svm_id: 501, svm_nm: 'Lake View', pstn_id: 11 },
  { svm_id: 502, svm_nm: 'Canal Side', pstn_id: 12 },
];
const officer = (usr_id = 1) => ({ user: { usr_id, lctn: { svm_id: 501, svmData } } });

/** Calls `followOtherTabs()`, and removes its listeners after the test. */
const follow = (session: Session, callbacks: Partial<Parameters<Session['followOtherTabs']>[0]> = {}) => {
  const listening = vi.spyOn(window, 'addEventListener');
  session.followOtherTabs({ ended: () => undefined, begun: () => undefined, ...callbacks });
  const { calls } = listening.mock;
  listening.mockRestore();
  onTestFinished(() => calls.forEach(([type, listener]) => removeEventListener(type, listener)));
};

it.each<[string, (session: Session) => void, number | undefined]>([
  ['has run out, for the same user', (it) => (it.expire(), it.openPosition(officer())), 502],
  ['has run out, for another user', (it) => (it.expire(), it.openPosition(officer(2))), undefined],
  ['was ended by the user', (it) => (it.clear(), it.openPosition(officer())), undefined],
  [
    'has run out, and the next one was ended by the user',
    (it) => (it.expire(), it.clear(), it.openPosition(officer())),
    undefined,
  ],
])('the chosen secretariat after a session that %s', (_, goOn, svm_id) => {
  const session = TestBed.inject(Session);
  session.openPosition(officer());
  session.chooseSvm(svmData[1]);
  goOn(session);
  expect(session.svm()?.svm_id).toBe(svm_id);
});

it('sends the position of the secretariat that it shows, whatever another tab has chosen', () => {
  const session = TestBed.inject(Session);
  const sent = () => {
    const { svm_id, pstn_id } = TestBed.inject(CurrentSecretariat).owner();
    return [svm_id, pstn_id];
  };
  session.openPosition(officer());
  follow(session);
  const chooseElsewhere = (pstn_id: number) => {
    const { user } = officer();
    const newValue = encodeRecord({ user: { ...user, pstn_id } });
    dispatchEvent(new StorageEvent('storage', { key: 'UsrDtls', newValue, storageArea: localStorage }));
  };
  chooseElsewhere(12);
  expect(sent()).toEqual([501, 11]);
  session.chooseSvm(svmData[1]);
  chooseElsewhere(11);
  expect(sent()).toEqual([502, 12]);
});

describe('a session in two tabs', () => {
  const change = (key: string | null, newValue: string | null) =>
    dispatchEvent(new StorageEvent('storage', { key, newValue, storageArea: localStorage }));
  const tokenOf = (usr_id: number) => `head.${btoa(JSON.stringify({ usr_id }))}.sign`;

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
    session.openPosition({ user: { usr_id: 1 } });
    let ended = false;
    follow(session, { ended: () => (ended = true) });
    change(key, value);
    expect([ended, !session.user(), !session.text('x-access-token')()]).toEqual([ends, ends, ends]);
    if (key === 'x-access-token') expect(session.text('x-access-token')()).toBe('new');
    // This tab must not write to local storage.
    expect(localStorage.getItem('x-access-token')).toBe('old');
  });

  it.each([
    ['the logout', null],
    ['the session has expired', 'UsrDtls'],
  ])('leaves no token behind if a reply has renewed it after %s', (_, key) => {
    const session = TestBed.inject(Session);
    session.openPosition(officer());
    follow(session);
    localStorage.clear();
    session.store('x-access-token', 'new');
    // Another tab had renewed it before the logout. A busy tab learns of both late.
    change('x-access-token', 'old');
    change(key, null);
    expect(localStorage.getItem('x-access-token')).toBeNull();
  });

  it('leaves the token to a tab that is just changing the position', () => {
    const session = TestBed.inject(Session);
    session.store('x-access-token', 'shared');
    session.openPosition(officer());
    follow(session);
    localStorage.removeItem('UsrDtls');
    change('UsrDtls', null);
    expect(localStorage.getItem('x-access-token')).toBe('shared');
  });

  it("keeps a login's number through a reload, and never uses it again in a tab without its memory", () => {
    // A clock that is set back shows the same time twice.
    vi.useFakeTimers({ toFake: ['Date'] });
    onTestFinished(() => void vi.useRealTimers());
    const next = () => TestBed.runInInjectionContext(() => new Session()).login;
    sessionStorage.clear();
    const login = next();
    expect(next()).toBe(login);
    sessionStorage.clear();
    expect(next()).not.toBe(login);
  });

  it('has the same number in a tab that the browser has restored without its memory, for the same user', () => {
    const session = TestBed.inject(Session);
    session.openPosition(officer());
    sessionStorage.clear();
    expect(TestBed.runInInjectionContext(() => new Session()).login).toBe(session.login);
  });

  it('sends nothing in the name of who logs in elsewhere, also before its first request', () => {
    const before = TestBed.inject(Session);
    before.store('x-access-token', tokenOf(1));
    before.openPosition({ user: { usr_id: 1 } });
    const session = TestBed.runInInjectionContext(() => new Session());
    follow(session);
    localStorage.setItem('x-access-token', tokenOf(2));
    change('x-access-token', tokenOf(2));
    expect(session.text('x-access-token')()).toBe(tokenOf(1));
  });

  it.each([
    ['its own', 1, true],
    ["somebody else's, which a late tab has stored", 2, false],
  ])('lets others in under %s token', (_, owner, isIn) => {
    const waiting = TestBed.inject(Session);
    follow(waiting);
    const session = TestBed.runInInjectionContext(() => new Session());
    session.store('x-access-token', tokenOf(1));
    session.openPosition(officer());
    localStorage.setItem('x-access-token', tokenOf(owner));
    change('pstnLgn', '1');
    // With the same number, a restored tab still finds the records that the user has opened.
    expect([!!waiting.user(), waiting.login === session.login]).toEqual([isIn, isIn]);
    expect(!!TestBed.runInInjectionContext(() => new Session()).user()).toBe(isIn);
  });

  it.each([
    ['the same login', () => undefined, 502],
    ["somebody else's", () => localStorage.setItem('UsrDtls', encodeRecord(officer(2))), undefined],
    ['another position', () => localStorage.setItem('pstn_id', '9'), undefined],
  ])('a page that is loaded anew under %s goes on in the right secretariat', (_, meanwhile, svm_id) => {
    const before = TestBed.inject(Session);
    before.openPosition(officer());
    before.chooseSvm(svmData[1]);
    meanwhile();
    expect(TestBed.runInInjectionContext(() => new Session()).svm()?.svm_id).toBe(svm_id);
  });

  it.each<[string, () => void, [ended: boolean, isOut: boolean, token: string | null]]>([
    ['has logged out', () => localStorage.clear(), [true, true, null]],
    [
      'has logged in as somebody else',
      () => localStorage.setItem('UsrDtls', encodeRecord({ user: { usr_id: 2 } })),
      [true, true, null],
    ],
    ['goes on in another position', () => localStorage.setItem('pstn_id', '9'), [true, false, 'old']],
    ['went on', () => localStorage.setItem('x-access-token', 'new'), [false, false, 'new']],
  ])('tells a page that is shown again that the other one %s', async (_, meanwhile, expected) => {
    const session = TestBed.inject(Session);
    session.store('x-access-token', 'old');
    session.openPosition({ user: { usr_id: 1 } });
    let ended = false;
    follow(session, { ended: () => (ended = true) });
    meanwhile();
    dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true }));
    // The app has to open the login before the user is in again: otherwise, the old screen stays.
    expect(session.isLoggedIn()).toBe(!ended);
    await new Promise((done) => setTimeout(done));
    expect([ended, !session.user(), session.text('x-access-token')()]).toEqual(expected);
  });

  // The login by one-time code stores a menu instead of a position.
  it.each(['pstnLgn', 'mnuDtls'])(
    'that began elsewhere with `%s` counts on a page that is shown again',
    async (key) => {
      const session = TestBed.inject(Session);
      const begun = new Promise<void>((done) => follow(session, { begun: done }));
      localStorage.setItem('UsrDtls', encodeRecord(officer()));
      localStorage.setItem(key, encodeRecord([]));
      dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true }));
      await begun;
      expect(session.user()).toBeDefined();
    },
  );

  it.each([
    ['goes on here for the same user', 1, [1]],
    ['does not let somebody else in here', 2, []],
  ])('that has run out and is begun anew elsewhere %s', (_, usr_id, users) => {
    const session = TestBed.inject(Session);
    session.openPosition(officer());
    const begun: unknown[] = [];
    follow(session, { begun: () => begun.push(session.user()?.usr_id) });
    session.expire();
    localStorage.setItem('UsrDtls', encodeRecord(officer(usr_id)));
    change('pstnLgn', '1');
    expect([begun, session.user()?.usr_id]).toEqual([users, users[0]]);
  });
});
