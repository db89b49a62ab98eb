import { Injectable, inject } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { ToastController } from '@ionic/angular/toast-controller';

interface ToastExtras {
  /** a button "Dismiss" */
  dismiss?: boolean;
  /** a button with a text of its own */
  button?: string;
  color?: 'success' | 'danger' | 'warning';
}

/** Toasts and questions. */
@Injectable({ providedIn: 'root' })
export class Messages {
  private readonly toasts = inject(ToastController);
  private readonly alerts = inject(AlertController);
  private readonly shown = new Set<string>();

  /**
   * Shows a text for a while, or until it is closed when the duration is 0. It can be swiped away. The same
   * text isn't stacked on itself, however many requests report it.
   */
  async toast(message: string | undefined, duration: number, extras: ToastExtras = {}) {
    if (!message || this.shown.has(message)) return;
    this.shown.add(message);
    const { color, dismiss, button = dismiss && 'Dismiss' } = extras;
    // below the header: the next step stands at the bottom of a screen, and nothing may cover it
    const header = [...document.querySelectorAll('ion-header')].findLast((it) => it.offsetParent);
    const toast = await this.toasts.create({
      message,
      duration,
      color,
      position: 'top',
      positionAnchor: header,
      swipeGesture: 'vertical',
      buttons: button ? [{ text: button, role: 'cancel' }] : [],
    });
    toast.onDidDismiss().then(() => this.shown.delete(message));
    toast.style.translate = `0 ${heightOfShown(header)}px`;
    await toast.present();
    return toast;
  }

  /** A text that stays until its one button is pressed. */
  async tell(header: string, message: string, button = 'Ok') {
    const alert = await this.alerts.create({
      header,
      message,
      backdropDismiss: false,
      cssClass: 'my-custom-class',
      buttons: [{ text: button, role: 'confirm' }],
    });
    await alert.present();
    await alert.onDidDismiss();
  }

  /** A question; true when it was answered with `yes`, undefined when it was closed without an answer. */
  async confirm(
    header: string,
    message: string,
    yes = 'Yes',
    no: string | null = 'Cancel',
  ): Promise<boolean | undefined> {
    const alert = await this.alerts.create({
      header,
      message,
      buttons: [...(no ? [{ text: no, role: 'cancel' }] : []), { text: yes, role: 'confirm' }],
    });
    await alert.present();
    const { role } = await alert.onDidDismiss();
    return role === 'confirm' || (role === 'cancel' ? false : undefined);
  }
}

/** How far the messages that are shown already reach below the header. The next one stands under them. */
function heightOfShown(header: HTMLElement | undefined): number {
  const top = header?.getBoundingClientRect().bottom ?? 0;
  const boxes = [...document.querySelectorAll('ion-toast')].map((it) =>
    it.shadowRoot?.querySelector('.toast-wrapper')?.getBoundingClientRect(),
  );
  return Math.max(0, ...boxes.map((box) => (box?.height ? box.bottom - top : 0)));
}
