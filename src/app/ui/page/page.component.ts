import {
  Component,
  DestroyRef,
  ElementRef,
  afterNextRender,
  afterRenderEffect,
  booleanAttribute,
  computed,
  effect,
  inject,
  input,
  linkedSignal,
  model,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@app/ui/icon';
import { IonMenuButton } from '@ionic/angular/ion-menu-button';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';
import { addIcons } from '@app/providers/icons';
import arrowBack from '@icons/arrow-back.svg';
import search from '@icons/search.svg';
import { Cover } from '@app/providers/cover';
import { Letters } from '@app/providers/device/letters';
import { Entry } from '@app/providers/forms/entry';
import { InSight } from '@app/providers/screens/in-sight';
import { nameModal } from '@app/providers/privates';
import { Screens } from '@app/providers/screens/screens';
import { TimerService } from '@app/providers/timer.service';
import { placeNow } from '@app/providers/messages';
import { Modals } from './modals';
import { longestWord } from '../longest-word';
import { TemplateDirective } from '../template.directive';
import { TextFieldComponent } from '../text-field/text-field.component';

addIcons({ arrowBack, search });

/** The title of the browser tab while a screen has no heading yet. */
const APP_NAME = document.title;

/**
 * The frame of every screen and modal. It has a header with a heading and an optional search, and a button that goes
 * back or closes the modal. Load data in `(entered)`. If the screen has a form, pass its `entry`: then the user is
 * asked before they leave it half-filled.
 *
 * Some projected content has its own place: an `ion-toolbar` and elements with the attribute `counts` are shown below
 * the heading, elements with `end` beside it, and an `ion-footer` below the content. On low screens, the `counts` and
 * the footer scroll with the content.
 *
 * A component that contains `<app-page>` and is itself part of a screen needs `display: contents`. Otherwise the screen
 * has no height.
 */
@Component({
  selector: 'app-page',
  imports: [
    IonButton,
    IonButtons,
    IonContent,
    IonHeader,
    IonIcon,
    IonMenuButton,
    TextFieldComponent,
    IonTitle,
    IonToolbar,
    TemplateDirective,
    TranslatePipe,
  ],
  templateUrl: './page.component.html',
  styleUrl: './page.component.css',
})
export class PageComponent {
  private readonly isLeavingBlocked = inject(Cover).holds;
  private readonly inSight = inject(InSight);
  private readonly modals = inject(Modals);
  private readonly screens = inject(Screens);
  private readonly frame = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly crowded = inject(Letters).crowded;
  /**
   * Whether the footer scrolls with the content. Doesn't change while the footer is in use: moving it would take the
   * focus from its field and close its sheet.
   */
  protected readonly footerScrolls = linkedSignal<boolean, boolean>({
    source: this.crowded,
    computation: (crowded, before) => (before && this.isFooterInUse() ? before.value : crowded),
  });
  protected readonly longestWord = longestWord;
  /** Whether this is a modal: unlike other screens, it has no route. */
  protected readonly isModal = !inject(ActivatedRoute).routeConfig;

  readonly heading = input.required<string | number | null | undefined>();
  readonly subheading = input<string>();
  /** Address that the back button opens, wherever the user came from. Default: the previous screen. */
  readonly back = input<string>();
  /** Address that the back button opens if there is no previous screen. */
  readonly fallback = input<string>();
  /**
   * Called instead of leaving the screen when the user goes back, for example to return from a town to the whole state.
   */
  readonly up = input<() => unknown>();
  /** Whether to show the menu button instead of the back button, for the first screen of a feature. */
  readonly menu = input(false, { transform: booleanAttribute });
  /** The search text. If it is undefined, the screen has no search. */
  readonly search = model<string>();
  /** Label of the search button and the search field. */
  readonly searchFor = input('Search');
  /** The form on this screen. If it has unsaved changes, the user is asked before leaving the screen. */
  readonly entry = input<Entry>();
  /** Modals only: the text of the closing button. */
  readonly close = input('Close');
  /** Modals only: the result that `Modals.open()` returns after a tap on the closing button. */
  readonly result = input<unknown>();
  /**
   * Emits when the screen should load its data: when it is opened, when the user comes back to it, and on a new day. In
   * a modal, emits only once.
   */
  readonly entered = output();

  protected readonly searches = computed(() => this.search() !== undefined);
  /** Whether the user has opened the search field. If there is a search text, the field is visible in any case. */
  protected readonly searching = signal(false);
  private readonly searchField = viewChild<TextFieldComponent>('box');
  private readonly content = viewChild.required(IonContent);
  private isLeaving = false;

  constructor() {
    const { frame } = this;
    const currentPlace = () => ({ at: placeNow(), record: this.screens.recordOf(location.pathname) });
    const here = signal(currentPlace());
    effect(() => this.entry()?.shownAt.set({ heading: `${this.heading() ?? ''}`, ...here() }));
    effect(() => this.searching() && this.searchField()?.focus());
    if (this.isModal) {
      afterRenderEffect(() => {
        const modal = frame.closest('ion-modal');
        if (!modal) return;
        nameModal(modal, String(this.heading()));
        modal.canDismiss = !this.entry()?.unsaved() || ((_, role) => this.mayClose(role));
      });
      afterNextRender(() => frame.closest('ion-modal') && this.entered.emit());
      return;
    }
    const { pathname } = location;
    const isShown = signal(false);
    effect(() => {
      if (isShown()) document.title = String(this.heading() || APP_NAME);
    });
    const gone = new AbortController();
    // Removes this screen's form from `InSight`, but not the next screen's form, which might already be there.
    const hide = () => {
      isShown.set(false);
      if (this.inSight.entry === this.entry) this.inSight.entry = undefined;
      if (this.inSight.up === this.up) this.inSight.up = undefined;
    };
    inject(DestroyRef).onDestroy(() => {
      gone.abort();
      hide();
    });
    // Listens on the document, because the screen can be entered before its element is first rendered.
    const screen = () => frame.closest('.ion-page') ?? frame.parentElement;
    const listen = (type: string, act: () => void) =>
      document.addEventListener(type, ({ target }) => target === screen() && act(), {
        capture: true,
        signal: gone.signal,
      });
    const show = () => {
      this.inSight.element = screen();
      this.inSight.entry = this.entry;
      this.inSight.up = this.up;
      this.inSight.fallback = this.fallback;
      isShown.set(true);
    };
    const { day } = inject(TimerService);
    let loadedOn = day();
    listen('ionViewWillEnter', () => {
      loadedOn = day();
      // Note the screen's address, unless the user has already left it again, as may happen on a slow phone.
      if (location.pathname === pathname) here.set(currentPlace());
      show();
      this.entered.emit();
    });
    // An `app-page` that is rendered after the screen was entered has missed `ionViewWillEnter`. So call `show()` here.
    afterNextRender(() => {
      if (this.inSight.element === screen()) show();
    });
    listen('ionViewWillLeave', hide);
    // On a new day, loads the data again. A half-filled form stays as it is: it belongs to the day before.
    effect(() => {
      if (!isShown() || day() === loadedOn || this.entry()?.unsaved()) return;
      setTimeout(() => screen()?.dispatchEvent(new CustomEvent('ionViewWillEnter')));
    });
  }

  toTop() {
    return this.content().scrollToTop();
  }

  /** Goes back or closes the modal. Ignores further taps meanwhile: they would leave the next screen as well. */
  protected async leave() {
    if (this.isLeaving) return;
    this.isLeaving = true;
    const address = this.back();
    const up = this.up();
    try {
      if (up) up();
      else if (this.isModal) await this.modals.close(this.result(), 'cancel');
      else if (address) await this.screens.navigateBack(address);
      else await this.screens.leave();
    } finally {
      this.isLeaving = false;
    }
  }

  private isFooterInUse() {
    const isTyping = document.activeElement?.matches('ion-footer input, ion-footer textarea');
    return isTyping || !!this.frame.querySelector('ion-footer app-sheet.open');
  }

  protected endSearch() {
    this.searching.set(false);
    this.search.set('');
  }

  /**
   * Whether the modal can close. If the user closes it (by a tap or the phone's back button), there is a `role`,
   * and they are asked about unsaved changes. Without a role, the app closes it.
   */
  private async mayClose(role?: string) {
    if (!role) return true;
    // Keeps the modal open while the user waits for a request: it might be sending this form.
    if (this.isLeavingBlocked()) return false;
    // `mayLeave()` rejects if the session ends meanwhile. Without a result, the UI kit could never close this modal.
    return this.entry()!
      .mayLeave()
      .catch(() => false);
  }
}
