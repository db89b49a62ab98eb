import { modalController } from '@ionic/core/components';
import { openMenu } from '../privates';

/** Closes all open modals. Returns false if the user keeps a half-filled form open. */
export async function closeModals(): Promise<boolean> {
  const top = await modalController.getTop();
  return !top || ((await top.dismiss(undefined, 'cancel')) && closeModals());
}

/** The modal or alert that the back button is closing. */
let closing: Element | undefined;

/** For the back button: closes the topmost modal or alert, or else the menu. Returns false if none is open. */
export function backFromModal(): boolean {
  const menu = openMenu();
  const top = openAbove().at(-1);
  if (!top) menu?.close();
  // Ignore a second press of the back button while the modal is closing.
  if (top && top !== closing) {
    closing = top;
    // Has the same effect as a tap beside the modal (`backdrop`): it closes without an answer.
    top.dismiss(undefined, 'backdrop').finally(() => (closing = undefined));
  }
  return !!(top ?? menu);
}

/** All alerts, modals and popovers, the oldest first. */
const overlays = () =>
  document.querySelectorAll<HTMLIonAlertElement | HTMLIonModalElement>(
    'ion-alert, ion-action-sheet, ion-popover, ion-modal',
  );

/** All open alerts, modals and popovers, without closed bottom sheets, which stay in the document. */
export const openAbove = () => [...overlays()].filter((it) => !it.matches('.overlay-hidden'));

/** Closes all alerts, modals and popovers without a question, after the session has ended. */
export async function closeAll() {
  await Promise.all([...overlays()].map((it) => it.dismiss()));
}
