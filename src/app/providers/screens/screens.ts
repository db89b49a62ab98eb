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
import { closeTopOverlay } from './overlays';
import { LoadingOverlay } from '../loading-overlay';
import { CurrentScreen } from './current-screen';
import { tabMemory } from './tab-memory';
import { NavigationHistory } from './navigation-history';

type Transition = Parameters<NavController['setDirection']>;
type NavigationOptions = Parameters<NavController['navigateForward']>[1];

/**
 * The type of record that each screen is opened with, by address. Features add theirs in their route tables:
 * `declare module '@app/providers/screens/screens' { interface RecordTypeByScreen { '/benches/details': BenchRow } }`
 */
// eslint-disable-next-line @typescript-eslint/no-empty-object-type
export interface RecordTypeByScreen {}

type RecordOf<Address extends string> = Address extends keyof RecordTypeByScreen
  ? RecordTypeByScreen[Address]
  : unknown;

/** What a screen was opened with. */
interface NavigationState {
  record?: unknown;
  login?: number;
  day?: string;
  isNew?: boolean;
}

const pathOf = (url: string | UrlTree | unknown[]) => {
  const [path] = [url].flat().join('/').split(/[?#]/);
  return `/${path}`.replace(/^\/+/, '/');
};

/** Pass this as a navigation's `info`: the next screen then keeps the user's filter and other choices. */
export const KEEP_CHOICES = 'as left';

const TAB_PATTERN = /^\/app\/tabs\/([^/?]+)/;

/**
 * Navigates between screens. Use it instead of the router and of the UI kit's `NavController`.
 *
 * - `open()` opens a screen with a record, which that screen reads with `openedRecord()`.
 * - `navigateBack()` returns to a certain screen, `pop()` to the previous one.
 * - On the way back, a screen finds its record and the user's choices (`rememberedChoice()`) again, until the login ends.
 * - Before the user leaves a half-filled form, the route guard `confirmLeaving` asks them.
 */
@Injectable({ providedIn: 'root' })
export class Screens extends NavController {
  private readonly overlay = inject(LoadingOverlay);
  private readonly history = inject(Location);
  private readonly currentScreen = inject(CurrentScreen);
  private readonly angularRouter = inject(Router);
  private readonly session = inject(Session);
  private readonly navigationHistory = inject(NavigationHistory);
  /** True while the app itself goes back. False if the user has pressed the phone's back button. */
  private isAppGoingBack = false;
  private pendingLeaveQuestion?: Promise<unknown>;
  private currentDirection?: Transition[0];
  private nextTransition?: Transition;
  private readonly navigationStates = signal<ReadonlyMap<string, NavigationState>>(new Map());
  /** The user's choices on each screen, such as a filter, by path and name. */
  private readonly choices = signal<ReadonlyMap<string, Map<string, unknown>>>(new Map());

  constructor() {
    const platform = inject(Platform);
    super(platform, inject(Location), inject(UrlSerializer), inject(Router));
    // The UI kit's own handler would leave the screen even if a modal is open.
    platform.backButton.subscribeWithPriority(0, () => this.back());
    this.session.ended.subscribe(() => this.choices.set(new Map()));
    this.angularRouter.events.subscribe((event) => {
      if (event instanceof NavigationStart) {
        this.currentDirection = this.nextTransition?.[0];
        this.nextTransition = undefined;
      }
      // After a cancelled navigation, the UI kit forgets the next one's direction. Set it again.
      if (event instanceof NavigationCancel && this.nextTransition) this.setDirection(...this.nextTransition);
      if (event instanceof GuardsCheckEnd && event.shouldActivate)
        this.saveNavigationState(pathOf(event.urlAfterRedirects));
      if (event instanceof NavigationEnd) this.finishNavigation(pathOf(event.urlAfterRedirects));
    });
  }

  override setDirection(...transition: Transition) {
    super.setDirection(...transition);
    this.nextTransition = transition;
  }

  open<Address extends string>(address: Address, record?: RecordOf<Address>, options?: NavigationOptions) {
    const onSameUrlNavigation = record === undefined ? 'ignore' : 'reload';
    return this.navigateForward(address, {
      onSameUrlNavigation,
      ...options,
      state: this.createNavigationState(record),
    });
  }

  /** Like `open()`, but closes all other screens. */
  openRoot<Address extends string>(
    address: Address,
    record?: RecordOf<Address>,
    options?: NavigationOptions,
  ) {
    return this.navigateRoot(address, { ...options, state: this.createNavigationState(record) });
  }

  /** Goes back to a screen. If the user hasn't been there, opens it in place of the current screen. */
  override navigateBack(url: string | UrlTree | unknown[], options?: NavigationOptions) {
    const path = pathOf(url);
    const steps = this.navigationHistory.stepsBackTo(path);
    if (steps) return this.stepBack(steps, path);
    const state = this.navigationStates().get(path) ?? tabMemory.read<NavigationState>(path) ?? undefined;
    return super.navigateBack(url, { state, ...options, replaceUrl: true });
  }

  /** Goes back to the previous screen, even after a reload. Returns false if there is none. */
  override async pop() {
    const previous = this.navigationHistory.previousPath();
    if (!previous) return super.pop();
    await this.stepBack(-1, previous);
    return true;
  }

  /** Goes to the previous screen. If there is none, goes to the `defaultBack` of `<app-page>`, or to the dashboard. */
  async leave() {
    const address = this.currentScreen.defaultBack?.();
    if (await this.pop()) return true;
    return address ? this.navigateBack(address) : this.navigateRoot('/app/tabs/tickets');
  }

  /** Ignores records from an earlier login: they may belong to another user. */
  navigationStateOf(path: string): NavigationState {
    const navigationState = this.navigationStates().get(path);
    return navigationState?.login === this.session.loginId ? navigationState : {};
  }

  recordOf(path: string) {
    return this.navigationStateOf(path).record;
  }

  /** Whether the user came from another screen, not from the menu or by typing the address. */
  wasOpenedFromScreen(path: string) {
    return this.navigationStates().get(path)?.login !== undefined;
  }

  choicesOf(path: string) {
    return this.choices().get(path);
  }

  /** Whether the user can leave the screen. Asks them first if a half-filled form would be lost. */
  async confirmLeaving(next: string, isAppGoingBack = this.isAppGoingBack): Promise<boolean> {
    const isBackButton = this.isBrowserHistoryStep() && !isAppGoingBack;
    const goesBack = isAppGoingBack || isBackButton || this.currentDirection === 'back';
    // The user can't go back while they wait, for example for a save.
    if (this.overlay.blocksBack() && goesBack) return false;
    if (this.isAppGoingBack) return true;
    // Instead of leaving, the phone's back button may close a modal, or go up from a town to the state.
    if (isBackButton && (closeTopOverlay() || this.currentScreen.goUp())) return false;
    const [from, to] = [this.angularRouter.url, next].map((url) => TAB_PATTERN.exec(url)?.[1]);
    const switchesTab = !!from && !!to && from !== to;
    const staysOpen = !goesBack && (switchesTab || this.currentDirection === 'forward');
    if (isBackButton && !staysOpen && this.currentScreen.draftForm?.()?.hasUnsavedChanges()) {
      this.pendingLeaveQuestion ??= this.askBeforeGoingBackTo(next).finally(
        () => (this.pendingLeaveQuestion = undefined),
      );
      return false;
    }
    const isSame = pathOf(this.angularRouter.url) === pathOf(next);
    return staysOpen || this.currentScreen.confirmLeaving(switchesTab, isSame);
  }

  /** The phone's back button was pressed: asks about the half-filled form, then goes back. */
  private async askBeforeGoingBackTo(next: string) {
    // The back button has changed the address in the browser. Wait until the router has restored it.
    await firstValueFrom(
      this.angularRouter.events.pipe(filter((event) => event instanceof NavigationSkipped)),
    );
    await this.navigateBack(next);
  }

  private isBrowserHistoryStep() {
    return this.angularRouter.currentNavigation()?.trigger === 'popstate';
  }

  private saveNavigationState(path: string) {
    const { id, extras } = this.angularRouter.currentNavigation()!;
    const isFirst = id === 1;
    const isBack =
      this.isBrowserHistoryStep() || this.currentDirection === 'back' || extras.info === KEEP_CHOICES;
    const givenState: NavigationState = extras.state ?? (isFirst ? this.history.getState() : {}) ?? {};
    const navigationState = { ...givenState, isNew: !isFirst && !isBack };
    const choices = (isBack && this.choicesOf(path)) || new Map<string, unknown>();
    this.choices.update((all) => new Map(all).set(path, choices));
    this.navigationStates.update((all) => new Map(all).set(path, navigationState));
    tabMemory.write(path, navigationState);
  }

  /** If the current screen is opened again, with other parameters or another record, its data is reloaded. */
  private finishNavigation(path: string) {
    this.navigationHistory.add(path, this.isBrowserHistoryStep());
    const previousUrl = this.angularRouter.currentNavigation()?.previousNavigation?.finalUrl;
    if (!previousUrl || pathOf(previousUrl) !== path) return;
    // Wait until the screen has got its new query parameters.
    setTimeout(() => this.currentScreen.element?.dispatchEvent(new CustomEvent('ionViewWillEnter')));
  }

  private async stepBack(steps: number, path: string) {
    const ends = [NavigationEnd, NavigationCancel, NavigationError, NavigationSkipped];
    const end = this.angularRouter.events.pipe(filter((event) => ends.some((it) => event instanceof it)));
    if (!(await this.confirmLeaving(path, true))) return false;
    this.isAppGoingBack = true;
    try {
      this.setDirection('back');
      this.history.historyGo(steps);
      const hasNotStarted = timer(2000).pipe(filter(() => !this.angularRouter.currentNavigation()));
      return (await firstValueFrom(merge(end, hasNotStarted))) instanceof NavigationEnd;
    } finally {
      this.isAppGoingBack = false;
    }
  }

  private createNavigationState(record: unknown): NavigationState {
    return { record, login: this.session.loginId, day: localDay() };
  }
}

/** The record that this screen was opened with. It changes if the same screen is opened again. */
export function openedRecord<Address extends keyof RecordTypeByScreen>(): Signal<
  RecordTypeByScreen[Address] | undefined
>;
/** For a screen with several addresses, pass the record's type: `openedRecord<Bench>()`. */
export function openedRecord<Record>(): Signal<Record | undefined>;
export function openedRecord(): Signal<unknown> {
  const navigationState = injectNavigationState();
  return computed(() => navigationState().record);
}

/** For data that is soon out of date: like `openedRecord()`, but undefined after a reload or when the user comes back. */
export function newlyOpenedRecord<Record>(): Signal<Record | undefined> {
  const navigationState = injectNavigationState();
  return computed(() => (navigationState().isNew ? (navigationState().record as Record) : undefined));
}

/** The day on which this screen was opened, as `YYYY-MM-DD`. */
export function screenOpeningDay(): Signal<string | undefined> {
  const navigationState = injectNavigationState();
  return computed(() => navigationState().day);
}

function injectNavigationState(): Signal<NavigationState> {
  const screens = inject(Screens);
  const path = pathOf(inject(Router).url);
  return computed(() => screens.navigationStateOf(path));
}

/**
 * The user's choice on this screen, such as a filter. When the user comes back, it is still there; with a `name`, even
 * if the screen was closed in between.
 */
export function rememberedChoice<T>(initialChoice: () => T, name?: string): WritableSignal<T> {
  const screens = inject(Screens);
  const path = pathOf(inject(Router).url);
  const screenChoices = computed(() => screens.choicesOf(path));
  const choice = linkedSignal({
    source: screenChoices,
    computation: (choices) =>
      name && choices?.has(name) ? (choices.get(name) as T) : untracked(initialChoice),
  });
  if (name) effect(() => void screenChoices()?.set(name, choice()));
  return choice;
}

export const confirmLeaving: CanActivateChildFn = (_, { url }) => inject(Screens).confirmLeaving(url);
