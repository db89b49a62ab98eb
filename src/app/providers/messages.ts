import { Injectable, inject } from '@angular/core';
import type { AlertOptions } from '@ionic/angular';
import { alertController, toastController } from '@ionic/core/components';
import { addIcons } from '@app/providers/icons';
import alertCircleOutline from '@icons/alert-circle-outline.svg';
import checkmarkCircleOutline from '@icons/checkmark-circle-outline.svg';
import { Session } from './api-service/session';

// The icons of messages have to be there also when the connection isn't.
addIcons({ alertCircleOutline, checkmarkCircleOutline });

interface ToastExtras {
  /** a line above the text */
  header?: string;
  /** A button "Dismiss". With it, a failure stays though the user goes on. */
  dismiss?: boolean;
  /** a button with a text of its own */
  button?: string;
  /** how something ended, told by colour and sign; unless it is said, something is missing */
  outcome?: keyof typeof OUTCOMES;
  /** What was sent, if it tells how that ended. */
  sent?: object;
  /** What couldn't be loaded or reached, if it tells that. Nobody has asked: it waits until the user has read what they did. */
  unloaded?: unknown;
  /** The place that it is for, as `placeNow()` tells it, if nobody needs it elsewhere. */
  at?: string;
  /** whether an offer goes with the session */
  isOwn?: boolean;
}

interface Message extends ToastExtras {
  message: string;
  duration: number;
  /** when it was to be told */
  time: number;
}

const OUTCOMES = {
  success: { color: 'success', icon: 'checkmark-circle-outline' },
  failure: { color: 'danger', icon: 'alert-circle-outline' },
  missing: { color: 'warning', icon: 'alert-circle-outline' },
  news: {},
} as const;

/** Where the user is. Pages may differ in their query alone. */
export const placeNow = () => location.pathname + location.search;

const isLeft = ({ at }: ToastExtras) => at !== undefined && at !== placeNow();

/** Until a message can have been read, a touch doesn't take it away. */
const readingMs = ({ length }: string) => 1000 + 50 * length;
/** Whoever taps again so soon after a form was saved meant that: nothing is missing in the next, empty one. */
const HURRIED_MS = 1300;
/** As much room as a message takes below the header. */
const ROOM_PX = 80;

/**
 * What messages stand below: the next step is at the bottom, so nothing there or in the header may be covered, nor
 * what a screen keeps in sight, nor the field that the user is at. A window that is `leaving` counts no more.
 */
function anchor(leaving?: Element): HTMLElement | undefined {
  const tops = document.querySelectorAll<HTMLElement>('ion-header, .app-in-sight');
  const top = [...tops].findLast((it) => it.offsetParent && !leaving?.contains(it));
  const focused = document.activeElement;
  const field =
    focused?.closest<HTMLElement>('.app-form > *') ?? focused?.closest<HTMLElement>('ion-content *');
  if (!top || !field || leaving?.contains(field)) return top;
  const edge = top.getBoundingClientRect().bottom;
  const its = field.getBoundingClientRect();
  const isBelowIt = its.bottom > edge && its.top < edge + ROOM_PX && its.height < 2 * ROOM_PX;
  return isBelowIt ? field : top;
}

/**
 * The header above a message may leave, with its window or screen: then the message moves below the next one, or goes
 * too.
 */
function keepBelow(toast: HTMLIonToastElement, message: ToastExtras) {
  const edgeOf = (it?: Element) => it?.getBoundingClientRect().bottom ?? 0;
  const edge = edgeOf(toast.positionAnchor as HTMLElement | undefined);
  const gone = new AbortController();
  const move = ({ type, target }: Event) => {
    if (isLeft(message)) return void toast.dismiss();
    const leaving = type.startsWith('ionModal') ? (target as Element) : undefined;
    requestAnimationFrame(() => (toast.style.top = `${edgeOf(anchor(leaving)) - edge}px`));
  };
  for (const type of ['ionModalWillDismiss', 'ionModalDidDismiss', 'ionViewDidEnter'])
    document.addEventListener(type, move, { capture: true, signal: gone.signal });
  toast.onDidDismiss().then(() => gone.abort());
}

/** What is in sight ends above news, however high they are: with a long text, or with large letters. */
function makeRoom(toast: HTMLIonToastElement) {
  const box = toast.shadowRoot!.querySelector<HTMLElement>('.toast-wrapper')!;
  const note = () =>
    box.offsetHeight && toast.parentElement?.style.setProperty('--app-news', `${box.offsetHeight}px`);
  new ResizeObserver(note).observe(box);
}

/** A message that only tells something goes with the user's next touch, or when it is tapped itself. */
async function giveWay(toast: HTMLIonToastElement, onceRead: () => unknown) {
  const gone = new AbortController();
  const goOn = ({ target }: Event) => target !== toast && onceRead();
  for (const touch of ['pointerdown', 'input'])
    document.addEventListener(touch, goOn, { capture: true, signal: gone.signal });
  toast.addEventListener('click', () => toast.dismiss());
  await toast.onDidDismiss();
  gone.abort();
}

/** When a message is told that comes while another one is `told`. */
export function turnOf(next: ToastExtras, told?: ToastExtras): 'now' | 'once read' | 'after it' {
  if (next.unloaded && told && !told.unloaded) return 'after it';
  return next.sent && told?.sent && next.sent !== told.sent ? 'once read' : 'now';
}

/** Toasts and questions. Until their parts of the UI kit have come, they wait. */
@Injectable({ providedIn: 'root' })
export class Messages {
  private readonly session = inject(Session);
  /** What is told now, and where it is shown. */
  private told?: Message;
  private shown?: Promise<HTMLIonToastElement | undefined>;
  /** Takes it away as soon as it can have been read. */
  private leave: () => unknown = () => undefined;
  /** What is told after that. */
  private waiting: readonly Message[] = [];
  /** What alerts and offers say that are open. */
  private readonly asked = new Set<string>();

  /** Shows how something ended, until the user goes on. */
  toast(message: string | undefined, duration: number, extras: ToastExtras = {}) {
    const time = performance.now();
    if (!message || isLeft(extras) || (!extras.outcome && this.hasJustSaved(time))) return;
    const next = { message, duration, time, ...extras };
    const turn = turnOf(next, this.told);
    if (turn === 'now') return this.tellNow(next);
    const others = this.waiting.filter(({ unloaded }) => !unloaded || unloaded !== next.unloaded);
    this.waiting = [...others, next].toSorted((a, b) => Number(!!a.unloaded) - Number(!!b.unloaded));
    if (turn === 'once read') this.shown?.then(() => this.leave());
  }

  /** What was said last no longer holds. */
  clear() {
    this.shown?.then((toast) => toast?.dismiss());
  }

  /** Something was loaded or sent after all: the message that it had failed goes. */
  succeeded(it: unknown) {
    const isOver = ({ unloaded, sent }: Message) => unloaded === it || sent === it;
    this.waiting = this.waiting.filter((message) => !isOver(message));
    if (this.told && isOver(this.told)) this.clear();
  }

  /**
   * A text with a button that stays until it is closed, or for some time; true when the button was pressed. News stand
   * at the bottom, and what is in sight ends above them. Nothing is offered twice at a time.
   */
  async offer(
    message: string,
    button: string,
    { outcome = 'news', isOwn }: ToastExtras = {},
    duration = 0,
  ): Promise<boolean> {
    if (this.asked.has(message)) return false;
    this.asked.add(message);
    const isBelow = outcome === 'news';
    const { toast } = await this.present({ message, duration, button, outcome }, isBelow);
    const ending = this.session.ended.subscribe(() => isOwn && toast.dismiss());
    const { role } = await toast.onDidDismiss();
    ending.unsubscribe();
    this.asked.delete(message);
    return role === 'cancel';
  }

  private hasJustSaved(now: number): boolean {
    const { sent, outcome, time = 0 } = this.told ?? {};
    const isEmpty = (sent as { unsaved?: () => boolean } | undefined)?.unsaved?.() === false;
    return isEmpty && outcome === 'success' && now - time < HURRIED_MS;
  }

  private tellNow(next: Message) {
    this.told = next;
    this.shown = this.replace(this.shown, next);
  }

  private async replace(before: typeof this.shown, next: Message) {
    await (await before)?.dismiss();
    if (this.told !== next) return undefined;
    const { toast, onceRead } = await this.present(next);
    this.leave = onceRead;
    toast.onDidDismiss().then(() => this.goOn(next));
    return toast;
  }

  private goOn(after: Message) {
    if (this.told !== after) return;
    const [next, ...others] = this.waiting.filter((it) => !isLeft(it));
    this.waiting = others;
    if (next) this.tellNow(next);
    else this.told = undefined;
  }

  private async present(next: Omit<Message, 'time'>, isBelow = false) {
    const { header, message, duration, outcome = 'missing', dismiss, button } = next;
    const text = button ?? (dismiss && 'Dismiss');
    const toast = await toastController.create({
      header,
      message,
      duration,
      ...OUTCOMES[outcome],
      position: isBelow ? 'bottom' : 'top',
      cssClass: isBelow ? 'app-below' : '',
      swipeGesture: 'vertical',
      buttons: text ? [{ text, role: 'cancel' }] : [],
    });
    if (isBelow) makeRoom(toast);
    else {
      toast.positionAnchor = anchor();
      keepBelow(toast, next);
    }
    const readBy = performance.now() + readingMs(message);
    const onceRead = () => setTimeout(() => toast.dismiss(), readBy - performance.now());
    // A tap counts for what comes into sight below it.
    toast.onWillDismiss().then(() => (toast.inert = true));
    const stays = button || (dismiss && outcome === 'failure');
    if (!stays) giveWay(toast, onceRead);
    await toast.present();
    return { toast, onceRead };
  }

  /** A text that stays until its one button is pressed. */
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
   * A question; true when it was answered with `yes`, undefined when it was closed without an answer. If that `removes`
   * something, its button shows it.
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
   * Gives the role of the button that closed it. It takes the place of the outcome before it; a second tap
   * doesn't show it a second time. Nobody has answered what the end of the session has closed.
   */
  private async alert(options: AlertOptions): Promise<string | undefined> {
    const text = `${options.header}\n${options.message}`;
    if (this.asked.has(text)) return undefined;
    this.asked.add(text);
    this.clear();
    const alert = await alertController.create(options);
    await alert.present();
    const answer = alert.onDidDismiss().finally(() => this.asked.delete(text));
    return (await this.session.within(answer)).role;
  }
}
