import { modalController } from '@ionic/core/components';
import { openMenu } from '../privates';

/** Closes every open modal, the topmost first, as the user wishes. False when a half-filled form stays. */
export async function closeModals(): Promise<boolean> {
  const top = await modalController.getTop();
  return !top || ((await top.dismiss(undefined, 'cancel')) && closeModals());
}

let isClosing = false;

/** Has the user's way back close what is open above the screen, or beside it; false when nothing is. */
export async function backFromModal(): Promise<boolean> {
  const menu = openMenu();
  if (menu) {
    menu.close();
    return true;
  }
  const sheet = document.querySelector<HTMLIonActionSheetElement>('ion-action-sheet');
  const question = () => document.querySelector<HTMLIonAlertElement>('ion-alert');
  const top = sheet ?? (await modalController.getTop()) ?? question();
  if (top && !isClosing) {
    isClosing = true; // a second step back doesn't ask a second time
    top.dismiss(undefined, 'cancel').finally(() => (isClosing = false));
  }
  return !!top;
}

/** Leaves nothing open above the screens: they belong to a session that has ended. */
export async function closeAll() {
  const kinds = 'ion-alert, ion-action-sheet, ion-popover, ion-modal';
  const above = document.querySelectorAll<HTMLIonAlertElement | HTMLIonModalElement>(kinds);
  await Promise.all([...above].map((it) => it.dismiss()));
}
