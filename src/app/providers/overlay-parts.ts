import { defineCustomElement as defineAlert } from '@ionic/core/components/ion-alert.js';
import { defineCustomElement as defineModal } from '@ionic/core/components/ion-modal.js';
import { defineCustomElement as defineToast } from '@ionic/core/components/ion-toast.js';
import { openAbove } from './screens/close-modals';

/** What opens over a screen: messages, questions, other screens. */
defineAlert();
defineModal();
defineToast();

/** Two windows that close at the same time would leave the screens hidden from screen readers. */
function showScreens() {
  if (openAbove().length) return;
  document.querySelector('ion-router-outlet')?.removeAttribute('aria-hidden');
  document.body.classList.remove('backdrop-no-scroll');
}

for (const closed of ['ionAlertDidDismiss', 'ionModalDidDismiss', 'ionActionSheetDidDismiss'])
  document.addEventListener(closed, () => setTimeout(showScreens));
