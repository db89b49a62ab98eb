import { Injectable, Signal, WritableSignal, computed, signal } from '@angular/core';
import { Subject } from 'rxjs';
import { Cancelled } from '../cancelled';
import { tabMemory } from '../screens/tab-memory';
import { decodeBase64, decodeRecord, encodeRecord } from './base64';
import { isFlagSet, sameId } from '../compare';
import { Department, MenuItem, SvmItem, TokenPayload, User, UserRecord } from './session.records';

type SessionKey =
  | 'x-access-token'
  | 'UsrDtls'
  | 'mnuDtls'
  | 'svmData'
  | 'pstnLgn'
  | 'pstn_id'
  | 'versn_nu'
  | 'lng'
  | 'loggedin';

/** Key in both storages: the number of the current login. */
const LOGIN_ID_KEY = 'login';
/** Key in session storage: the user and secretariat to restore after the session has expired. */
const LAST_USER_KEY = 'left';

function storeIfPossible(storage: Storage, key: string, text: string) {
  try {
    storage.setItem(key, text);
  } catch {
    // The storage is full: the app goes on with the value in memory.
  }
}

function payloadOf(token: string | null): TokenPayload | undefined {
  try {
    const payload = token?.split('.')[1];
    return payload ? JSON.parse(decodeBase64(payload)) : undefined;
  } catch {
    return undefined;
  }
}

/** Whether another tab has stored the token of another user. */
function isOfAnotherAccount(token: string | null, account: UserRecord | undefined) {
  const [accountUser, tokenUser] = [account?.token_usr_id, payloadOf(token)?.usr_id];
  return !!accountUser && !!tokenUser && !sameId(accountUser, tokenUser);
}

/**
 * Who is logged in, and for which secretariat. Screens read it as signals.
 *
 * The usual login, at `/userlogin`, stores the account (`storeAccount()`), then the user's position
 * (`storePosition()`). The login at `/login`, by one-time code only, stores a menu instead of a position.
 * After either login, `isLoggedIn()` is true, and the guards in `screens/login-guards.ts` open the app.
 *
 * All tabs of a browser share the login, in local storage. Each tab has its own secretariat, department and opened
 * records, in session storage. `followOtherTabs()` reacts when another tab logs in or out.
 */
@Injectable({ providedIn: 'root' })
export class Session {
  private readonly textSignals = new Map<SessionKey, WritableSignal<string | null>>();

  /** The stored account; undefined before a login. */
  readonly account = this.storedRecord<UserRecord>('UsrDtls');
  /** The user, with their position in the secretariat that this tab shows. */
  readonly user = computed((): User | undefined => {
    const user = this.account()?.user;
    const svm_id = this.svmOfBrowserTab()?.svm_id ?? user?.lctn?.svm_id;
    const pstn_id = Number(this.svmData()?.find((it) => sameId(it.svm_id, svm_id))?.pstn_id);
    return user && pstn_id ? { ...user, pstn_id } : user;
  });
  readonly role = computed(() => this.user()?.roles);
  readonly workplace = computed(() => this.user()?.lctn);
  readonly menu = this.storedRecord<MenuItem[]>('mnuDtls');
  /** The secretariats of the position that the user has logged in to. */
  readonly svmData = this.storedRecord<SvmItem[]>('svmData');
  /** Whether the user has opened a position. Users who logged in at `/login`, not `/userlogin`, have none. */
  readonly hasPosition = computed(() => !!this.user() && this.storedText('pstnLgn')() === '1');
  /** Whether the login is finished. */
  readonly isLoggedIn = computed(
    () => this.hasPosition() || (!!this.user() && !!this.menu() && !isFlagSet(this.user()?.chnge_pwd_in)),
  );

  // Drafts belong to a secretariat, so the choice must survive a reload.
  private readonly svmOfBrowserTab = signal(tabMemory.read<SvmItem>('svm'));
  private readonly departmentOfBrowserTab = signal(tabMemory.read<Department>('department'));
  /** The secretariat selected on the dashboard. Most screens should use `CurrentSecretariat` instead. */
  readonly selectedSvm = this.svmOfBrowserTab.asReadonly();
  readonly selectedDepartment = this.departmentOfBrowserTab.asReadonly();

  /** The number of the current login. Late replies to requests from an earlier login are ignored. */
  get loginId() {
    return this.currentLoginId;
  }
  /**
   * Random, so that each login has another number, and no user sees the records of an earlier one. A time wouldn't do:
   * clocks are set back. A tab that the browser has restored still has its history, but not always its session storage:
   * then the number comes from local storage, so that the same user still finds their records.
   */
  private currentLoginId = Number(
    sessionStorage.getItem(LOGIN_ID_KEY) ?? localStorage.getItem(LOGIN_ID_KEY) ?? Math.random(),
  );
  /** False while this tab is logged out, even if another tab has stored a login in local storage. */
  private usesStoredLogin = false;
  /** The last token that this tab has stored itself. */
  private latestOwnToken?: string;

  private readonly endedSubject = new Subject<void>();
  /** Emits when the user logs out, logs in or changes their position, and when the session expires. */
  readonly ended = this.endedSubject.asObservable();

  constructor() {
    storeIfPossible(sessionStorage, LOGIN_ID_KEY, String(this.currentLoginId));
    const previousUser = tabMemory.read<string>('whose');
    // Another tab may have changed the login since this tab was last loaded.
    if (previousUser && previousUser !== this.userAndPositionKey()) this.end();
    if (isOfAnotherAccount(this.storedText('x-access-token')(), this.account())) this.expire();
    if (this.account()) this.useStoredLogin();
  }

  /** Rejects with `Cancelled` if the login ends before the promise settles. */
  cancelIfEnded<T>(promise: Promise<T>): Promise<T> {
    const { loginId } = this;
    return promise.finally(() => {
      if (loginId !== this.loginId) throw new Cancelled();
    });
  }

  storedText(key: SessionKey): Signal<string | null> {
    return this.textSignal(key);
  }

  store(key: SessionKey, text: string) {
    this.textSignal(key).set(text);
    if (key === 'x-access-token') this.latestOwnToken = text;
    storeIfPossible(localStorage, key, text);
  }

  storeRecord(key: SessionKey, record: unknown) {
    this.store(key, encodeRecord(record));
  }

  remove(...keys: SessionKey[]) {
    for (const key of keys) {
      localStorage.removeItem(key);
      this.textSignal(key).set(null);
    }
  }

  /** Call it when the user starts to log in: this tab then ignores unfinished logins in other tabs. */
  beginLogin() {
    if (!this.isLoggedIn()) this.usesStoredLogin = false;
  }

  /** First step of a login: stores the user's account. Store the token before. */
  storeAccount(account: UserRecord) {
    this.end();
    storeIfPossible(localStorage, LOGIN_ID_KEY, String(this.currentLoginId));
    this.remove('UsrDtls', 'svmData', 'pstnLgn', 'pstn_id', 'mnuDtls');
    this.storeRecord('UsrDtls', { ...account, token_usr_id: this.tokenPayload()?.usr_id });
    this.useStoredLogin();
  }

  /** Cancels an unfinished login, such as when the user goes back. */
  cancelLogin() {
    if (this.isLoggedIn() || !this.usesStoredLogin) return;
    this.end();
    this.remove('UsrDtls', 'x-access-token');
  }

  /** Stores the user's position: the second step of a login, or a later change. */
  storePosition(account: UserRecord, pstn_id = account.user.pstn_id) {
    this.storeAccount(account);
    const secretariats = account.user.lctn?.svmData;
    if (secretariats) this.storeRecord('svmData', secretariats);
    // Other tabs notice by this key that the user has chosen another position.
    if (pstn_id) this.store('pstn_id', String(pstn_id));
    this.store('pstnLgn', '1');
    // Repeat this: `storeAccount()` did it before the position was known.
    this.useStoredLogin();
    this.restoreSvm();
  }

  /** Logs out all tabs after the session has expired, but remembers the user's secretariat. */
  expire() {
    const lastUser = this.serializeUserAndSvm();
    this.end();
    storeIfPossible(sessionStorage, LAST_USER_KEY, lastUser);
    // Other tabs would take `localStorage.clear()` for a logout, and forget the user's secretariat.
    // Remove the token after these two keys: a tab that has just renewed the token then knows that it must remove it.
    for (const key of [LOGIN_ID_KEY, 'UsrDtls', ...Object.keys(localStorage)]) localStorage.removeItem(key);
    for (const textSignal of this.textSignals.values()) textSignal.set(null);
  }

  /** Logs out all tabs, and forgets the user's secretariat. */
  clear() {
    this.end();
    sessionStorage.removeItem(LAST_USER_KEY);
    localStorage.clear();
    for (const textSignal of this.textSignals.values()) textSignal.set(null);
  }

  /**
   * Follows what happens to the login in other tabs:
   *
   * - Calls `onLogout` if this tab was logged out, by a logout or by another login there.
   * - Calls `onLogin` if this tab was logged in.
   */
  followOtherTabs(handlers: { onLogout: () => void; onLogin: () => void }) {
    const onChange = (key: string | null, newValue: string | null) => {
      if (!this.usesStoredLogin) {
        // A login stores one of these keys last. So the login in the other tab is complete.
        const isFinished = !!newValue && ['pstnLgn', 'mnuDtls'].includes(key!);
        if (isFinished && this.takeOverLogin()) handlers.onLogin();
        return;
      }
      // Ignore another user's token: this tab must not send requests as them.
      const [ownUser, tokenUser] = [this.tokenPayload()?.usr_id, payloadOf(newValue)?.usr_id];
      if (key === 'x-access-token' && ownUser && tokenUser && !sameId(ownUser, tokenUser)) return;
      const [userBefore, lastUser] = [this.user()?.usr_id, this.serializeUserAndSvm()];
      if (key) this.textSignals.get(key as SessionKey)?.set(newValue);
      const isReplaced = key === 'pstn_id' || this.user()?.usr_id !== userBefore;
      if (key && !isReplaced) return;
      for (const textSignal of this.textSignals.values()) textSignal.set(null);
      this.end();
      // After the logout, but before this event, a reply may have renewed the token here.
      // While another tab changes the position, `UsrDtls` is missing, too, but all tabs still need the token.
      const isLoggedOut = !localStorage.getItem('UsrDtls') && !localStorage.getItem(LOGIN_ID_KEY);
      if (isLoggedOut && localStorage.getItem('x-access-token') === this.latestOwnToken)
        localStorage.removeItem('x-access-token');
      if (key) storeIfPossible(sessionStorage, LAST_USER_KEY, lastUser);
      handlers.onLogout();
    };
    addEventListener('storage', ({ key, newValue, storageArea }) => {
      if (storageArea === localStorage) onChange(key, newValue);
    });
    // After going back, the browser may show an old copy of the page, which has missed a login or logout.
    addEventListener('pageshow', ({ persisted }) => {
      if (!persisted) return;
      if (!localStorage.getItem('UsrDtls')) return onChange(null, null);
      for (const key of this.textSignals.keys()) {
        const stored = localStorage.getItem(key);
        if (this.usesStoredLogin && stored !== this.storedText(key)()) onChange(key, stored);
      }
      // If the user has logged in or changed the position in another tab, this lets them in here, too. At once would be
      // too early: the dashboard would stay open, with the figures of the former position.
      setTimeout(() => {
        for (const key of ['pstnLgn', 'mnuDtls']) onChange(key, localStorage.getItem(key));
      });
    });
  }

  /**
   * Takes over the login of another tab. Returns false if somebody else was logged in to this tab before, and
   * didn't log out: for example, their session has expired.
   */
  private takeOverLogin(): boolean {
    const lastUser = JSON.parse(sessionStorage.getItem(LAST_USER_KEY) ?? 'null');
    const account = decodeRecord<UserRecord>(localStorage.getItem('UsrDtls'));
    if (lastUser && !sameId(lastUser.usr_id, account?.user.usr_id)) return false;
    if (isOfAnotherAccount(localStorage.getItem('x-access-token'), account)) return false;
    for (const [key, textSignal] of this.textSignals) textSignal.set(localStorage.getItem(key));
    this.currentLoginId = Number(localStorage.getItem(LOGIN_ID_KEY) ?? this.currentLoginId);
    storeIfPossible(sessionStorage, LOGIN_ID_KEY, String(this.currentLoginId));
    this.useStoredLogin();
    this.restoreSvm();
    return true;
  }

  selectSvm(svm: SvmItem | null) {
    this.svmOfBrowserTab.set(svm);
    tabMemory.write('svm', svm);
    const account = this.account();
    if (svm?.pstn_id && account)
      this.storeRecord('UsrDtls', {
        ...account,
        user: { ...account.user, pstn_id: Number(svm.pstn_id) },
      });
  }

  selectDepartment(department: Department | null) {
    this.departmentOfBrowserTab.set(department);
    tabMemory.write('department', department);
  }

  tokenPayload(): TokenPayload | undefined {
    return payloadOf(this.storedText('x-access-token')());
  }

  private userAndPositionKey() {
    return `${this.user()?.usr_id} ${this.storedText('pstn_id')()}`;
  }

  private useStoredLogin() {
    this.usesStoredLogin = true;
    tabMemory.write('whose', this.userAndPositionKey());
  }

  private serializeUserAndSvm() {
    return JSON.stringify({ usr_id: this.user()?.usr_id, svm_id: this.selectedSvm()?.svm_id });
  }

  private restoreSvm() {
    const lastUser = JSON.parse(sessionStorage.getItem(LAST_USER_KEY) ?? 'null');
    const svm = this.svmData()?.find((it) => sameId(it.svm_id, lastUser?.svm_id));
    if (svm && sameId(lastUser.usr_id, this.user()?.usr_id)) this.selectSvm(svm);
    sessionStorage.removeItem(LAST_USER_KEY);
  }

  private end() {
    this.usesStoredLogin = false;
    tabMemory.clear();
    this.currentLoginId = Math.random();
    storeIfPossible(sessionStorage, LOGIN_ID_KEY, String(this.currentLoginId));
    this.svmOfBrowserTab.set(null);
    this.departmentOfBrowserTab.set(null);
    this.endedSubject.next();
  }

  private storedRecord<T>(key: SessionKey): Signal<T | undefined> {
    const text = this.textSignal(key);
    return computed(() => decodeRecord<T>(text()));
  }

  private textSignal(key: SessionKey) {
    let text = this.textSignals.get(key);
    if (!text) this.textSignals.set(key, (text = signal(localStorage.getItem(key))));
    return text;
  }
}
