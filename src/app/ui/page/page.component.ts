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

/** Stands in the browser's title while a screen has no heading yet. */
const APP = document.title;

/**
 * The frame of every screen, also of one that opens over another: its heading, the way back, a search. A
 * toolbar goes below the heading, and so does what is marked `counts`, an `ion-footer` below the content; where
 * there is no room for them, these two scroll with the content. What is marked `end` stands beside the heading. A
 * block that brings the frame along for several screens is `display: contents`, else the screen has no height.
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
  private readonly held = inject(Cover).holds;
  private readonly inSight = inject(InSight);
  private readonly modals = inject(Modals);
  private readonly screens = inject(Screens);
  private readonly frame = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly crowded = inject(Letters).crowded;
  /** Moved, a field in the footer would lose the focus, and what it has opened would close: until then it stays. */
  protected readonly footerScrolls = linkedSignal<boolean, boolean>({
    source: this.crowded,
    computation: (crowded, before) => (before && this.isFooterInUse() ? before.value : crowded),
  });
  protected readonly longestWord = longestWord;
  /** A screen with an address has a route. */
  protected readonly isModal = !inject(ActivatedRoute).routeConfig;

  readonly heading = input.required<string | number | null | undefined>();
  /** A second line below the heading. */
  readonly subheading = input<string>();
  /** Where the way back leads, whatever screen has led here; without an address to the one before this one. */
  readonly back = input<string>();
  /** Where the way back leads when there is no screen before this one. */
  readonly fallback = input<string>();
  /** What the way back does while it stays on the screen, as from a town up to the state. */
  readonly up = input<() => unknown>();
  /** Shows the menu in place of a way back: a screen that work starts with. */
  readonly menu = input(false, { transform: booleanAttribute });
  /** The searched text; only a screen that binds it has a search. */
  readonly search = model<string>();
  /** What is searched. */
  readonly searchFor = input('Search');
  /** What the user enters here: asked about before it is left. */
  readonly entry = input<Entry>();
  /** Of a screen over another one: the closing button's text, and what it hands back. */
  readonly close = input('Close');
  readonly result = input<unknown>();
  /** The page comes into sight: once over another screen, else also on the way back. */
  readonly entered = output();

  protected readonly searches = computed(() => this.search() !== undefined);
  /** Whether the user has opened the search. What is searched already stands there, too. */
  protected readonly searching = signal(false);
  private readonly box = viewChild<TextFieldComponent>('box');
  private readonly content = viewChild.required(IonContent);
  private leaving = false;

  constructor() {
    const { frame } = this;
    const place = () => ({ at: placeNow(), record: this.screens.recordOf(location.pathname) });
    const here = signal(place());
    effect(() => this.entry()?.shownAt.set({ heading: `${this.heading() ?? ''}`, ...here() }));
    effect(() => this.searching() && this.box()?.focus());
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
      if (isShown()) document.title = String(this.heading() || APP);
    });
    const gone = new AbortController();
    // The next screen may be in sight already. Nobody asks about what was entered here: it waits.
    const hide = () => {
      isShown.set(false);
      if (this.inSight.entry === this.entry) this.inSight.entry = undefined;
      if (this.inSight.up === this.up) this.inSight.up = undefined;
    };
    inject(DestroyRef).onDestroy(() => {
      gone.abort();
      hide();
    });
    // Heard on its way to the screen, which may be entered before it is first rendered.
    const screen = () => frame.closest('.ion-page') ?? frame.parentElement;
    const hear = (type: string, act: () => void) =>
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
    hear('ionViewWillEnter', () => {
      loadedOn = day();
      // On a slow phone the user may be on the way back by now.
      if (location.pathname === pathname) here.set(place());
      show();
      this.entered.emit();
    });
    // One that takes another's place, on a screen that was entered before.
    afterNextRender(() => {
      if (this.inSight.element === screen()) show();
    });
    hear('ionViewWillLeave', hide);
    // A new day has new lists. What the user enters stays with the day that it was begun on.
    effect(() => {
      if (!isShown() || day() === loadedOn || this.entry()?.unsaved()) return;
      setTimeout(() => screen()?.dispatchEvent(new CustomEvent('ionViewWillEnter')));
    });
  }

  /** Shows its beginning again. */
  toTop() {
    return this.content().scrollToTop();
  }

  /** However quickly it is tapped, the user is asked once, and only this screen is left. */
  protected async leave() {
    if (this.leaving) return;
    this.leaving = true;
    const address = this.back();
    const up = this.up();
    try {
      if (up) up();
      else if (this.isModal) await this.modals.close(this.result(), 'cancel');
      else if (address) await this.screens.navigateBack(address);
      else await this.screens.leave();
    } finally {
      this.leaving = false;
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

  /** Only what the user does has a role: a tap, a swipe, the phone's back button. */
  private async mayClose(role?: string) {
    if (!role) return true;
    // What was entered may just be on its way.
    if (this.held()) return false;
    // After a question without an end the kit could never close it: the end of a session closes them all.
    return this.entry()!
      .mayLeave()
      .catch(() => false);
  }
}
