import { defineCustomElement as defineAlert } from '@ionic/core/components/ion-alert.js';
import { defineCustomElement as defineModal } from '@ionic/core/components/ion-modal.js';
import { defineCustomElement as defineToast } from '@ionic/core/components/ion-toast.js';
import { openAbove } from './screens/close-modals';

// Registers the UI kit's alerts, modals and toasts. `settle-in.ts` loads this file after the first screen.
defineAlert();
defineModal();
defineToast();

/**
 * While a modal or an alert is open, the UI kit hides the screen below from screen readers. If two close at the same
 * time, the screen stays hidden. This function shows it again.
 */
function showScreens() {
  if (openAbove().length) return;
  document.querySelector('ion-router-outlet')?.removeAttribute('aria-hidden');
  document.body.classList.remove('backdrop-no-scroll');
}

for (const closed of ['ionAlertDidDismiss', 'ionModalDidDismiss', 'ionActionSheetDidDismiss'])
  document.addEventListener(closed, () => setTimeout(showScreens));
