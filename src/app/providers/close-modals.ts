import { ModalController } from '@ionic/angular/modal-controller';

/** Closes every open modal, the topmost first. */
export async function closeModals(modals: ModalController) {
  let top = await modals.getTop();
  while (top && (await top.dismiss())) top = await modals.getTop();
}
