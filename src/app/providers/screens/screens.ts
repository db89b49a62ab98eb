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
  untracked,
} from '@angular/core';
import {
  CanActivateChildFn,
  GuardsCheckEnd,
  NavigationCancel,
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
import { Session } from '../api-service/session';
import { localDay } from '../days';
import { backFromModal } from './close-modals';
import { Cover } from '../cover';
import { InSight } from './in-sight';
import { tabMemory } from './tab-memory';
import { Trail } from './trail';

type Way = Parameters<NavController['setDirection']>;
type Options = Parameters<NavController['navigateForward']>[1];

/**
 * What the screens are opened with, by address. Each feature tells its own beside its routes:
 * `declare module '@app/providers/screens/screens' { interface OpenedWith { '/benches/details': BenchRow } }`
 */
// eslint-disable-next-line @typescript-eslint/no-empty-object-type
export interface OpenedWith {}

/** An address that is put together while the app runs says nothing about its record. */
type RecordOf<Address extends string> = Address extends keyof OpenedWith ? OpenedWith[Address] : unknown;

/** What a screen was opened with, in which login and on which day. */
interface Handed {
  record?: unknown;
  login?: number;
  day?: string;
  /** whether that has just been: not after a reload, nor on the way back */
  isNew?: boolean;
}

const pathOf = (url: string | UrlTree | unknown[]) => {
  const [path] = [url].flat().join('/').split(/[?#]/);
  return `/${path}`.replace(/^\/+/, '/');
};

/** Tells a navigation to find what was chosen on the screen, as the way back does. */
export const AS_LEFT = 'as left';

const TAB = /^\/app\/tabs\/([^/?]+)/;

/** The way from one screen to the next. The record that a screen is opened with comes back with the way back. */
@Injectable({ providedIn: 'root' })
export class Screens extends NavController {
  private readonly cover = inject(Cover);
  private readonly history = inject(Location);
  private readonly inSight = inject(InSight);
  private readonly routes = inject(Router);
  private readonly session = inject(Session);
  private readonly trail = inject(Trail);
  /** Whether the user goes back by what a screen offers, not by the phone's own button. */
  private walks = false;
  /** The question that a step back has led to. */
  private asking?: Promise<unknown>;
  /** Which way the latest navigation goes, as far as somebody has said so. */
  private way?: Way[0];
  /** The same, with its animation, for a navigation that hasn't started yet. */
  private nextWay?: Way;
  /** What each screen was opened with, by its path. */
  private readonly handed = signal<ReadonlyMap<string, Handed>>(new Map());
  /** What the user has chosen on each screen, by the choice's name. Each opening begins with an empty map. */
  private readonly choices = signal<ReadonlyMap<string, Map<string, unknown>>>(new Map());

  constructor() {
    const platform = inject(Platform);
    super(platform, inject(Location), inject(UrlSerializer), inject(Router));
    // In place of the kit's own step, which would leave the screen below an open window.
    platform.backButton.subscribeWithPriority(0, () => this.back());
    this.session.ended.subscribe(() => this.choices.set(new Map()));
    this.routes.events.subscribe((event) => {
      if (event instanceof NavigationStart) {
        this.way = this.nextWay?.[0];
        this.nextWay = undefined;
      }
      // The kit forgets the direction of a navigation that overtakes another one: a login would open above old screens.
      if (event instanceof NavigationCancel && this.nextWay) this.setDirection(...this.nextWay);
      if (event instanceof GuardsCheckEnd && event.shouldActivate)
        this.receive(pathOf(event.urlAfterRedirects));
      if (event instanceof NavigationEnd) this.arrive(pathOf(event.urlAfterRedirects));
    });
  }

  override setDirection(...way: Way) {
    super.setDirection(...way);
    this.nextWay = way;
  }

  /** Opens a screen with a record, which it reads with `opened`. One that is in sight already takes another record. */
  open<Address extends string>(address: Address, record?: RecordOf<Address>, options?: Options) {
    const onSameUrlNavigation = record === undefined ? 'ignore' : 'reload';
    return this.navigateForward(address, { onSameUrlNavigation, ...options, state: this.hand(record) });
  }

  /** The same in place of all screens before it. */
  openRoot<Address extends string>(address: Address, record?: RecordOf<Address>, options?: Options) {
    return this.navigateRoot(address, { ...options, state: this.hand(record) });
  }

  /** Steps back in the history as far as the screen lies, like the phone's own button; else it takes this one's place. */
  override navigateBack(url: string | UrlTree | unknown[], options?: Options) {
    const path = pathOf(url);
    const steps = this.trail.stepsTo(path);
    if (steps) return this.walk(steps, path);
    const state = this.handed().get(path) ?? tabMemory.read<Handed>(path) ?? undefined;
    return super.navigateBack(url, { state, ...options, replaceUrl: true });
  }

  /** To the screen before this one, also after the page was loaded anew; false when there is none. */
  override async pop() {
    const before = this.trail.before();
    if (!before) return super.pop();
    await this.walk(-1, before);
    return true;
  }

  /** The way back from the screen in sight. */
  async leave() {
    const address = this.inSight.fallback?.();
    if (await this.pop()) return true;
    return address ? this.navigateBack(address) : this.navigateRoot('/app/tabs/tickets');
  }

  /** How a path was opened in this login. */
  handedTo(path: string): Handed {
    const handed = this.handed().get(path);
    return handed?.login === this.session.login ? handed : {};
  }

  /** What a path was opened with in this login. */
  recordOf(path: string) {
    return this.handedTo(path).record;
  }

  /** Whether another screen has led there, not the menu or the address alone. */
  isLedTo(path: string) {
    return this.handed().get(path)?.login !== undefined;
  }

  choicesOn(path: string) {
    return this.choices().get(path);
  }

  /** Whether the screen in sight may be left; one that only goes below the next one stays as it is. */
  async mayLeave(next: string, walks = this.walks): Promise<boolean> {
    const isPhone = this.isStep() && !walks;
    const goesBack = walks || isPhone || this.way === 'back';
    // What a tap has begun ends on this screen: until then there is no way back.
    if (this.cover.holds() && goesBack) return false;
    // Who walks has been asked.
    if (this.walks) return true;
    // The phone's way back first closes what is open above the screen.
    if (isPhone && (backFromModal() || this.inSight.goUp())) return false;
    const [from, to] = [this.routes.url, next].map((url) => TAB.exec(url)?.[1]);
    const switchesTab = !!from && !!to && from !== to;
    const goesBelow = !goesBack && (switchesTab || this.way === 'forward');
    if (isPhone && !goesBelow && this.inSight.entry?.()?.unsaved()) {
      this.asking ??= this.askBefore(next).finally(() => (this.asking = undefined));
      return false;
    }
    const isSame = pathOf(this.routes.url) === pathOf(next);
    return goesBelow || this.inSight.mayLeave(switchesTab, isSame);
  }

  /** Asks once the address is that of the screen in sight again: a further step back is an answer then. */
  private async askBefore(next: string) {
    await firstValueFrom(this.routes.events.pipe(filter((event) => event instanceof NavigationSkipped)));
    await this.navigateBack(next);
  }

  /** Whether the navigation that runs is a step in the browser's history. */
  private isStep() {
    return this.routes.currentNavigation()?.trigger === 'popstate';
  }

  /** Keeps what the next screen is opened with, before it is built. */
  private receive(path: string) {
    const { id, extras } = this.routes.currentNavigation()!;
    const isFirst = id === 1;
    const isBack = this.isStep() || this.way === 'back' || extras.info === AS_LEFT;
    const given: Handed = extras.state ?? (isFirst ? this.history.getState() : {}) ?? {};
    const state = { ...given, isNew: !isFirst && !isBack };
    const choices = (isBack && this.choicesOn(path)) || new Map<string, unknown>();
    this.choices.update((all) => new Map(all).set(path, choices));
    this.handed.update((all) => new Map(all).set(path, state));
    tabMemory.keep(path, state);
  }

  /** The kit doesn't enter a screen that is in sight already: with another record it has to load anew. */
  private arrive(path: string) {
    this.trail.add(path, this.isStep());
    const before = this.routes.currentNavigation()?.previousNavigation?.finalUrl;
    if (!before || pathOf(before) !== path) return;
    // It takes what the address tells a moment later.
    setTimeout(() => this.inSight.element?.dispatchEvent(new CustomEvent('ionViewWillEnter')));
  }

  /** Steps in the history, once the user has been asked: a step that is taken back would change the address. */
  private async walk(steps: number, path: string) {
    const ends = [NavigationEnd, NavigationCancel, NavigationError, NavigationSkipped];
    const end = this.routes.events.pipe(filter((event) => ends.some((it) => event instanceof it)));
    if (!(await this.mayLeave(path, true))) return false;
    this.walks = true;
    try {
      this.setDirection('back');
      this.history.historyGo(steps);
      const nothingBegins = timer(2000).pipe(filter(() => !this.routes.currentNavigation()));
      return (await firstValueFrom(merge(end, nothingBegins))) instanceof NavigationEnd;
    } finally {
      this.walks = false;
    }
  }

  private hand(record: unknown): Handed {
    return { record, login: this.session.login, day: localDay() };
  }
}

/** The record that this screen was opened with; another one when it is opened again. */
export function opened<Address extends keyof OpenedWith>(): Signal<OpenedWith[Address] | undefined>;
/** The same for a screen with several addresses. */
export function opened<Record>(): Signal<Record | undefined>;
export function opened(): Signal<unknown> {
  const handed = handedHere();
  return computed(() => handed().record);
}

/** The same for what holds only as the screen is opened, such as figures: undefined after a reload and on the way back. */
export function justOpened<Record>(): Signal<Record | undefined> {
  const handed = handedHere();
  return computed(() => (handed().isNew ? (handed().record as Record) : undefined));
}

/** The day on which this screen was opened with its record. */
export function openedOn(): Signal<string | undefined> {
  const handed = handedHere();
  return computed(() => handed().day);
}

function handedHere(): Signal<Handed> {
  const screens = inject(Screens);
  const path = pathOf(inject(Router).url);
  return computed(() => screens.handedTo(path));
}

/**
 * A choice that the user makes on this screen: each opening begins with the first one, the way back finds it
 * as it was; one with a `name` also when the screen had to be built anew.
 */
export function chosenHere<T>(first: () => T, name?: string): WritableSignal<T> {
  const screens = inject(Screens);
  const path = pathOf(inject(Router).url);
  const kept = computed(() => screens.choicesOn(path));
  const chosen = linkedSignal({
    source: kept,
    computation: (choices) => (name && choices?.has(name) ? (choices.get(name) as T) : untracked(first)),
  });
  if (name) effect(() => void kept()?.set(name, chosen()));
  return chosen;
}

/** Asks before a half-filled form is left for another screen behind the login. */
export const mayLeave: CanActivateChildFn = (_, { url }) => inject(Screens).mayLeave(url);
