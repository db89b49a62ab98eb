import { Injectable, inject } from '@angular/core';
import { sameId } from '@app/providers/compare';
import { fillFromOtherKeys } from '@app/providers/legacy-values';
import { Session } from '@app/providers/api-service/session';
import { Screens } from '@app/providers/screens/screens';
import type { GrievanceListParams } from '@app/town/tickets/tickets.records';
import type { WorkOption } from './work-dashboard.records';

const POTHOLE_CATEGORY_ID = 15;
/** Keys (`hndlr_tx`) of the cards that pass their figures to the screen that they open. */
const CARDS_PASSING_FIGURES = new Set([
  'svm_attendanec',
  'door_to_door_collection',
  'Grievances',
  'unauth_cnst',
  'm_tax',
  'waste_prccessing',
]);

/** Opens the screens of the dashboard's cards. */
@Injectable({ providedIn: 'root' })
export class CardNavigator {
  private readonly screens = inject(Screens);
  private readonly session = inject(Session);

  /** Whether a card's title and its figures open different screens. */
  hasTwoScreens({ hndlr_tx }: WorkOption) {
    return hndlr_tx === 'pthle_dta';
  }

  /** Opens a card's screen. `isTitleTap`: the user has tapped the title, not the figures. */
  open(option: WorkOption, isTitleTap = false) {
    const { hndlr_tx, fnce_ctgry_id, ov_url_tx } = fillFromOtherKeys(option, { ov_url_tx: 'ap_url_tx' });
    if (this.hasTwoScreens(option) && !isTitleTap)
      return sameId(fnce_ctgry_id, POTHOLE_CATEGORY_ID)
        ? this.screens.open('potholes/PotholesDetails')
        : this.screens.open('app/tabs/tickets/Location-Monitoring/sanitary/CategoryDetails', option);
    // An unknown address, such as `none`, opens the screen "Not available yet".
    const address = ov_url_tx || 'none';
    const record = isTitleTap || CARDS_PASSING_FIGURES.has(hndlr_tx) ? option : undefined;
    return this.screens.open(address, record, { info: hndlr_tx });
  }

  openGrievances(svm: number | undefined) {
    if (!svm) return this.screens.open('app/tabs/grievances/Ulbsvms/List');
    const scope: GrievanceListParams = { ulb: this.session.workplace()?.ulb_id, svm };
    return this.screens.open('/app/tabs/grievances', scope);
  }
}
