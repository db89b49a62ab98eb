import { modalController } from '@ionic/core/components';
import { openMenu } from '../privates';

/** Closes every open modal, the topmost first, as the user wishes. False when a half-filled form stays. */
export async function closeModals(): Promise<boolean> {
  const top = await modalController.getTop();
  return !top || ((await top.dismiss(undefined, 'cancel')) && closeModals());
}

/** What is about to close, or asks before it does. */
let closing: Element | undefined;

/** Has the user's way back close what is open above the screen, or beside it; false when nothing is. */
export function backFromModal(): boolean {
  const menu = openMenu();
  const top = openAbove().at(-1);
  if (!top) menu?.close();
  // A second step back doesn't ask a second time. No answer is neither of a question's buttons.
  if (top && top !== closing) {
    closing = top;
    top.dismiss(undefined, 'backdrop').finally(() => (closing = undefined));
  }
  return !!(top ?? menu);
}

/** In the order in which they were opened. */
const above = () =>
  document.querySelectorAll<HTMLIonAlertElement | HTMLIonModalElement>(
    'ion-alert, ion-action-sheet, ion-popover, ion-modal',
  );

/** Without sheets that wait for their tap. */
export const openAbove = () => [...above()].filter((it) => !it.matches('.overlay-hidden'));

/** Leaves nothing open above the screens: they belong to a session that has ended. */
export async function closeAll() {
  await Promise.all([...above()].map((it) => it.dismiss()));
}
