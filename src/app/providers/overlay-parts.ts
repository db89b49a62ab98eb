import { defineCustomElement as defineAlert } from '@ionic/core/components/ion-alert.js';
import { defineCustomElement as defineModal } from '@ionic/core/components/ion-modal.js';
import { defineCustomElement as defineToast } from '@ionic/core/components/ion-toast.js';
import { findOpenOverlays } from './screens/overlays';

// The UI kit's alerts, modals and toasts. `background-services.ts` loads them after the first screen.
defineAlert();
defineModal();
defineToast();

/** If two modals close at once, the UI kit leaves the screen hidden from screen readers. This shows it again. */
function unhideScreens() {
  if (findOpenOverlays().length) return;
  document.querySelector('ion-router-outlet')?.removeAttribute('aria-hidden');
  document.body.classList.remove('backdrop-no-scroll');
}

for (const closeEvent of ['ionAlertDidDismiss', 'ionModalDidDismiss', 'ionActionSheetDidDismiss'])
  document.addEventListener(closeEvent, () => setTimeout(unhideScreens));
