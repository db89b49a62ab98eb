import { Injectable, inject } from '@angular/core';
import type { AlertOptions } from '@ionic/angular';
import { alertController, toastController } from '@ionic/core/components';
import { addIcons } from '@app/providers/icons';
import alertCircleOutline from '@icons/alert-circle-outline.svg';
import checkmarkCircleOutline from '@icons/checkmark-circle-outline.svg';
import { Session } from './api-service/session';

// The icons of toasts. They are part of the code, so that they appear even without a connection.
addIcons({ alertCircleOutline, checkmarkCircleOutline });

interface ToastExtras {
  /** A line above the text. */
  header?: string;
  /** Adds a button "Dismiss". A failure with this button doesn't disappear when the user taps something else. */
  dismiss?: boolean;
  /** Adds a button with this text. The toast then doesn't disappear when the user taps something else. */
  button?: string;
  /** Sets the colour and the icon. Default: `missing`, as for a field that the user has to fill in. */
  outcome?: keyof typeof OUTCOMES;
  /** If the toast says how a save ended: the form that was sent. */
  sent?: object;
  /**
   * For toasts that can wait, such as "This could not be loaded": identifies what the toast is about. It appears once
   * the current toast has closed, because that may say how a save has ended.
   */
  unloaded?: unknown;
  /** For a toast that makes sense on one screen only: the `placeNow()` of that screen. */
  at?: string;
  /** For `offer()`: whether the toast disappears when the session ends. */
  isOwn?: boolean;
}

interface Message extends ToastExtras {
  message: string;
  duration: number;
  /** When `toast()` was called, as told by `performance.now()`. */
  time: number;
}

const OUTCOMES = {
  success: { color: 'success', icon: 'checkmark-circle-outline' },
  failure: { color: 'danger', icon: 'alert-circle-outline' },
  missing: { color: 'warning', icon: 'alert-circle-outline' },
  news: {},
} as const;

/** The address of the current screen. The query parameters are part of it: some screens differ only in these. */
export const placeNow = () => location.pathname + location.search;

const isForOtherScreen = ({ at }: ToastExtras) => at !== undefined && at !== placeNow();

/** Milliseconds that it takes to read a text. Until then, a tap doesn't close its toast. */
const readingMs = ({ length }: string) => 1000 + 50 * length;
/**
 * Milliseconds after a save in which messages about missing fields are dropped: the second of two quick taps on "Save"
 * hits the next form, which is still empty.
 */
const HURRIED_MS = 1300;
/** The usual height of a toast, in pixels. */
const ROOM_PX = 80;

/**
 * Returns the element below which a toast is placed, so that it covers nothing important: the header, whatever else
 * stays at the top of the screen, or the focused field. `leaving`: a modal that is just closing, which doesn't count.
 */
function anchor(leaving?: Element): HTMLElement | undefined {
  const tops = document.querySelectorAll<HTMLElement>('ion-header, .app-in-sight');
  const top = [...tops].findLast((it) => it.offsetParent && !leaving?.contains(it));
  const focused = document.activeElement;
  const field =
    focused?.closest<HTMLElement>('.app-form > *') ?? focused?.closest<HTMLElement>('ion-content *');
  if (!top || !field || leaving?.contains(field)) return top;
  const edge = top.getBoundingClientRect().bottom;
  const box = field.getBoundingClientRect();
  const isInTheWay = box.bottom > edge && box.top < edge + ROOM_PX && box.height < 2 * ROOM_PX;
  return isInTheWay ? field : top;
}

/**
 * Keeps a toast below the header. If the screen changes or a modal closes, moves it below the header that is visible
 * then, or closes it if it belongs to the screen that the user has left.
 */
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

/** Stores the height of a toast at the bottom in a CSS variable: `global.css` makes the screen end above the toast. */
function makeRoom(toast: HTMLIonToastElement) {
  const box = toast.shadowRoot!.querySelector<HTMLElement>('.toast-wrapper')!;
  const updateHeight = () =>
    box.offsetHeight && toast.parentElement?.style.setProperty('--app-news', `${box.offsetHeight}px`);
  new ResizeObserver(updateHeight).observe(box);
}

/**
 * Lets the user close a toast that has no button. A tap on the toast closes it at once. If they tap or type anywhere
 * else, it closes as soon as they have had the time to read it.
 */
async function closeAtNextTap(toast: HTMLIonToastElement, closeOnceRead: () => unknown) {
  const closed = new AbortController();
  const onTouch = ({ target }: Event) => target !== toast && closeOnceRead();
  for (const touch of ['pointerdown', 'input'])
    document.addEventListener(touch, onTouch, { capture: true, signal: closed.signal });
  toast.addEventListener('click', () => toast.dismiss());
  await toast.onDidDismiss();
  closed.abort();
}

/** When to show the next toast: now, once the user can have read the `current` one, or after that one has closed. */
export function turnOf(next: ToastExtras, current?: ToastExtras): 'now' | 'once read' | 'after it' {
  if (next.unloaded && current && !current.unloaded) return 'after it';
  return next.sent && current?.sent && next.sent !== current.sent ? 'once read' : 'now';
}

/**
 * Tells the user something, or asks them:
 *
 * - `toast()` shows a short message that disappears by itself.
 * - `offer()` shows a short message with a button, such as "Reload".
 * - `tell()` and `confirm()` open an alert, and wait until the user has answered.
 *
 * Apart from offers, there is one toast at a time. A new one replaces it, unless the user might then miss how a save
 * has ended: in that case the new one waits (see `turnOf()`).
 *
 * Forms needn't report how a save has ended, and screens needn't report data that couldn't be loaded: `Delivery` and
 * `Ask` do that. docs/sending.md explains what the user is told about a save.
 *
 * The code of toasts and alerts is loaded after the first screen. Messages wait for it.
 */
@Injectable({ providedIn: 'root' })
export class Messages {
  private readonly session = inject(Session);
  /** The message of the current toast, which may still be opening. */
  private current?: Message;
  /** Resolves to the current toast once it is open, or to undefined if a newer message is shown in its place. */
  private currentToast?: Promise<HTMLIonToastElement | undefined>;
  /** Closes the current toast as soon as the user can have read it. */
  private closeOnceRead: () => unknown = () => undefined;
  private queue: readonly Message[] = [];
  /** The texts of open alerts and offers, such as "Update available!". None of them is opened twice. */
  private readonly openTexts = new Set<string>();

  /** Shows a short message for `duration` ms, but usually only until the user's next tap. Ignores an empty message. */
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

  /** Closes the current toast, for example because it is no longer true. */
  clear() {
    this.currentToast?.then((toast) => toast?.dismiss());
  }

  /** Call it once data was loaded or a form was sent after all. Removes the error messages about earlier attempts. */
  succeeded(subject: unknown) {
    const isOver = ({ unloaded, sent }: Message) => unloaded === subject || sent === subject;
    this.queue = this.queue.filter((message) => !isOver(message));
    if (this.current && isOver(this.current)) this.clear();
  }

  /**
   * Shows a short message with a button, and returns whether the user has tapped that. The message stays for `duration`
   * ms; default: until the user closes it. With the outcome `news` it appears at the bottom, below the screen's
   * content, otherwise at the top. If the same message is open already, returns false.
   */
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

  /** Opens an alert with a single button, and resolves once the user has tapped it. */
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
   * Opens an alert with a question. Returns true for `yes`, false for `no`, and undefined if the user has closed it
   * without an answer. `removes`: makes the button for `yes` look like other delete buttons.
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

  /**
   * Opens an alert in place of the current toast, and returns the role of the button that closed it. Returns undefined
   * if the same alert is open already, as after a second tap. If the session ends before the user has answered, throws
   * `Stopped`.
   */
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
