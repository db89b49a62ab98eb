import { Injectable, Signal, WritableSignal, computed, signal } from '@angular/core';
import { Subject } from 'rxjs';
import { Stopped } from '../stopped';
import { tabMemory } from '../screens/tab-memory';
import { decodeBase64, decodeRecord, encodeRecord } from './base64';
import { isSet, sameId } from '../same';
import { Department, MenuItem, SvmItem, TokenPayload, User, UserRecord } from './session.records';

/** Local storage of the session; each value is a text. */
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

/** Counts logins and logouts; the browser keeps it as long as the tab's history. */
const LOGIN = 'login';
/** Who was logged in when the session ran out, and the secretariat that they had chosen. */
const LEFT = 'left';

/** Stores a text where there is room for it. Where there is none, the app goes on with what it has in memory. */
function keep(storage: Storage, key: string, text: string) {
  try {
    storage.setItem(key, text);
  } catch {
    // What was stored before stays: a reload may still go on with an older token.
  }
}

/** What a token tells of the account; undefined when it can't be read. */
function payloadOf(token: string | null): TokenPayload | undefined {
  try {
    const payload = token?.split('.')[1];
    return payload ? JSON.parse(decodeBase64(payload)) : undefined;
  } catch {
    return undefined;
  }
}

/**
 * Whether a stored token is another account's than the login's: a tab that hasn't heard of that login yet has stored its
 * own. Who went on with it would work in somebody else's name.
 */
function isOthers(token: string | null, record: UserRecord | undefined) {
  const [owner, now] = [record?.token_usr_id, payloadOf(token)?.usr_id];
  return !!owner && !!now && !sameId(owner, now);
}

/** Who is logged in, and what was chosen: kept in local storage, and told to every screen that reads it. */
@Injectable({ providedIn: 'root' })
export class Session {
  private readonly texts = new Map<SessionKey, WritableSignal<string | null>>();

  /** The user record, once a login has stored one that can be read. */
  readonly record = this.decoded<UserRecord>('UsrDtls');
  /**
   * With the position that serves the secretariat in use here: what is stored holds the one of the tab that chose
   * last.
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
  /** The secretariats of the position that is logged in. */
  readonly svmData = this.decoded<SvmItem[]>('svmData');
  /** Whether a position has been logged in. */
  readonly hasPosition = computed(() => !!this.user() && this.text('pstnLgn')() === '1');
  /**
   * Whether a login has led into the app. One by code alone has no position, but a menu; it doesn't pass a
   * password that has to change.
   */
  readonly entered = computed(
    () => this.hasPosition() || (!!this.user() && !!this.menu() && !isSet(this.user()?.chnge_pwd_in)),
  );

  // A page that is loaded anew goes on where it was: what is entered there belongs to the secretariat.
  private readonly chosenSvm = signal(tabMemory.read<SvmItem>('svm'));
  private readonly chosenDepartment = signal(tabMemory.read<Department>('department'));
  /** The secretariat chosen on the dashboard. Most screens want `SvmInUse` instead. */
  readonly svm = this.chosenSvm.asReadonly();
  readonly department = this.chosenDepartment.asReadonly();

  /**
   * Tells this login from those before it in this tab: a reply to what was asked then, or the record that a
   * screen was opened with, counts for nothing now.
   */
  get login() {
    return this.logins;
  }
  private logins = Number(sessionStorage.getItem(LOGIN));
  /** Whether this tab is in the session that is stored: another one may have begun it. */
  private isHere = false;

  private readonly ends = new Subject<void>();
  /** Tells of each end of a login. A new one ends the one before it, an account's position the account's. */
  readonly ended = this.ends.asObservable();

  constructor() {
    const whose = tabMemory.read<string>('whose');
    // Another tab has ended that login while this page was gone: what was chosen and opened in it counts for nothing.
    if (whose && whose !== this.whose()) this.end();
    // The token is read here, not with the first request: by then another tab may have stored its own.
    if (isOthers(this.text('x-access-token')(), this.record())) this.expire();
    if (this.record()) this.enter();
  }

  /** What comes of something that may outlast this login: then it is `Stopped`, as the screen that waits is gone. */
  within<T>(work: Promise<T>): Promise<T> {
    const { login } = this;
    return work.finally(() => {
      if (login !== this.login) throw new Stopped();
    });
  }

  /** What is stored under a key. */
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
   * Somebody begins to log in here: whatever becomes of a login that another tab has half-way, this one goes on. A tab
   * that is in still hears of a logout.
   */
  beginLogin() {
    if (!this.entered()) this.isHere = false;
  }

  /** The user has proved who they are. What an earlier login has left is gone, except for the token. */
  openAccount(record: UserRecord) {
    this.end();
    this.remove('UsrDtls', 'svmData', 'pstnLgn', 'pstn_id', 'mnuDtls');
    this.storeRecord('UsrDtls', { ...record, token_usr_id: this.tokenPayload()?.usr_id });
    this.enter();
  }

  /** A login that was left half-way lets nobody in later. One that another tab has begun since goes on. */
  closeAccount() {
    if (this.entered() || !this.isHere) return;
    this.end();
    this.remove('UsrDtls', 'x-access-token');
  }

  /** Goes on in one of the account's positions. */
  openPosition(record: UserRecord, pstn_id = record.user.pstn_id) {
    this.openAccount(record);
    const secretariats = record.user.lctn?.svmData;
    if (secretariats) this.storeRecord('svmData', secretariats);
    // the record's own one follows the secretariat that is chosen on the dashboard
    if (pstn_id) this.store('pstn_id', String(pstn_id));
    this.store('pstnLgn', '1');
    this.enter();
    this.goOnWhereLeft();
  }

  /** The session has run out: the same user goes on in the same secretariat. */
  expire() {
    const left = this.left();
    this.end();
    keep(sessionStorage, LEFT, left);
    // Other tabs hear of a text that is removed, and so know this from a logout.
    for (const key of Object.keys(localStorage)) localStorage.removeItem(key);
    for (const text of this.texts.values()) text.set(null);
  }

  /** The user has logged out. Empties local storage and every choice made in this session. */
  clear() {
    this.end();
    sessionStorage.removeItem(LEFT);
    localStorage.clear();
    for (const text of this.texts.values()) text.set(null);
  }

  /**
   * The session is the same in all tabs: one that is ended or replaced elsewhere ends here too, also when the same
   * user goes on in another position. Once they have logged in elsewhere, they are in here as well.
   */
  followOtherTabs(follow: { ended: () => void; begun: () => void }) {
    const hear = (key: string | null, newValue: string | null) => {
      if (!this.isHere) {
        // the last that a login stores
        const isIn = !!newValue && ['pstnLgn', 'mnuDtls'].includes(key!);
        if (isIn && this.join()) follow.begun();
        return;
      }
      // Somebody else is logging in there, or was in before: nothing goes out from here in their name.
      const [mine, theirs] = [this.tokenPayload()?.usr_id, payloadOf(newValue)?.usr_id];
      if (key === 'x-access-token' && mine && theirs && !sameId(mine, theirs)) return;
      const [user, left] = [this.user()?.usr_id, this.left()];
      if (key) this.texts.get(key as SessionKey)?.set(newValue);
      const isReplaced = key === 'pstn_id' || this.user()?.usr_id !== user;
      if (key && !isReplaced) return;
      for (const text of this.texts.values()) text.set(null);
      this.end();
      // Without a key all was removed: the user has logged out.
      if (key) keep(sessionStorage, LEFT, left);
      follow.ended();
    };
    addEventListener('storage', ({ key, newValue, storageArea }) => {
      if (storageArea === localStorage) hear(key, newValue);
    });
    // On the way back to it, a browser may show a page as it was left. An iPhone's never tells it what has changed since.
    addEventListener('pageshow', ({ persisted }) => {
      if (!persisted) return;
      if (!localStorage.getItem('UsrDtls')) return hear(null, null);
      // The last that a login stores comes last: the same user is in again.
      for (const key of [...this.texts.keys(), 'pstnLgn'] as SessionKey[]) {
        const stored = localStorage.getItem(key);
        if (stored !== this.text(key)()) hear(key, stored);
      }
    });
  }

  /** Goes on with the login of another tab, unless somebody else has left here. */
  private join(): boolean {
    const left = JSON.parse(sessionStorage.getItem(LEFT) ?? 'null');
    const record = decodeRecord<UserRecord>(localStorage.getItem('UsrDtls'));
    if (left && !sameId(left.usr_id, record?.user.usr_id)) return false;
    if (isOthers(localStorage.getItem('x-access-token'), record)) return false;
    for (const [key, text] of this.texts) text.set(localStorage.getItem(key));
    this.enter();
    this.goOnWhereLeft();
    return true;
  }

  /** The screens that read the secretariat and the position follow the choice. */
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

  /** Tells the login that is stored from that of another user, or in another position. */
  private whose() {
    return `${this.user()?.usr_id} ${this.text('pstn_id')()}`;
  }

  private enter() {
    this.isHere = true;
    tabMemory.keep('whose', this.whose());
  }

  private left() {
    return JSON.stringify({ usr_id: this.user()?.usr_id, svm_id: this.svm()?.svm_id });
  }

  private goOnWhereLeft() {
    const left = JSON.parse(sessionStorage.getItem(LEFT) ?? 'null');
    const svm = this.svmData()?.find((it) => sameId(it.svm_id, left?.svm_id));
    if (svm && sameId(left.usr_id, this.user()?.usr_id)) this.chooseSvm(svm);
    sessionStorage.removeItem(LEFT);
  }

  private end() {
    this.isHere = false;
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
