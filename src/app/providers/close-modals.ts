import { modalController } from '@ionic/core/components';

/** Closes every open modal, the topmost first. */
export async function closeModals() {
  let top = await modalController.getTop();
  while (top && (await top.dismiss())) top = await modalController.getTop();
}
