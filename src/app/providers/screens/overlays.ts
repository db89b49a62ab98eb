import { modalController } from '@ionic/core/components';
import { findOpenMenu } from '../internals';

/** Closes all open modals. Returns false if the user keeps a half-filled form open. */
export async function closeModals(): Promise<boolean> {
  const top = await modalController.getTop();
  return !top || ((await top.dismiss(undefined, 'cancel')) && closeModals());
}

let closingOverlay: Element | undefined;

/** The back button closes the topmost modal or alert, or else the menu. Returns false if none of them is open. */
export function closeTopOverlay(): boolean {
  const menu = findOpenMenu();
  const top = findOpenOverlays().at(-1);
  if (!top) menu?.close();
  // Ignore a second press of the back button while the modal is closing.
  if (top && top !== closingOverlay) {
    closingOverlay = top;
    top.dismiss(undefined, 'backdrop').finally(() => (closingOverlay = undefined));
  }
  return !!(top ?? menu);
}

const findOverlays = () =>
  document.querySelectorAll<HTMLIonAlertElement | HTMLIonModalElement>(
    'ion-alert, ion-action-sheet, ion-popover, ion-modal',
  );

/** Returns the open alerts and modals. Closed bottom sheets stay in the document, but don't count. */
export const findOpenOverlays = () => [...findOverlays()].filter((it) => !it.matches('.overlay-hidden'));

/** After the session has ended, closes all alerts and modals. Doesn't ask about half-filled forms. */
export async function closeAllOverlays() {
  await Promise.all([...findOverlays()].map((it) => it.dismiss()));
}
