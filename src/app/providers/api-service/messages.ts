import { Injectable } from '@angular/core';
import type { AlertOptions } from '@ionic/angular';
import { alertController, toastController } from '@ionic/core/components';
import { addIcons } from '@app/providers/icons';
import alertCircleOutline from '@icons/alert-circle-outline.svg';
import checkmarkCircleOutline from '@icons/checkmark-circle-outline.svg';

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

/** Toasts and questions. Until their parts of the UI kit have come, they wait. */
@Injectable({ providedIn: 'root' })
export class Messages {
  /** The outcome that is shown now. */
  private shown?: Promise<HTMLIonToastElement | undefined>;
  /** What alerts say that are open. */
  private readonly asked = new Set<string>();

  /** Shows how something ended, in place of the outcome before it. It can be swiped away. */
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
      // Below the header and what a screen keeps in sight there: the next step stands at the bottom, and
      // nothing may cover either.
      positionAnchor: [...document.querySelectorAll<HTMLElement>('ion-header, .app-in-sight')].findLast(
        (it) => it.offsetParent,
      ),
      swipeGesture: 'vertical',
      buttons: button ? [{ text: button, role: 'cancel' }] : [],
    });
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
   * doesn't show it a second time.
   */
  private async alert(options: AlertOptions): Promise<string | undefined> {
    const text = `${options.header}\n${options.message}`;
    if (this.asked.has(text)) return undefined;
    this.asked.add(text);
    this.clear();
    const alert = await alertController.create(options);
    await alert.present();
    const { role } = await alert.onDidDismiss();
    this.asked.delete(text);
    return role;
  }
}
