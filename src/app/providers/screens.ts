import { Location } from '@angular/common';
import {
  Injectable,
  Signal,
  WritableSignal,
  computed,
  effect,
  inject,
  linkedSignal,
  signal,
} from '@angular/core';
import {
  CanActivateChildFn,
  GuardsCheckEnd,
  NavigationCancel,
  NavigationCancellationCode,
  NavigationEnd,
  NavigationError,
  NavigationSkipped,
  NavigationStart,
  Router,
  UrlSerializer,
  UrlTree,
} from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { Platform } from '@ionic/angular/platform';
import { filter, firstValueFrom, merge, timer } from 'rxjs';
import { Session, tabMemory } from './api-service/session';
import { backFromModal } from './close-modals';
import { Cover } from './cover';
import type { Entry } from './entry';

type Options = Parameters<NavController['navigateForward']>[1];

/**
 * What the screens are opened with, by address. Each feature tells its own beside its routes:
 * `declare module '@app/providers/screens' { interface OpenedWith { '/benches/details': BenchRow } }`
 */
// eslint-disable-next-line @typescript-eslint/no-empty-object-type
export interface OpenedWith {}

/** An address that is put together while the app runs says nothing about its record. */
type RecordOf<Address extends string> = Address extends keyof OpenedWith ? OpenedWith[Address] : unknown;

/** What a screen was opened with, and in which login. */
interface Handed {
  record?: unknown;
  login?: number;
  /** Tells one opening from the next; the way back to a screen is none. */
  opening?: number;
}

const pathOf = (url: string | UrlTree | unknown[]) => {
  const [path] = [url].flat().join('/').split(/[?#]/);
  return `/${path}`.replace(/^\/+/, '/');
};

/** The paths in the browser's history by their place there, as far as this login has opened them. */
const readTrail = () => tabMemory.read<Record<number, string>>('trail') ?? {};

/** The browser keeps so many of them: what is gone can't be stepped back to. */
const HELD = 50;

const TAB = /^\/app\/tabs\/([^/?]+)/;

/** The way from one screen to the next. The record that a screen is opened with comes back with the way back. */
@Injectable({ providedIn: 'root' })
export class Screens extends NavController {
  private readonly cover = inject(Cover);
  private readonly session: Session;
  private readonly routes: Router;
  private readonly history: Location;
  /** The way back that is being walked was chosen on the screen, not on the phone. */
  private walks = false;
  /** The direction of a navigation that hasn't started yet. */
  private nextDirection?: Parameters<NavController['setDirection']>;
  /** By the screen's path. */
  private readonly handed = signal<ReadonlyMap<string, Handed>>(new Map());

  /** Choices that outlive their screen, by its path and their name, and the opening that they belong to. */
  readonly choices = new Map<string, { opening?: number; value: unknown }>();

  /** The element of the screen in sight. */
  inSight?: Element | null;
  /** What the user enters on it. */
  entry?: () => Entry | undefined;
  /** While the way back leads up on the screen in sight: what takes it there. */
  up?: () => (() => unknown) | undefined;
  /** Where its way back leads when there is no screen before it. */
  fallback?: () => string | undefined;
  /** Whether the user is asked about it: then the next screen isn't loading yet. */
  readonly asks = signal(false);

  constructor() {
    const location = inject(Location);
    const router = inject(Router);
    const session = inject(Session);
    super(inject(Platform), location, inject(UrlSerializer), router);
    this.session = session;
    this.routes = router;
    this.history = location;
    // The kit forgets the direction of one that overtakes another, and screens of an ended session would stay below.
    router.events.subscribe((event) => {
      const isOvertaken =
        event instanceof NavigationCancel &&
        event.code === NavigationCancellationCode.SupersededByNewNavigation;
      if (isOvertaken && this.nextDirection) this.setDirection(...this.nextDirection);
      if (event instanceof NavigationStart) this.nextDirection = undefined;
    });
    router.events.subscribe((event) => {
      if (!(event instanceof GuardsCheckEnd) || !event.shouldActivate) return;
      const { id, extras, trigger } = router.currentNavigation()!;
      const path = pathOf(event.urlAfterRedirects);
      const state: Handed = extras.state ?? (id === 1 ? location.getState() : {}) ?? {};
      const isBack = trigger === 'popstate' || this['direction'] === 'back';
      const opening = (isBack && this.handed().get(path)?.opening) || id;
      this.handed.update((all) => new Map(all).set(path, { ...state, opening }));
      tabMemory.keep(path, state);
    });
    router.events.pipe(filter((event) => event instanceof NavigationEnd)).subscribe((event) => {
      const here = this.place();
      if (here === undefined) return;
      const isBack = router.currentNavigation()?.trigger === 'popstate';
      const isHeld = (place: number) => place < here && place > here - HELD;
      const others = Object.entries(readTrail()).filter(([place]) => isBack || isHeld(Number(place)));
      tabMemory.keep('trail', { ...Object.fromEntries(others), [here]: pathOf(event.urlAfterRedirects) });
    });
  }

  override setDirection(...direction: Parameters<NavController['setDirection']>) {
    super.setDirection(...direction);
    this.nextDirection = direction;
  }

  /** Opens a screen with a record, which it reads with `opened`. */
  open<Address extends string>(address: Address, record?: RecordOf<Address>, options?: Options) {
    return this.navigateForward(address, { ...options, state: this.hand(record) });
  }

  /** The same in place of all screens before it. */
  openRoot<Address extends string>(address: Address, record?: RecordOf<Address>, options?: Options) {
    return this.navigateRoot(address, { ...options, state: this.hand(record) });
  }

  /** Like the phone's own button it steps back in the history, as far as the screen lies; else it takes this one's place. */
  override navigateBack(url: string | UrlTree | unknown[], options?: Options) {
    const path = pathOf(url);
    const here = this.place() ?? 0;
    const before = Object.entries(readTrail()).findLast(([place, it]) => Number(place) < here && it === path);
    if (before) return this.walk(Number(before[0]) - here, path);
    const state = this.handed().get(path) ?? tabMemory.read<Handed>(path) ?? undefined;
    return super.navigateBack(url, { state, ...options, replaceUrl: true });
  }

  /** To the screen before this one, also after the page was loaded anew; false when there is none. */
  override async pop() {
    const before = readTrail()[(this.place() ?? 0) - 1];
    if (!before) return super.pop();
    await this.walk(-1, before);
    return true;
  }

  /** The way back from the screen in sight. */
  async leave() {
    const address = this.fallback?.();
    if (await this.pop()) return true;
    return address ? this.navigateBack(address) : this.navigateRoot('/app/tabs/tickets');
  }

  /** What a path was opened with in this login. */
  recordOf(path: string) {
    const { record, login } = this.handed().get(path) ?? {};
    return login === this.session.login ? record : undefined;
  }

  /** Whether another screen has led there, not the menu or the address alone. */
  isLedTo(path: string) {
    return this.handed().get(path)?.login !== undefined;
  }

  openingOf(path: string) {
    return this.handed().get(path)?.opening;
  }

  /** Whether the screen in sight may be left; one that only goes below the next one stays as it is. */
  async mayLeave(next: string): Promise<boolean> {
    const isBack = this.walks || this.routes.currentNavigation()?.trigger === 'popstate';
    // Like a tap, the way back waits for what a tap has begun: it ends on this screen.
    const goesBack = isBack || this['direction'] === 'back';
    if (this.cover.on() && goesBack) return false;
    // A modal has no address of its own.
    if (isBack && !this.walks && ((await backFromModal()) || this.goUp())) return false;
    const tab = TAB.exec(this.routes.url)?.[1];
    const switchesTab = tab && TAB.exec(next) && tab !== TAB.exec(next)![1];
    const entry = this.entry?.();
    // Once the session is over there is nothing to ask: what was entered waits for the next login.
    if (!this.session.user()) return true;
    if (!entry || (!goesBack && (switchesTab || this['direction'] === 'forward'))) return true;
    this.asks.set(true);
    const mayLeave = await entry.mayLeave().finally(() => this.asks.set(false));
    // The router asks for each part of the next address, the user is asked once.
    if (mayLeave) this.entry = undefined;
    // The screen lives on in its tab: there the next entry begins.
    if (switchesTab && entry.closed()) entry.begin();
    return mayLeave;
  }

  private goUp(): boolean {
    const up = this.up?.();
    if (up && !this.cover.on()) up();
    return !!up;
  }

  /** Where the router has put this screen in the browser's history. */
  private place() {
    return (this.history.getState() as { ɵrouterPageId?: number } | null)?.ɵrouterPageId;
  }

  /** Steps in the history, once the user has been asked: a step that is taken back would change the address. */
  private async walk(steps: number, path: string) {
    const ends = [NavigationEnd, NavigationCancel, NavigationError, NavigationSkipped];
    const end = this.routes.events.pipe(filter((event) => ends.some((it) => event instanceof it)));
    this.walks = true;
    try {
      if (!(await this.mayLeave(path))) return false;
      this.setDirection('back');
      this.history.historyGo(steps);
      const nothingBegins = timer(2000).pipe(filter(() => !this.routes.currentNavigation()));
      return (await firstValueFrom(merge(end, nothingBegins))) instanceof NavigationEnd;
    } finally {
      this.walks = false;
    }
  }

  private hand(record: unknown): Handed {
    return { record, login: this.session.login };
  }
}

/** The record that this screen was opened with; another one when it is opened again. */
export function opened<Address extends keyof OpenedWith>(): Signal<OpenedWith[Address] | undefined>;
/** The same for a screen with several addresses. */
export function opened<Record>(): Signal<Record | undefined>;
export function opened(): Signal<unknown> {
  const screens = inject(Screens);
  const path = pathOf(inject(Router).url);
  return computed(() => screens.recordOf(path));
}

/**
 * A choice that the user makes on this screen: each opening begins with the first one, the way back finds it
 * as it was; one with a `name` also when the screen had to be built anew.
 */
export function chosenHere<T>(first: () => T, name?: string): WritableSignal<T> {
  const screens = inject(Screens);
  const path = pathOf(inject(Router).url);
  const key = `${path} ${name}`;
  const source = computed(() => screens.openingOf(path));
  const chosen = linkedSignal<number | undefined, T>({
    source,
    computation: (opening) => {
      const kept = name ? screens.choices.get(key) : undefined;
      return kept && kept.opening === opening ? (kept.value as T) : first();
    },
  });
  if (name) effect(() => void screens.choices.set(key, { opening: source(), value: chosen() }));
  return chosen;
}

/** Asks before a half-filled form is left for another screen behind the login. */
export const mayLeave: CanActivateChildFn = (_, { url }) => inject(Screens).mayLeave(url);
