import { Injectable, inject } from '@angular/core';
import type { AlertOptions } from '@ionic/angular';
import { alertController, toastController } from '@ionic/core/components';
import { addIcons } from '@app/providers/icons';
import alertCircleOutline from '@icons/alert-circle-outline.svg';
import checkmarkCircleOutline from '@icons/checkmark-circle-outline.svg';
import { Session } from './session';

// They have to be there also when the connection isn't.
addIcons({ alertCircleOutline, checkmarkCircleOutline });

interface ToastExtras {
  /** a line above the text */
  header?: string;
  /** a button "Dismiss" */
  dismiss?: boolean;
  /** a button with a text of its own */
  button?: string;
  /** how something ended, told by colour and sign; unless it is said, something is missing */
  outcome?: keyof typeof OUTCOMES;
}

const OUTCOMES = {
  success: { color: 'success', icon: 'checkmark-circle-outline' },
  failure: { color: 'danger', icon: 'alert-circle-outline' },
  missing: { color: 'warning', icon: 'alert-circle-outline' },
  news: {},
} as const;

/** Until a message can have been read, a touch doesn't take it away. */
const readingMs = ({ length }: string) => 1000 + 50 * length;
/** As much room as a message takes below the header. */
const ROOM_PX = 80;

/**
 * What messages stand below: the next step is at the bottom, so nothing there or in the header may be covered, nor
 * what a screen keeps in sight, nor the field that the user is at.
 */
function anchor(): HTMLElement | undefined {
  const tops = document.querySelectorAll<HTMLElement>('ion-header, .app-in-sight');
  const top = [...tops].findLast((it) => it.offsetParent);
  const focused = document.activeElement;
  const field =
    focused?.closest<HTMLElement>('.app-form > *') ?? focused?.closest<HTMLElement>('ion-content *');
  if (!top || !field) return top;
  const edge = top.getBoundingClientRect().bottom;
  const its = field.getBoundingClientRect();
  const isBelowIt = its.bottom > edge && its.top < edge + ROOM_PX && its.height < 2 * ROOM_PX;
  return isBelowIt ? field : top;
}

/** A message that only tells something goes with the user's next touch, or when it is tapped itself. */
async function giveWay(toast: HTMLIonToastElement) {
  const gone = new AbortController();
  const readBy = Date.now() + readingMs(String(toast.message));
  const leave = () => setTimeout(() => toast.dismiss(), readBy - Date.now());
  for (const touch of ['pointerdown', 'input'])
    document.addEventListener(touch, leave, { capture: true, signal: gone.signal });
  toast.addEventListener('click', () => toast.dismiss());
  await toast.onDidDismiss();
  gone.abort();
}

/** Toasts and questions. Until their parts of the UI kit have come, they wait. */
@Injectable({ providedIn: 'root' })
export class Messages {
  private readonly session = inject(Session);
  /** The outcome that is shown now. */
  private shown?: Promise<HTMLIonToastElement | undefined>;
  /** What alerts say that are open. */
  private readonly asked = new Set<string>();

  /** Shows how something ended, in place of the outcome before it, until the user goes on. */
  toast(message: string | undefined, duration: number, extras: ToastExtras = {}) {
    if (message) this.shown = this.replace(this.shown, message, duration, extras);
  }

  /** What was said last no longer holds. */
  clear() {
    this.shown?.then((toast) => toast?.dismiss());
  }

  /** A text with a button that stays until it is closed; true when the button was pressed. */
  async offer(message: string, button: string): Promise<boolean> {
    const toast = await this.present(message, 0, { button });
    return (await toast.onDidDismiss()).role === 'cancel';
  }

  private async replace(before: typeof this.shown, message: string, duration: number, extras: ToastExtras) {
    const shown = await before;
    if (shown?.isConnected && shown.message === message) return shown;
    await shown?.dismiss();
    return this.present(message, duration, extras);
  }

  private async present(
    message: string,
    duration: number,
    { header, outcome = 'missing', ...extras }: ToastExtras,
  ) {
    const button = extras.button ?? (extras.dismiss && 'Dismiss');
    const toast = await toastController.create({
      header,
      message,
      duration,
      ...OUTCOMES[outcome],
      position: 'top',
      positionAnchor: anchor(),
      swipeGesture: 'vertical',
      buttons: button ? [{ text: button, role: 'cancel' }] : [],
    });
    if (!button) giveWay(toast);
    await toast.present();
    return toast;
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

  /** A question; true when it was answered with `yes`, undefined when it was closed without an answer. */
  async confirm(
    header: string,
    message: string,
    yes = 'Yes',
    no: string | null = 'Cancel',
  ): Promise<boolean | undefined> {
    const role = await this.alert({
      header,
      message,
      buttons: [...(no ? [{ text: no, role: 'cancel' }] : []), { text: yes, role: 'confirm' }],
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
