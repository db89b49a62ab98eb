import { modalController } from '@ionic/core/components';
import { openMenu } from '../privates';

/** Closes all open modals, the topmost first. Returns false if the user decides to keep a half-filled form open. */
export async function closeModals(): Promise<boolean> {
  const top = await modalController.getTop();
  return !top || ((await top.dismiss(undefined, 'cancel')) && closeModals());
}

/** The modal or alert that the back button is closing. It may still be asking about a half-filled form. */
let closing: Element | undefined;

/** Handles the back button: closes the topmost modal or alert, or else the side menu. Returns false if none is open. */
export function backFromModal(): boolean {
  const menu = openMenu();
  const top = openAbove().at(-1);
  if (!top) menu?.close();
  // While a modal or alert is closing, ignore a second press of the back button.
  if (top && top !== closing) {
    closing = top;
    // The role `backdrop` means that the user has closed a question without answering it.
    top.dismiss(undefined, 'backdrop').finally(() => (closing = undefined));
  }
  return !!(top ?? menu);
}

/** All alerts, modals and popovers, in the order in which they were opened. */
const overlays = () =>
  document.querySelectorAll<HTMLIonAlertElement | HTMLIonModalElement>(
    'ion-alert, ion-action-sheet, ion-popover, ion-modal',
  );

/** All open alerts, modals and popovers. Bottom sheets stay in the document when they are closed: they don't count. */
export const openAbove = () => [...overlays()].filter((it) => !it.matches('.overlay-hidden'));

/** Closes all alerts, modals and popovers after the session has ended. Half-filled forms close without a question. */
export async function closeAll() {
  await Promise.all([...overlays()].map((it) => it.dismiss()));
}
