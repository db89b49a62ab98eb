import { defineCustomElement as defineAlert } from '@ionic/core/components/ion-alert.js';
import { defineCustomElement as defineModal } from '@ionic/core/components/ion-modal.js';
import { defineCustomElement as defineToast } from '@ionic/core/components/ion-toast.js';

/** What opens over a screen: messages, questions, other screens. */
defineAlert();
defineModal();
defineToast();

const ABOVE = ':is(ion-alert, ion-modal, ion-action-sheet, ion-popover):not(.overlay-hidden)';

/** Two windows that close at the same time would leave the screens hidden from screen readers. */
function showScreens() {
  if (document.querySelector(ABOVE)) return;
  document.querySelector('ion-router-outlet')?.removeAttribute('aria-hidden');
  document.body.classList.remove('backdrop-no-scroll');
}

for (const closed of ['ionAlertDidDismiss', 'ionModalDidDismiss', 'ionActionSheetDidDismiss'])
  document.addEventListener(closed, () => setTimeout(showScreens));
