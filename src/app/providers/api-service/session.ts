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

/** Session storage: counts the logins and logouts in this tab. The tab's history entries contain this number, too. */
const LOGIN = 'login';
/** Session storage: who was logged in when the session ended without a logout, and their secretariat. */
const LEFT = 'left';

/** Stores a text. If the storage is full, the app goes on with the value in memory. */
function keep(storage: Storage, key: string, text: string) {
  try {
    storage.setItem(key, text);
  } catch {
    // The old value stays: after a reload, an older token may still work.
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
 * Whether a token belongs to another account than the stored login. Each reply may bring a new token, which is stored.
 * If a tab hasn't noticed yet that another user has logged in elsewhere, it overwrites their token with its own. They
 * would then send requests in the previous user's name.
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
   * The user, with the position that belongs to this tab's secretariat. The stored record has the position of whichever
   * tab chose a secretariat last.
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
  /** The user's secretariats. Each may be served by another of their positions. */
  readonly svmData = this.decoded<SvmItem[]>('svmData');
  /** Whether a position is logged in. A login by one-time code has none. */
  readonly hasPosition = computed(() => !!this.user() && this.text('pstnLgn')() === '1');
  /**
   * Whether the user is inside the app. A login by one-time code has no position, but it does have a menu, and it
   * doesn't bypass a required change of password.
   */
  readonly entered = computed(
    () => this.hasPosition() || (!!this.user() && !!this.menu() && !isSet(this.user()?.chnge_pwd_in)),
  );

  // Restored after a reload, because drafts belong to a secretariat.
  private readonly chosenSvm = signal(tabMemory.read<SvmItem>('svm'));
  private readonly chosenDepartment = signal(tabMemory.read<Department>('department'));
  /** The secretariat that was chosen on the dashboard. Most screens should use `SvmInUse` instead. */
  readonly svm = this.chosenSvm.asReadonly();
  readonly department = this.chosenDepartment.asReadonly();

  /**
   * A number that changes whenever a login begins or ends in this tab, and between its two steps. Replies to requests
   * that were sent under another number, and records that screens were opened with then, are ignored.
   */
  get login() {
    return this.logins;
  }
  private logins = Number(sessionStorage.getItem(LOGIN));
  /** Whether this tab uses the stored login, no matter in which tab that was begun. */
  private usesStoredLogin = false;

  private readonly ends = new Subject<void>();
  /** Emits when a login ends. Each new login ends the previous one, and so does each step of a login. */
  readonly ended = this.ends.asObservable();

  constructor() {
    const ownerBefore = tabMemory.read<string>('whose');
    // If another tab has logged out meanwhile, or has logged in another user or position, drop what was open here.
    if (ownerBefore && ownerBefore !== this.owner()) this.end();
    // `text()` also loads the token into memory. Don't leave that to the first request: until then, another tab might
    // overwrite the stored one.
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

  /** The text that is stored under a key, as a signal. */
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
   * Call it when a login begins in this tab: from then on, an unfinished login in another tab doesn't affect this one.
   * A tab that is already inside the app still follows a logout.
   */
  beginLogin() {
    if (!this.entered()) this.usesStoredLogin = false;
  }

  /** First step of a login. Removes the previous account, position and menu. The stored token is the new one by now. */
  openAccount(record: UserRecord) {
    this.end();
    this.remove('UsrDtls', 'svmData', 'pstnLgn', 'pstn_id', 'mnuDtls');
    this.storeRecord('UsrDtls', { ...record, token_usr_id: this.tokenPayload()?.usr_id });
    this.useStoredLogin();
  }

  /** Cancels a login between its two steps, so that nobody can finish it later. Leaves another tab's login alone. */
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
    // Again, because `openAccount()` did this before the position was known.
    this.useStoredLogin();
    this.restoreSvm();
  }

  /** Call it when the session has expired. If the same user logs in again, they are back in the same secretariat. */
  expire() {
    const left = this.userAndSvm();
    this.end();
    keep(sessionStorage, LEFT, left);
    // Key by key: this logs out the other tabs, too, but they remember the user and their secretariat. After
    // `localStorage.clear()` they would forget both, as after a logout.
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
   * Keeps this tab in step with the others. Calls `ended` when this tab is logged out because, in another tab, the user
   * has logged out, the session has expired, or another user or position has replaced it. Calls `begun` when a login in
   * another tab has logged this tab in, too.
   */
  followOtherTabs(follow: { ended: () => void; begun: () => void }) {
    // If `key` is `null`, everything was cleared at once, as by a logout, or nobody is logged in any more.
    const onChange = (key: string | null, newValue: string | null) => {
      if (!this.usesStoredLogin) {
        // A login stores one of these last: before that it isn't finished.
        const isFinished = !!newValue && ['pstnLgn', 'mnuDtls'].includes(key!);
        if (isFinished && this.join()) follow.begun();
        return;
      }
      // Ignore the token of another user who is or was logged in elsewhere: this tab must not send it.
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
    // Going back may restore a page from the browser's cache. In Safari it never gets the storage events it has missed.
    addEventListener('pageshow', ({ persisted }) => {
      if (!persisted) return;
      if (!localStorage.getItem('UsrDtls')) return onChange(null, null);
      // `pstnLgn` comes last, as in a login: if another key has just logged this tab out, this one lets the same user
      // in again.
      for (const key of [...this.texts.keys(), 'pstnLgn'] as SessionKey[]) {
        const stored = localStorage.getItem(key);
        if (stored !== this.text(key)()) onChange(key, stored);
      }
    });
  }

  /** Joins the login of another tab, unless the session that ended in this tab was another user's. */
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
