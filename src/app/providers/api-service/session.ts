import { Injectable, Signal, WritableSignal, computed, signal } from '@angular/core';
import { Subject } from 'rxjs';
import { Cancelled } from '../cancelled';
import { tabMemory } from '../screens/tab-memory';
import { decodeBase64, decodeRecord, encodeRecord } from './base64';
import { isSet, sameId } from '../same';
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
const LOGIN = 'login';
/** Key in session storage: the user and secretariat to restore after the session has expired. */
const LEFT = 'left';

function keep(storage: Storage, key: string, text: string) {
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
function isOfAnotherAccount(token: string | null, record: UserRecord | undefined) {
  const [owner, user] = [record?.token_usr_id, payloadOf(token)?.usr_id];
  return !!owner && !!user && !sameId(owner, user);
}

/**
 * Who is logged in, and for which secretariat. Screens read it as signals.
 *
 * The usual login, at `/userlogin`, stores the account (`openAccount()`), then the user's position
 * (`openPosition()`). The login at `/login`, by one-time code only, stores a menu instead of a position.
 * After either login, `entered()` is true, and the guards in `screens/needs-session.ts` open the app.
 *
 * All tabs of a browser share the login, in local storage. Each tab has its own secretariat, department and opened
 * records, in session storage. `followOtherTabs()` reacts when another tab logs in or out.
 */
@Injectable({ providedIn: 'root' })
export class Session {
  private readonly texts = new Map<SessionKey, WritableSignal<string | null>>();

  /** The stored account; undefined before a login. */
  readonly record = this.decoded<UserRecord>('UsrDtls');
  /** The user, with their position in the secretariat that this tab shows. */
  readonly user = computed((): User | undefined => {
    const user = this.record()?.user;
    const svm_id = this.chosenSvm()?.svm_id ?? user?.lctn?.svm_id;
    const pstn_id = Number(this.svmData()?.find((it) => sameId(it.svm_id, svm_id))?.pstn_id);
    return user && pstn_id ? { ...user, pstn_id } : user;
  });
  readonly role = computed(() => this.user()?.roles);
  readonly workplace = computed(() => this.user()?.lctn);
  readonly menu = this.decoded<MenuItem[]>('mnuDtls');
  /** The secretariats of the position that the user has logged in to. */
  readonly svmData = this.decoded<SvmItem[]>('svmData');
  /** Whether the user has opened a position. Users who logged in at `/login`, not `/userlogin`, have none. */
  readonly hasPosition = computed(() => !!this.user() && this.text('pstnLgn')() === '1');
  /** Whether the login is finished. */
  readonly isLoggedIn = computed(
    () => this.hasPosition() || (!!this.user() && !!this.menu() && !isSet(this.user()?.chnge_pwd_in)),
  );

  // Drafts belong to a secretariat, so the choice must survive a reload.
  private readonly chosenSvm = signal(tabMemory.read<SvmItem>('svm'));
  private readonly chosenDepartment = signal(tabMemory.read<Department>('department'));
  /** The secretariat chosen on the dashboard. Most screens should use `SvmInUse` instead. */
  readonly svm = this.chosenSvm.asReadonly();
  readonly department = this.chosenDepartment.asReadonly();

  /** The number of the current login. Late replies to requests from an earlier login are ignored. */
  get login() {
    return this.logins;
  }
  /**
   * Random, so that each login has another number, and no user sees the records of an earlier one. A time wouldn't do:
   * clocks are set back. A tab that the browser has restored still has its history, but not always its session storage:
   * then the number comes from local storage, so that the same user still finds their records.
   */
  private logins = Number(sessionStorage.getItem(LOGIN) ?? localStorage.getItem(LOGIN) ?? Math.random());
  /** False while this tab is logged out, even if another tab has stored a login in local storage. */
  private usesStoredLogin = false;
  /** The last token that this tab has stored itself. */
  private ownToken?: string;

  private readonly ends = new Subject<void>();
  /** Emits when the user logs out, logs in or changes their position, and when the session expires. */
  readonly ended = this.ends.asObservable();

  constructor() {
    keep(sessionStorage, LOGIN, String(this.logins));
    const ownerBefore = tabMemory.read<string>('whose');
    // Another tab may have changed the login since this tab was last loaded.
    if (ownerBefore && ownerBefore !== this.owner()) this.end();
    if (isOfAnotherAccount(this.text('x-access-token')(), this.record())) this.expire();
    if (this.record()) this.useStoredLogin();
  }

  /** Rejects with `Cancelled` if the login ends before the promise settles. */
  within<T>(work: Promise<T>): Promise<T> {
    const { login } = this;
    return work.finally(() => {
      if (login !== this.login) throw new Cancelled();
    });
  }

  text(key: SessionKey): Signal<string | null> {
    return this.holder(key);
  }

  store(key: SessionKey, text: string) {
    this.holder(key).set(text);
    if (key === 'x-access-token') this.ownToken = text;
    keep(localStorage, key, text);
  }

  storeRecord(key: SessionKey, record: unknown) {
    this.store(key, encodeRecord(record));
  }

  remove(...keys: SessionKey[]) {
    for (const key of keys) {
      localStorage.removeItem(key);
      this.holder(key).set(null);
    }
  }

  /** Call it when the user starts to log in: this tab then ignores unfinished logins in other tabs. */
  beginLogin() {
    if (!this.isLoggedIn()) this.usesStoredLogin = false;
  }

  /** First step of a login: stores the user's account. Store the token before. */
  openAccount(record: UserRecord) {
    this.end();
    keep(localStorage, LOGIN, String(this.logins));
    this.remove('UsrDtls', 'svmData', 'pstnLgn', 'pstn_id', 'mnuDtls');
    this.storeRecord('UsrDtls', { ...record, token_usr_id: this.tokenPayload()?.usr_id });
    this.useStoredLogin();
  }

  /** Cancels an unfinished login, such as when the user goes back. */
  closeAccount() {
    if (this.isLoggedIn() || !this.usesStoredLogin) return;
    this.end();
    this.remove('UsrDtls', 'x-access-token');
  }

  /** Stores the user's position: the second step of a login, or a later change. */
  openPosition(record: UserRecord, pstn_id = record.user.pstn_id) {
    this.openAccount(record);
    const secretariats = record.user.lctn?.svmData;
    if (secretariats) this.storeRecord('svmData', secretariats);
    // Other tabs notice by this key that the user has chosen another position.
    if (pstn_id) this.store('pstn_id', String(pstn_id));
    this.store('pstnLgn', '1');
    // Repeat this: `openAccount()` did it before the position was known.
    this.useStoredLogin();
    this.restoreSvm();
  }

  /** Logs out all tabs after the session has expired, but remembers the user's secretariat. */
  expire() {
    const left = this.userAndSvm();
    this.end();
    keep(sessionStorage, LEFT, left);
    // Other tabs would take `localStorage.clear()` for a logout, and forget the user's secretariat.
    // Remove the token after these two keys: a tab that has just renewed the token then knows that it must remove it.
    for (const key of [LOGIN, 'UsrDtls', ...Object.keys(localStorage)]) localStorage.removeItem(key);
    for (const text of this.texts.values()) text.set(null);
  }

  /** Logs out all tabs, and forgets the user's secretariat. */
  clear() {
    this.end();
    sessionStorage.removeItem(LEFT);
    localStorage.clear();
    for (const text of this.texts.values()) text.set(null);
  }

  /**
   * Follows what happens to the login in other tabs:
   *
   * - Calls `ended` if this tab was logged out, by a logout or by another login there.
   * - Calls `begun` if this tab was logged in.
   */
  followOtherTabs(follow: { ended: () => void; begun: () => void }) {
    const onChange = (key: string | null, newValue: string | null) => {
      if (!this.usesStoredLogin) {
        // A login stores one of these keys last. So the login in the other tab is complete.
        const isFinished = !!newValue && ['pstnLgn', 'mnuDtls'].includes(key!);
        if (isFinished && this.join()) follow.begun();
        return;
      }
      // Ignore another user's token: this tab must not send requests as them.
      const [mine, theirs] = [this.tokenPayload()?.usr_id, payloadOf(newValue)?.usr_id];
      if (key === 'x-access-token' && mine && theirs && !sameId(mine, theirs)) return;
      const [userBefore, left] = [this.user()?.usr_id, this.userAndSvm()];
      if (key) this.texts.get(key as SessionKey)?.set(newValue);
      const isReplaced = key === 'pstn_id' || this.user()?.usr_id !== userBefore;
      if (key && !isReplaced) return;
      for (const text of this.texts.values()) text.set(null);
      this.end();
      // After the logout, but before this event, a reply may have renewed the token here.
      // While another tab changes the position, `UsrDtls` is missing, too, but all tabs still need the token.
      const isLoggedOut = !localStorage.getItem('UsrDtls') && !localStorage.getItem(LOGIN);
      if (isLoggedOut && localStorage.getItem('x-access-token') === this.ownToken)
        localStorage.removeItem('x-access-token');
      if (key) keep(sessionStorage, LEFT, left);
      follow.ended();
    };
    addEventListener('storage', ({ key, newValue, storageArea }) => {
      if (storageArea === localStorage) onChange(key, newValue);
    });
    // After going back, the browser may show an old copy of the page, which has missed a login or logout.
    addEventListener('pageshow', ({ persisted }) => {
      if (!persisted) return;
      if (!localStorage.getItem('UsrDtls')) return onChange(null, null);
      for (const key of this.texts.keys()) {
        const stored = localStorage.getItem(key);
        if (this.usesStoredLogin && stored !== this.text(key)()) onChange(key, stored);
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
  private join(): boolean {
    const left = JSON.parse(sessionStorage.getItem(LEFT) ?? 'null');
    const record = decodeRecord<UserRecord>(localStorage.getItem('UsrDtls'));
    if (left && !sameId(left.usr_id, record?.user.usr_id)) return false;
    if (isOfAnotherAccount(localStorage.getItem('x-access-token'), record)) return false;
    for (const [key, text] of this.texts) text.set(localStorage.getItem(key));
    this.logins = Number(localStorage.getItem(LOGIN) ?? this.logins);
    keep(sessionStorage, LOGIN, String(this.logins));
    this.useStoredLogin();
    this.restoreSvm();
    return true;
  }

  chooseSvm(svm: SvmItem | null) {
    this.chosenSvm.set(svm);
    tabMemory.keep('svm', svm);
    const record = this.record();
    if (svm?.pstn_id && record)
      this.storeRecord('UsrDtls', { ...record, user: { ...record.user, pstn_id: Number(svm.pstn_id) } });
  }

  chooseDepartment(department: Department | null) {
    this.chosenDepartment.set(department);
    tabMemory.keep('department', department);
  }

  tokenPayload(): TokenPayload | undefined {
    return payloadOf(this.text('x-access-token')());
  }

  private owner() {
    return `${this.user()?.usr_id} ${this.text('pstn_id')()}`;
  }

  private useStoredLogin() {
    this.usesStoredLogin = true;
    tabMemory.keep('whose', this.owner());
  }

  private userAndSvm() {
    return JSON.stringify({ usr_id: this.user()?.usr_id, svm_id: this.svm()?.svm_id });
  }

  private restoreSvm() {
    const left = JSON.parse(sessionStorage.getItem(LEFT) ?? 'null');
    const svm = this.svmData()?.find((it) => sameId(it.svm_id, left?.svm_id));
    if (svm && sameId(left.usr_id, this.user()?.usr_id)) this.chooseSvm(svm);
    sessionStorage.removeItem(LEFT);
  }

  private end() {
    this.usesStoredLogin = false;
    tabMemory.clear();
    this.logins = Math.random();
    keep(sessionStorage, LOGIN, String(this.logins));
    this.chosenSvm.set(null);
    this.chosenDepartment.set(null);
    this.ends.next();
  }

  private decoded<T>(key: SessionKey): Signal<T | undefined> {
    const text = this.holder(key);
    return computed(() => decodeRecord<T>(text()));
  }

  private holder(key: SessionKey) {
    let text = this.texts.get(key);
    if (!text) this.texts.set(key, (text = signal(localStorage.getItem(key))));
    return text;
  }
}
