import { Injectable, Signal, WritableSignal, computed, signal } from '@angular/core';
import { Subject } from 'rxjs';
import { Stopped } from '../stopped';
import { tabMemory } from '../screens/tab-memory';
import { decodeBase64, decodeRecord, encodeRecord } from './base64';
import { isSet, sameId } from '../same';
import { Department, MenuItem, SvmItem, TokenPayload, User, UserRecord } from './session.records';

/** What the session keeps in local storage, each value as a string. */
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

/** Key in session storage: the number of logins and logouts in this tab so far. See `Session.login`. */
const LOGIN = 'login';
/** Key in session storage: the user whose session ended without a logout, and their secretariat, to restore it. */
const LEFT = 'left';

/** Stores a text. If the storage is full, the app goes on with the value in memory. */
function keep(storage: Storage, key: string, text: string) {
  try {
    storage.setItem(key, text);
  } catch {
    // The storage is full, and keeps the old value. If that is a token, it may still work after a reload.
  }
}

/** The account that a token belongs to; undefined if the token can't be read. */
function payloadOf(token: string | null): TokenPayload | undefined {
  try {
    const payload = token?.split('.')[1];
    return payload ? JSON.parse(decodeBase64(payload)) : undefined;
  } catch {
    return undefined;
  }
}

/**
 * Whether a token belongs to a different account than the stored login. Example: Asha logs in, while Ravi is still
 * logged in in another tab. The next reply to that tab renews Ravi's token, and overwrites Asha's in local storage. If
 * this went unnoticed, Asha would send her requests as Ravi.
 */
function isOfAnotherAccount(token: string | null, record: UserRecord | undefined) {
  const [owner, user] = [record?.token_usr_id, payloadOf(token)?.usr_id];
  return !!owner && !!user && !sameId(owner, user);
}

/**
 * Who is logged in, and which secretariat they work for. Screens read it as signals.
 *
 * A login with a password takes two steps: `openAccount()` stores the account, then `openPosition()` the position that
 * the user works in. For an account with a single position, both follow at once. A login by one-time code has no
 * position, and stores a menu instead. After that `entered()` is true, and the guards in `screens/needs-session.ts`
 * open the app.
 *
 * All tabs of a browser share the login, which is in local storage. Each tab has its own secretariat and department,
 * and the records that its screens were opened with, in session storage (`tabMemory`). `followOtherTabs()` reacts when
 * another tab logs in or out.
 */
@Injectable({ providedIn: 'root' })
export class Session {
  private readonly texts = new Map<SessionKey, WritableSignal<string | null>>();

  /** The stored account; undefined before a login, or if it can't be decoded. */
  readonly record = this.decoded<UserRecord>('UsrDtls');
  /**
   * The user, with their position in the secretariat that was chosen in this tab. The position in the stored `record`
   * might be another one: all tabs share that record, and each tab can have its own secretariat.
   */
  readonly user = computed((): User | undefined => {
    const user = this.record()?.user;
    const svm_id = this.chosenSvm()?.svm_id ?? user?.lctn?.svm_id;
    const pstn_id = Number(this.svmData()?.find((it) => sameId(it.svm_id, svm_id))?.pstn_id);
    return user && pstn_id ? { ...user, pstn_id } : user;
  });
  readonly role = computed(() => this.user()?.roles);
  readonly workplace = computed(() => this.user()?.lctn);
  readonly menu = this.decoded<MenuItem[]>('mnuDtls');
  /** All secretariats that the user works for, maybe with a different position in each. */
  readonly svmData = this.decoded<SvmItem[]>('svmData');
  /** Whether the user is logged in with a position. After a login by one-time code, they have none. */
  readonly hasPosition = computed(() => !!this.user() && this.text('pstnLgn')() === '1');
  /**
   * Whether the login is finished, so that the user can open the app's screens.
   *
   * A login with a password is finished once the user has a position. A login by one-time code has none: it is finished
   * once the menu is stored, unless the user has to change their password first.
   */
  readonly entered = computed(
    () => this.hasPosition() || (!!this.user() && !!this.menu() && !isSet(this.user()?.chnge_pwd_in)),
  );

  // The chosen secretariat survives a reload: without it, the app wouldn't find the drafts that belong to it.
  private readonly chosenSvm = signal(tabMemory.read<SvmItem>('svm'));
  private readonly chosenDepartment = signal(tabMemory.read<Department>('department'));
  /** The secretariat that was chosen on the dashboard. Most screens should use `SvmInUse` instead. */
  readonly svm = this.chosenSvm.asReadonly();
  readonly department = this.chosenDepartment.asReadonly();

  /**
   * The number of the current login. It goes up at each step of a login and at each logout in this tab. Late replies to
   * requests from an earlier login are ignored, and so are the records that screens were opened with then.
   */
  get login() {
    return this.logins;
  }
  private logins = Number(sessionStorage.getItem(LOGIN));
  /** Whether this tab uses the login in local storage, which may have begun in another tab. */
  private usesStoredLogin = false;

  private readonly ends = new Subject<void>();
  /** Emits when a login ends: at a logout, when the session expires, and at each step of a new login. */
  readonly ended = this.ends.asObservable();

  constructor() {
    const ownerBefore = tabMemory.read<string>('whose');
    // If the login has changed in another tab since this one was last loaded, forget what was open here.
    if (ownerBefore && ownerBefore !== this.owner()) this.end();
    // Read the token now, because another tab might soon replace the stored one. `text()` keeps it in memory.
    if (isOfAnotherAccount(this.text('x-access-token')(), this.record())) this.expire();
    if (this.record()) this.useStoredLogin();
  }

  /** Waits for a promise. If the login has ended by the time it settles, rejects with `Stopped`: the screen is gone. */
  within<T>(work: Promise<T>): Promise<T> {
    const { login } = this;
    return work.finally(() => {
      if (login !== this.login) throw new Stopped();
    });
  }

  text(key: SessionKey): Signal<string | null> {
    return this.holder(key);
  }

  store(key: SessionKey, text: string) {
    this.holder(key).set(text);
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

  /**
   * Call it when the user starts to log in. This tab then ignores a login in another tab until that one is finished. If
   * this tab is logged in already, nothing changes: it must notice when another tab logs out.
   */
  beginLogin() {
    if (!this.entered()) this.usesStoredLogin = false;
  }

  /** First step of a login: stores the account, removes the old position and menu. The new token is stored already. */
  openAccount(record: UserRecord) {
    this.end();
    this.remove('UsrDtls', 'svmData', 'pstnLgn', 'pstn_id', 'mnuDtls');
    this.storeRecord('UsrDtls', { ...record, token_usr_id: this.tokenPayload()?.usr_id });
    this.useStoredLogin();
  }

  /** Cancels an unfinished login, for example if the user goes back instead of choosing one of their positions. */
  closeAccount() {
    if (this.entered() || !this.usesStoredLogin) return;
    this.end();
    this.remove('UsrDtls', 'x-access-token');
  }

  /** Second step of a login, or a later change of position. Stores the position that the user works in. */
  openPosition(record: UserRecord, pstn_id = record.user.pstn_id) {
    this.openAccount(record);
    const secretariats = record.user.lctn?.svmData;
    if (secretariats) this.storeRecord('svmData', secretariats);
    // The position is also stored separately, because `chooseSvm()` overwrites the one in the record.
    if (pstn_id) this.store('pstn_id', String(pstn_id));
    this.store('pstnLgn', '1');
    // Notes the user and position of this tab. `openAccount()` did that too early, when the position was still unknown.
    this.useStoredLogin();
    this.restoreSvm();
  }

  /** Logs out all tabs when the session has expired. If the same user logs in again, their secretariat is restored. */
  expire() {
    const left = this.userAndSvm();
    this.end();
    keep(sessionStorage, LEFT, left);
    // Not `localStorage.clear()`: other tabs would take that for a logout, and forget who was in which secretariat.
    for (const key of Object.keys(localStorage)) localStorage.removeItem(key);
    for (const text of this.texts.values()) text.set(null);
  }

  /** Clears local storage, and what the user has chosen and opened in this tab. `SignOut` calls it at a logout. */
  clear() {
    this.end();
    sessionStorage.removeItem(LEFT);
    localStorage.clear();
    for (const text of this.texts.values()) text.set(null);
  }

  /**
   * Reacts to what happens in other tabs of the browser, which share the login:
   *
   * - Calls `ended` if this tab was logged out, because the user has logged out in another tab, the session has expired
   *   there, or another user or position has logged in.
   * - Calls `begun` if this tab was logged in by a login in another tab.
   */
  followOtherTabs(follow: { ended: () => void; begun: () => void }) {
    // `key` is what has changed in local storage. `null` stands for a logout, which clears everything at once.
    const onChange = (key: string | null, newValue: string | null) => {
      if (!this.usesStoredLogin) {
        // A login in another tab ends by storing `pstnLgn` or `mnuDtls`. Only then is this tab logged in, too.
        const isFinished = !!newValue && ['pstnLgn', 'mnuDtls'].includes(key!);
        if (isFinished && this.join()) follow.begun();
        return;
      }
      // Ignore the token of another user, who is logged in in another tab: this tab must not send requests as them.
      const [mine, theirs] = [this.tokenPayload()?.usr_id, payloadOf(newValue)?.usr_id];
      if (key === 'x-access-token' && mine && theirs && !sameId(mine, theirs)) return;
      const [userBefore, left] = [this.user()?.usr_id, this.userAndSvm()];
      if (key) this.texts.get(key as SessionKey)?.set(newValue);
      const isReplaced = key === 'pstn_id' || this.user()?.usr_id !== userBefore;
      if (key && !isReplaced) return;
      for (const text of this.texts.values()) text.set(null);
      this.end();
      if (key) keep(sessionStorage, LEFT, left);
      follow.ended();
    };
    addEventListener('storage', ({ key, newValue, storageArea }) => {
      if (storageArea === localStorage) onChange(key, newValue);
    });
    // When the user goes back, the browser may show a cached page. In Safari it has missed all storage events.
    addEventListener('pageshow', ({ persisted }) => {
      if (!persisted) return;
      if (!localStorage.getItem('UsrDtls')) return onChange(null, null);
      // Ends with `pstnLgn`, which logs this tab in if the user has logged in again in another tab.
      for (const key of [...this.texts.keys(), 'pstnLgn'] as SessionKey[]) {
        const stored = localStorage.getItem(key);
        if (stored !== this.text(key)()) onChange(key, stored);
      }
    });
  }

  /** Logs this tab in after a login in another tab, unless another user was logged in here and hasn't logged out. */
  private join(): boolean {
    const left = JSON.parse(sessionStorage.getItem(LEFT) ?? 'null');
    const record = decodeRecord<UserRecord>(localStorage.getItem('UsrDtls'));
    if (left && !sameId(left.usr_id, record?.user.usr_id)) return false;
    if (isOfAnotherAccount(localStorage.getItem('x-access-token'), record)) return false;
    for (const [key, text] of this.texts) text.set(localStorage.getItem(key));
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

  /** Identifies the stored login by its user and position. */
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
    keep(sessionStorage, LOGIN, String(++this.logins));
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
