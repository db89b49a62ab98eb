import { Injectable, inject } from '@angular/core';
import type { AlertOptions } from '@ionic/angular';
import { alertController, toastController } from '@ionic/core/components';
import { addIcons } from '@app/providers/icons';
import alertCircleOutline from '@icons/alert-circle-outline.svg';
import checkmarkCircleOutline from '@icons/checkmark-circle-outline.svg';
import { Session } from './api-service/session';

// Bundled with the code: toasts need these icons even without a connection.
addIcons({ alertCircleOutline, checkmarkCircleOutline });

interface ToastExtras {
  header?: string;
  /** Adds a button "Dismiss". Error messages then stay open when the user taps elsewhere. */
  dismiss?: boolean;
  /** Adds a button with this text. The toast then stays open when the user taps elsewhere. */
  button?: string;
  /**
   * Sets the colour and the icon. Leave it out if input is missing, as in "Please add comment." Such a toast
   * isn't shown right after a save, when the form is empty again.
   */
  outcome?: keyof typeof OUTCOMES;
  /** The form, if the toast is about saving it. */
  sent?: object;
  /** For a toast about a failed load: the data, such as a list. */
  unloaded?: unknown;
  /** The toast only appears on this screen. Get its address from `placeNow()`. */
  at?: string;
  /** For `offer()`: only for the user who is logged in now, so it closes when the session ends. */
  isOwn?: boolean;
}

interface Message extends ToastExtras {
  message: string;
  duration: number;
  time: number;
}

const OUTCOMES = {
  success: { color: 'success', icon: 'checkmark-circle-outline' },
  failure: { color: 'danger', icon: 'alert-circle-outline' },
  missing: { color: 'warning', icon: 'alert-circle-outline' },
  news: {},
} as const;

export const placeNow = () => location.pathname + location.search;

const isForOtherScreen = ({ at }: ToastExtras) => at !== undefined && at !== placeNow();

const readingMs = ({ length }: string) => 1000 + 50 * length;
/** Milliseconds after a save in which a second tap on "Save" shows no errors. */
const HURRIED_MS = 1300;
const TOAST_HEIGHT = 80;

function anchor(leaving?: Element): HTMLElement | undefined {
  const tops = document.querySelectorAll<HTMLElement>('ion-header, .app-in-sight');
  const top = [...tops].findLast((it) => it.offsetParent && !leaving?.contains(it));
  const focused = document.activeElement;
  const field =
    focused?.closest<HTMLElement>('.app-form > *') ?? focused?.closest<HTMLElement>('ion-content *');
  if (!top || !field || leaving?.contains(field)) return top;
  const edge = top.getBoundingClientRect().bottom;
  const box = field.getBoundingClientRect();
  const isInTheWay = box.bottom > edge && box.top < edge + TOAST_HEIGHT && box.height < 2 * TOAST_HEIGHT;
  return isInTheWay ? field : top;
}

/** Keeps a toast below the header, even when the screen changes or a modal closes. */
function keepBelow(toast: HTMLIonToastElement, message: ToastExtras) {
  const edgeOf = (it?: Element) => it?.getBoundingClientRect().bottom ?? 0;
  const edge = edgeOf(toast.positionAnchor as HTMLElement | undefined);
  const closed = new AbortController();
  const move = ({ type, target }: Event) => {
    if (isForOtherScreen(message)) return void toast.dismiss();
    const leaving = type.startsWith('ionModal') ? (target as Element) : undefined;
    requestAnimationFrame(() => (toast.style.top = `${edgeOf(anchor(leaving)) - edge}px`));
  };
  for (const type of ['ionModalWillDismiss', 'ionModalDidDismiss', 'ionViewDidEnter'])
    document.addEventListener(type, move, { capture: true, signal: closed.signal });
  toast.onDidDismiss().then(() => closed.abort());
}

/** Makes the screen end above a toast at the bottom. `global.css` reads the toast's height from `--app-news`. */
function makeRoom(toast: HTMLIonToastElement) {
  const box = toast.shadowRoot!.querySelector<HTMLElement>('.toast-wrapper')!;
  const updateHeight = () =>
    box.offsetHeight && toast.parentElement?.style.setProperty('--app-news', `${box.offsetHeight}px`);
  new ResizeObserver(updateHeight).observe(box);
}

/** A tap on a toast closes it at once. A tap elsewhere closes it when the user has had time to read it. */
async function closeAtNextTap(toast: HTMLIonToastElement, closeOnceRead: () => unknown) {
  const closed = new AbortController();
  const onTouch = ({ target }: Event) => target !== toast && closeOnceRead();
  for (const touch of ['pointerdown', 'input'])
    document.addEventListener(touch, onTouch, { capture: true, signal: closed.signal });
  toast.addEventListener('click', () => toast.dismiss());
  await toast.onDidDismiss();
  closed.abort();
}

/** Decides when the `next` toast replaces the `current` one, so that the user doesn't miss how a save has ended. */
export function turnOf(next: ToastExtras, current?: ToastExtras): 'now' | 'once read' | 'after it' {
  if (next.unloaded && current && !current.unloaded) return 'after it';
  return next.sent && current?.sent && next.sent !== current.sent ? 'once read' : 'now';
}

/**
 * Tells the user something, or asks them:
 *
 * - `toast()` shows a short message that disappears by itself.
 * - `offer()` shows a short message with a button, such as "Reload".
 * - `tell()` and `confirm()` open an alert, and wait for the answer.
 *
 * A new toast replaces the current one, but waits if the user might miss how a save has ended (see `turnOf()`).
 *
 * Forms and screens needn't report failed saves and requests: `Delivery` and `Api` do that. See docs/sending.md.
 */
@Injectable({ providedIn: 'root' })
export class Messages {
  private readonly session = inject(Session);
  private current?: Message;
  private currentToast?: Promise<HTMLIonToastElement | undefined>;
  private closeOnceRead: () => unknown = () => undefined;
  private queue: readonly Message[] = [];
  private readonly openTexts = new Set<string>();

  /** Shows a short message for `duration` ms, or until the user's next tap. */
  toast(message: string | undefined, duration: number, extras: ToastExtras = {}) {
    const time = performance.now();
    if (!message || isForOtherScreen(extras) || (!extras.outcome && this.hasJustSaved(time))) return;
    const next = { message, duration, time, ...extras };
    const turn = turnOf(next, this.current);
    if (turn === 'now') return this.showNow(next);
    const others = this.queue.filter(({ unloaded }) => !unloaded || unloaded !== next.unloaded);
    this.queue = [...others, next].toSorted((a, b) => Number(!!a.unloaded) - Number(!!b.unloaded));
    if (turn === 'once read') this.currentToast?.then(() => this.closeOnceRead());
  }

  /** Settles once the user can see how the latest save has ended. */
  async shown(): Promise<void> {
    const toast = await this.currentToast;
    if (!toast || !this.queue.some(({ sent }) => sent)) return;
    await toast.onDidDismiss();
    return this.shown();
  }

  clear() {
    this.currentToast?.then((toast) => toast?.dismiss());
  }

  /** Call it once data is loaded or a form is saved: closes the error messages about that. */
  succeeded(subject: unknown) {
    const isOver = ({ unloaded, sent }: Message) => unloaded === subject || sent === subject;
    this.queue = this.queue.filter((message) => !isOver(message));
    if (this.current && isOver(this.current)) this.clear();
  }

  /** Shows a short message with a button. Returns whether the user has tapped the button. */
  async offer(
    message: string,
    button: string,
    { outcome = 'news', isOwn }: ToastExtras = {},
    duration = 0,
  ): Promise<boolean> {
    if (this.openTexts.has(message)) return false;
    this.openTexts.add(message);
    const isAtBottom = outcome === 'news';
    const { toast } = await this.present({ message, duration, button, outcome }, isAtBottom);
    const sessionEnd = this.session.ended.subscribe(() => isOwn && toast.dismiss());
    const { role } = await toast.onDidDismiss();
    sessionEnd.unsubscribe();
    this.openTexts.delete(message);
    return role === 'cancel';
  }

  private hasJustSaved(now: number): boolean {
    const { sent, outcome, time = 0 } = this.current ?? {};
    const isEmptyAgain = (sent as { unsaved?: () => boolean } | undefined)?.unsaved?.() === false;
    return isEmptyAgain && outcome === 'success' && now - time < HURRIED_MS;
  }

  private showNow(next: Message) {
    this.current = next;
    this.currentToast = this.replace(this.currentToast, next);
  }

  private async replace(previous: typeof this.currentToast, next: Message) {
    await (await previous)?.dismiss();
    if (this.current !== next) return undefined;
    const { toast, onceRead } = await this.present(next);
    this.closeOnceRead = onceRead;
    toast.onDidDismiss().then(() => this.showNextAfter(next));
    return toast;
  }

  private showNextAfter(closed: Message) {
    if (this.current !== closed) return;
    const [next, ...others] = this.queue.filter((it) => !isForOtherScreen(it));
    this.queue = others;
    if (next) this.showNow(next);
    else this.current = undefined;
  }

  private async present(next: Omit<Message, 'time'>, isAtBottom = false) {
    const { header, message, duration, outcome = 'missing', dismiss, button } = next;
    const text = button ?? (dismiss && 'Dismiss');
    const toast = await toastController.create({
      header,
      message,
      duration,
      ...OUTCOMES[outcome],
      position: isAtBottom ? 'bottom' : 'top',
      cssClass: isAtBottom ? 'app-below' : '',
      swipeGesture: 'vertical',
      buttons: text ? [{ text, role: 'cancel' }] : [],
    });
    if (isAtBottom) makeRoom(toast);
    else {
      toast.positionAnchor = anchor();
      keepBelow(toast, next);
    }
    const readBy = performance.now() + readingMs(message);
    const closeOnceRead = () => setTimeout(() => toast.dismiss(), readBy - performance.now());
    // While the toast fades out, taps go to what is below it.
    toast.onWillDismiss().then(() => (toast.inert = true));
    const staysOpen = button || (dismiss && outcome === 'failure');
    if (!staysOpen) closeAtNextTap(toast, closeOnceRead);
    await toast.present();
    return { toast, onceRead: closeOnceRead };
  }

  async tell(header: string, message: string, button = 'Ok') {
    await this.alert({
      header,
      message,
      backdropDismiss: false,
      cssClass: 'my-custom-class',
      buttons: [{ text: button, role: 'confirm' }],
    });
  }

  /**
   * Opens an alert with a question. Returns true for `yes`, false for `no`, undefined without an answer. `removes`:
   * whether `yes` deletes something.
   */
  async confirm(
    header: string,
    message: string,
    yes = 'Yes',
    no: string | null = 'Cancel',
    removes = false,
  ): Promise<boolean | undefined> {
    const role = await this.alert({
      header,
      message,
      buttons: [
        ...(no ? [{ text: no, role: 'cancel' }] : []),
        { text: yes, role: 'confirm', cssClass: removes ? 'app-removes' : '' },
      ],
    });
    return role === 'confirm' || (role === 'cancel' ? false : undefined);
  }

  /** Returns the role of the tapped button; undefined if the same alert is open already. */
  private async alert(options: AlertOptions): Promise<string | undefined> {
    const text = `${options.header}\n${options.message}`;
    if (this.openTexts.has(text)) return undefined;
    this.openTexts.add(text);
    this.clear();
    const alert = await alertController.create(options);
    await alert.present();
    const answer = alert.onDidDismiss().finally(() => this.openTexts.delete(text));
    return (await this.session.within(answer)).role;
  }
}
