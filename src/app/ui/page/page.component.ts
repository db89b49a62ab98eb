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
import { LoadingOverlay } from '@app/providers/loading-overlay';
import { TextZoom } from '@app/providers/device/text-zoom';
import { DraftForm } from '@app/providers/forms/draft-form';
import { CurrentScreen } from '@app/providers/screens/current-screen';
import { setModalLabel } from '@app/providers/internals';
import { Screens } from '@app/providers/screens/screens';
import { TimerService } from '@app/providers/timer.service';
import { currentUrl } from '@app/providers/messages';
import { Modals } from './modals';
import { longestWordWidth } from '../longest-word';
import { TemplateDirective } from '../template.directive';
import { TextFieldComponent } from '../text-field/text-field.component';

addIcons({ arrowBack, search });

/** The title of the browser tab while a screen has no heading yet. */
const APP_NAME = document.title;

/**
 * The frame of every screen and modal: a header, and a button that goes back or closes the modal. Load data in
 * `(entered)`. If the screen has a form, pass its `draftForm`: then the user is asked before losing unsaved changes.
 *
 * Some projected content has its own place: an `ion-toolbar` and elements with the attribute `counts` below the
 * heading, elements with `end` beside it, and an `ion-footer` below the content.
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
  private readonly isLeavingBlocked = inject(LoadingOverlay).blocksBack;
  private readonly currentScreen = inject(CurrentScreen);
  private readonly modals = inject(Modals);
  private readonly screens = inject(Screens);
  private readonly hostElement = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly hasLittleHeight = inject(TextZoom).hasLittleHeight;
  /** Whether the footer scrolls with the content. Moving it while the user types there would close the keyboard. */
  protected readonly footerScrolls = linkedSignal<boolean, boolean>({
    source: this.hasLittleHeight,
    computation: (hasLittleHeight, before) =>
      before && this.isFooterInUse() ? before.value : hasLittleHeight,
  });
  protected readonly longestWordWidth = longestWordWidth;
  protected readonly isModal = !inject(ActivatedRoute).routeConfig;

  readonly heading = input.required<string | number | null | undefined>();
  readonly subheading = input<string>();
  /** Address that the back button opens. Default: the previous screen. */
  readonly back = input<string>();
  /** Address that the back button opens if there is no previous screen. */
  readonly defaultBack = input<string>();
  /** Called when the user goes back, instead of leaving the screen. */
  readonly goUp = input<() => unknown>();
  readonly menu = input(false, { transform: booleanAttribute });
  /** The search text. If it is undefined, the screen has no search. */
  readonly search = model<string>();
  readonly searchLabel = input('Search');
  readonly draftForm = input<DraftForm>();
  /** Modals only: the text of the closing button. */
  readonly closeLabel = input('Close');
  /** Modals only: what `Modals.open()` returns after a tap on the closing button. */
  readonly result = input<unknown>();
  /**
   * Emits when the screen should load its data: when it opens, when the user comes back, and on a new day.
   * In a modal, emits only when it opens.
   */
  readonly entered = output();

  protected readonly hasSearch = computed(() => this.search() !== undefined);
  protected readonly isSearching = signal(false);
  private readonly searchField = viewChild<TextFieldComponent>('box');
  private readonly content = viewChild.required(IonContent);
  private isLeaving = false;

  constructor() {
    const { hostElement } = this;
    const currentAddress = () => ({ at: currentUrl(), record: this.screens.recordOf(location.pathname) });
    const shownAddress = signal(currentAddress());
    effect(() => this.draftForm()?.screen.set({ heading: `${this.heading() ?? ''}`, ...shownAddress() }));
    effect(() => this.isSearching() && this.searchField()?.focus());
    if (this.isModal) {
      afterRenderEffect(() => {
        const modal = hostElement.closest('ion-modal');
        if (!modal) return;
        setModalLabel(modal, String(this.heading()));
        modal.canDismiss = !this.draftForm()?.hasUnsavedChanges() || ((_, role) => this.canClose(role));
      });
      afterNextRender(() => hostElement.closest('ion-modal') && this.entered.emit());
      return;
    }
    const { pathname } = location;
    const isShown = signal(false);
    effect(() => {
      if (isShown()) document.title = String(this.heading() || APP_NAME);
    });
    const abortController = new AbortController();
    // The next screen may have registered its own form already. Don't remove that one.
    const hide = () => {
      isShown.set(false);
      if (this.currentScreen.draftForm === this.draftForm) this.currentScreen.draftForm = undefined;
      if (this.currentScreen.openParentLevel === this.goUp) this.currentScreen.openParentLevel = undefined;
    };
    inject(DestroyRef).onDestroy(() => {
      abortController.abort();
      hide();
    });
    const screen = () => hostElement.closest('.ion-page') ?? hostElement.parentElement;
    const listen = (type: string, act: () => void) =>
      document.addEventListener(type, ({ target }) => target === screen() && act(), {
        capture: true,
        signal: abortController.signal,
      });
    const show = () => {
      this.currentScreen.element = screen();
      this.currentScreen.draftForm = this.draftForm;
      this.currentScreen.openParentLevel = this.goUp;
      this.currentScreen.defaultBack = this.defaultBack;
      isShown.set(true);
    };
    const { today } = inject(TimerService);
    let loadedOnDay = today();
    listen('ionViewWillEnter', () => {
      loadedOnDay = today();
      // On a slow phone, the user may already have left this screen.
      if (location.pathname === pathname) shownAddress.set(currentAddress());
      show();
      this.entered.emit();
    });
    // The page may be rendered only after `ionViewWillEnter`. Then call `show()` here.
    afterNextRender(() => {
      if (this.currentScreen.element === screen()) show();
    });
    listen('ionViewWillLeave', hide);
    // On a new day, loads the data again. Waits while the form has unsaved changes.
    effect(() => {
      if (!isShown() || today() === loadedOnDay || this.draftForm()?.hasUnsavedChanges()) return;
      setTimeout(() => screen()?.dispatchEvent(new CustomEvent('ionViewWillEnter')));
    });
  }

  scrollToTop() {
    return this.content().scrollToTop();
  }

  /** Goes back or closes the modal. Ignores a second tap, which would go back twice. */
  protected async leave() {
    if (this.isLeaving) return;
    this.isLeaving = true;
    const address = this.back();
    const goUp = this.goUp();
    try {
      if (goUp) goUp();
      else if (this.isModal) await this.modals.close(this.result(), 'cancel');
      else if (address) await this.screens.navigateBack(address);
      else await this.screens.leave();
    } finally {
      this.isLeaving = false;
    }
  }

  private isFooterInUse() {
    const isTyping = document.activeElement?.matches('ion-footer input, ion-footer textarea');
    return isTyping || !!this.hostElement.querySelector('ion-footer app-sheet.open');
  }

  protected endSearch() {
    this.isSearching.set(false);
    this.search.set('');
  }

  /** Asks about unsaved changes when the user closes the modal. When the app closes it, `role` is undefined. */
  private async canClose(role?: string) {
    if (!role) return true;
    if (this.isLeavingBlocked()) return false;
    // Without `catch`, an error would keep the modal open for ever.
    return this.draftForm()!
      .confirmLeaving()
      .catch(() => false);
  }
}
