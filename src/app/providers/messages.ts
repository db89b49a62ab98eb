import { Injectable, inject } from '@angular/core';
import type { AlertOptions } from '@ionic/angular';
import { alertController, toastController } from '@ionic/core/components';
import { addIcons } from '@app/providers/icons';
import alertCircleOutline from '@icons/alert-circle-outline.svg';
import checkmarkCircleOutline from '@icons/checkmark-circle-outline.svg';
import { Session } from './api-service/session';

// Bundled with the code: toasts need these icons even without a connection.
addIcons({ alertCircleOutline, checkmarkCircleOutline });

interface ToastOptions {
  header?: string;
  /** Adds a button "Dismiss". Error messages then stay open when the user taps elsewhere. */
  hasDismissButton?: boolean;
  /** Adds a button with this text. The toast then stays open when the user taps elsewhere. */
  button?: string;
  /**
   * Sets the colour and the icon. Leave it out if input is missing, as in "Please add comment." Such a toast
   * isn't shown right after a save, when the form is empty again.
   */
  outcome?: keyof typeof OUTCOME_STYLES;
  /** The form, if the toast is about saving it. */
  sentForm?: object;
  /** If the toast is about loading: what was to be loaded, such as a list. */
  loadSubject?: unknown;
  /** The toast only appears on this screen. Get its address from `currentUrl()`. */
  onlyAtUrl?: string;
  /** For `offerAction()`: only for the user who is logged in now, so it closes when the session ends. */
  closesAtLogout?: boolean;
}

interface Toast extends ToastOptions {
  message: string;
  duration: number;
  shownAt: number;
}

const OUTCOME_STYLES = {
  success: { color: 'success', icon: 'checkmark-circle-outline' },
  failure: { color: 'danger', icon: 'alert-circle-outline' },
  missing: { color: 'warning', icon: 'alert-circle-outline' },
  news: {},
} as const;

export const currentUrl = () => location.pathname + location.search;

const isForOtherScreen = ({ onlyAtUrl }: ToastOptions) =>
  onlyAtUrl !== undefined && onlyAtUrl !== currentUrl();

const readingTimeMs = ({ length }: string) => 1000 + 50 * length;
/** Milliseconds after a save in which a second tap on "Save" shows no errors. */
const SECOND_TAP_MS = 1300;
const TOAST_HEIGHT = 80;

function findAnchor(closingElement?: Element): HTMLElement | undefined {
  const tops = document.querySelectorAll<HTMLElement>('ion-header, .app-in-sight');
  const top = [...tops].findLast((it) => it.offsetParent && !closingElement?.contains(it));
  const focusedElement = document.activeElement;
  const field =
    focusedElement?.closest<HTMLElement>('.app-form > *') ??
    focusedElement?.closest<HTMLElement>('ion-content *');
  if (!top || !field || closingElement?.contains(field)) return top;
  const edge = top.getBoundingClientRect().bottom;
  const box = field.getBoundingClientRect();
  const isInTheWay = box.bottom > edge && box.top < edge + TOAST_HEIGHT && box.height < 2 * TOAST_HEIGHT;
  return isInTheWay ? field : top;
}

/** Keeps a toast below the header, even when the screen changes or a modal closes. */
function keepBelowHeader(toast: HTMLIonToastElement, message: ToastOptions) {
  const edgeOf = (it?: Element) => it?.getBoundingClientRect().bottom ?? 0;
  const edge = edgeOf(toast.positionAnchor as HTMLElement | undefined);
  const closed = new AbortController();
  const move = ({ type, target }: Event) => {
    if (isForOtherScreen(message)) return void toast.dismiss();
    const closingElement = type.startsWith('ionModal') ? (target as Element) : undefined;
    requestAnimationFrame(() => (toast.style.top = `${edgeOf(findAnchor(closingElement)) - edge}px`));
  };
  for (const type of ['ionModalWillDismiss', 'ionModalDidDismiss', 'ionViewDidEnter'])
    document.addEventListener(type, move, { capture: true, signal: closed.signal });
  toast.onDidDismiss().then(() => closed.abort());
}

/** Makes the screen end above a toast at the bottom. `global.css` reads the toast's height from `--app-news`. */
function makeRoomForToast(toast: HTMLIonToastElement) {
  const box = toast.shadowRoot!.querySelector<HTMLElement>('.toast-wrapper')!;
  const updateHeight = () =>
    box.offsetHeight && toast.parentElement?.style.setProperty('--app-news', `${box.offsetHeight}px`);
  new ResizeObserver(updateHeight).observe(box);
}

/** A tap on a toast closes it at once. A tap elsewhere closes it when the user has had time to read it. */
async function closeAtNextTap(toast: HTMLIonToastElement, closeAfterReading: () => unknown) {
  const closed = new AbortController();
  const onTouch = ({ target }: Event) => target !== toast && closeAfterReading();
  for (const touch of ['pointerdown', 'input'])
    document.addEventListener(touch, onTouch, { capture: true, signal: closed.signal });
  toast.addEventListener('click', () => toast.dismiss());
  await toast.onDidDismiss();
  closed.abort();
}

/** Decides when the `next` toast replaces the `current` one, so that the user doesn't miss how a save has ended. */
export function whenToShow(next: ToastOptions, current?: ToastOptions): 'now' | 'once read' | 'after it' {
  if (next.loadSubject && current && !current.loadSubject) return 'after it';
  return next.sentForm && current?.sentForm && next.sentForm !== current.sentForm ? 'once read' : 'now';
}

/**
 * Tells the user something, or asks them:
 *
 * - `toast()` shows a short message that disappears by itself.
 * - `offerAction()` shows a short message with a button, such as "Reload".
 * - `showAlert()` and `confirm()` open an alert, and wait for the answer.
 *
 * A new toast replaces the current one, but waits if the user might miss how a save has ended (see `whenToShow()`).
 *
 * Forms and screens needn't report failed saves and requests: `Delivery` and `Api` do that. See docs/sending.md.
 */
@Injectable({ providedIn: 'root' })
export class Messages {
  private readonly session = inject(Session);
  private currentToast?: Toast;
  private currentToastElement?: Promise<HTMLIonToastElement | undefined>;
  private closeAfterReading: () => unknown = () => undefined;
  private queue: readonly Toast[] = [];
  private readonly textsOnScreen = new Set<string>();

  /** Shows a short message for `duration` ms, or until the user's next tap. */
  toast(message: string | undefined, duration: number, extras: ToastOptions = {}) {
    const shownAt = performance.now();
    if (!message || isForOtherScreen(extras) || (!extras.outcome && this.hasJustSaved(shownAt))) return;
    const next = { message, duration, shownAt, ...extras };
    const turn = whenToShow(next, this.currentToast);
    if (turn === 'now') return this.showNow(next);
    const others = this.queue.filter(({ loadSubject }) => !loadSubject || loadSubject !== next.loadSubject);
    this.queue = [...others, next].toSorted((a, b) => Number(!!a.loadSubject) - Number(!!b.loadSubject));
    if (turn === 'once read') this.currentToastElement?.then(() => this.closeAfterReading());
  }

  /** Settles once the user can see how the latest save has ended. */
  async whenLastResultShown(): Promise<void> {
    const toast = await this.currentToastElement;
    if (!toast || !this.queue.some(({ sentForm }) => sentForm)) return;
    await toast.onDidDismiss();
    return this.whenLastResultShown();
  }

  closeToast() {
    this.currentToastElement?.then((toast) => toast?.dismiss());
  }

  /** Call it once data is loaded or a form is saved: closes the error messages about that. */
  closeErrorsAbout(subject: unknown) {
    const isAboutSubject = ({ loadSubject, sentForm }: Toast) =>
      loadSubject === subject || sentForm === subject;
    this.queue = this.queue.filter((message) => !isAboutSubject(message));
    if (this.currentToast && isAboutSubject(this.currentToast)) this.closeToast();
  }

  /** Shows a short message with a button. Returns whether the user has tapped the button. */
  async offerAction(
    message: string,
    button: string,
    { outcome = 'news', closesAtLogout }: ToastOptions = {},
    duration = 0,
  ): Promise<boolean> {
    if (this.textsOnScreen.has(message)) return false;
    this.textsOnScreen.add(message);
    const isAtBottom = outcome === 'news';
    const { toast } = await this.presentToast({ message, duration, button, outcome }, isAtBottom);
    const sessionEnd = this.session.ended.subscribe(() => closesAtLogout && toast.dismiss());
    const { role } = await toast.onDidDismiss();
    sessionEnd.unsubscribe();
    this.textsOnScreen.delete(message);
    return role === 'cancel';
  }

  private hasJustSaved(now: number): boolean {
    const { sentForm, outcome, shownAt = 0 } = this.currentToast ?? {};
    const isEmptyAgain =
      (sentForm as { hasUnsavedChanges?: () => boolean } | undefined)?.hasUnsavedChanges?.() === false;
    return isEmptyAgain && outcome === 'success' && now - shownAt < SECOND_TAP_MS;
  }

  private showNow(next: Toast) {
    this.currentToast = next;
    this.currentToastElement = this.replaceToast(this.currentToastElement, next);
  }

  private async replaceToast(previous: typeof this.currentToastElement, next: Toast) {
    await (await previous)?.dismiss();
    if (this.currentToast !== next) return undefined;
    const { toast, closeAfterReading: onceRead } = await this.presentToast(next);
    this.closeAfterReading = onceRead;
    toast.onDidDismiss().then(() => this.showNextAfter(next));
    return toast;
  }

  private showNextAfter(closed: Toast) {
    if (this.currentToast !== closed) return;
    const [next, ...others] = this.queue.filter((it) => !isForOtherScreen(it));
    this.queue = others;
    if (next) this.showNow(next);
    else this.currentToast = undefined;
  }

  private async presentToast(next: Omit<Toast, 'shownAt'>, isAtBottom = false) {
    const { header, message, duration, outcome = 'missing', hasDismissButton, button } = next;
    const text = button ?? (hasDismissButton && 'Dismiss');
    const toast = await toastController.create({
      header,
      message,
      duration,
      ...OUTCOME_STYLES[outcome],
      position: isAtBottom ? 'bottom' : 'top',
      cssClass: isAtBottom ? 'app-below' : '',
      swipeGesture: 'vertical',
      buttons: text ? [{ text, role: 'cancel' }] : [],
    });
    if (isAtBottom) makeRoomForToast(toast);
    else {
      toast.positionAnchor = findAnchor();
      keepBelowHeader(toast, next);
    }
    const readBy = performance.now() + readingTimeMs(message);
    const closeAfterReading = () => setTimeout(() => toast.dismiss(), readBy - performance.now());
    // While the toast fades out, taps go to what is below it.
    toast.onWillDismiss().then(() => (toast.inert = true));
    const staysOpen = button || (hasDismissButton && outcome === 'failure');
    if (!staysOpen) closeAtNextTap(toast, closeAfterReading);
    await toast.present();
    return { toast, closeAfterReading };
  }

  async showAlert(header: string, message: string, button = 'Ok') {
    await this.openAlert({
      header,
      message,
      backdropDismiss: false,
      cssClass: 'my-custom-class',
      buttons: [{ text: button, role: 'confirm' }],
    });
  }

  /**
   * Opens an alert with a question. Returns true for `yes`, false for `no`, undefined without an answer.
   * `isDestructive`: whether `yes` deletes something.
   */
  async confirm(
    header: string,
    message: string,
    yes = 'Yes',
    no: string | null = 'Cancel',
    isDestructive = false,
  ): Promise<boolean | undefined> {
    const role = await this.openAlert({
      header,
      message,
      buttons: [
        ...(no ? [{ text: no, role: 'cancel' }] : []),
        { text: yes, role: 'confirm', cssClass: isDestructive ? 'app-removes' : '' },
      ],
    });
    return role === 'confirm' || (role === 'cancel' ? false : undefined);
  }

  /** Returns the role of the tapped button; undefined if the same alert is open already. */
  private async openAlert(options: AlertOptions): Promise<string | undefined> {
    const text = `${options.header}\n${options.message}`;
    if (this.textsOnScreen.has(text)) return undefined;
    this.textsOnScreen.add(text);
    this.closeToast();
    const alert = await alertController.create(options);
    await alert.present();
    const answer = alert.onDidDismiss().finally(() => this.textsOnScreen.delete(text));
    return (await this.session.cancelIfEnded(answer)).role;
  }
}
