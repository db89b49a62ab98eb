import { modalController } from '@ionic/core/components';
import { openMenu } from '../internals';

/** Closes all open modals. Returns false if the user keeps a half-filled form open. */
export async function closeModals(): Promise<boolean> {
  const top = await modalController.getTop();
  return !top || ((await top.dismiss(undefined, 'cancel')) && closeModals());
}

let closing: Element | undefined;

/** The back button closes the topmost modal or alert, or else the menu. Returns false if none of them is open. */
export function backFromModal(): boolean {
  const menu = openMenu();
  const top = openAbove().at(-1);
  if (!top) menu?.close();
  // Ignore a second press of the back button while the modal is closing.
  if (top && top !== closing) {
    closing = top;
    top.dismiss(undefined, 'backdrop').finally(() => (closing = undefined));
  }
  return !!(top ?? menu);
}

const overlays = () =>
  document.querySelectorAll<HTMLIonAlertElement | HTMLIonModalElement>(
    'ion-alert, ion-action-sheet, ion-popover, ion-modal',
  );

/** Returns the open alerts and modals. Closed bottom sheets stay in the document, but don't count. */
export const openAbove = () => [...overlays()].filter((it) => !it.matches('.overlay-hidden'));

/** After the session has ended, closes all alerts and modals. Doesn't ask about half-filled forms. */
export async function closeAll() {
  await Promise.all([...overlays()].map((it) => it.dismiss()));
}
