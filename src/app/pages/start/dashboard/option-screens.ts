import { Injectable, inject } from '@angular/core';
import { sameId } from '@app/providers/same';
import { byEitherName } from '@app/providers/stored';
import { Session } from '@app/providers/api-service/session';
import { Screens } from '@app/providers/screens/screens';
import type { GrievancesOf } from '@app/town/tickets/tickets.records';
import type { WorkOption } from './work-dashboard.records';

const POTHOLES = 15;
/** Cards whose screens go on with the option, by their handler keys. The others' screens find their records themselves. */
const HANDED_ON = new Set([
  'svm_attendanec',
  'door_to_door_collection',
  'Grievances',
  'unauth_cnst',
  'm_tax',
  'waste_prccessing',
]);

/** The screens that the cards lead to. */
@Injectable({ providedIn: 'root' })
export class OptionScreens {
  private readonly screens = inject(Screens);
  private readonly session = inject(Session);

  /** Whether its title leads elsewhere than its figures, where it is one of several. */
  hasTwo({ hndlr_tx }: WorkOption) {
    return hndlr_tx === 'pthle_dta';
  }

  /** With its figures, as far as they have come. */
  open(option: WorkOption, byTitle = false) {
    const { hndlr_tx, fnce_ctgry_id, ov_url_tx } = byEitherName(option, { ov_url_tx: 'ap_url_tx' });
    if (this.hasTwo(option) && !byTitle)
      return sameId(fnce_ctgry_id, POTHOLES)
        ? this.screens.open('potholes/PotholesDetails')
        : this.screens.open('app/tabs/tickets/Location-Monitoring/sanitary/CategoryDetails', option);
    const address = ov_url_tx || 'none'; // which no screen answers, so that the app says so
    const record = byTitle || HANDED_ON.has(hndlr_tx) ? option : undefined;
    return this.screens.open(address, record, { info: hndlr_tx });
  }

  /** The grievances of a secretariat, or the secretariats to choose from. */
  openGrievances(svm: number | undefined) {
    if (!svm) return this.screens.open('app/tabs/grievances/Ulbsvms/List');
    const place: GrievancesOf = { ulb: this.session.workplace()?.ulb_id, svm };
    return this.screens.open('/app/tabs/grievances', place);
  }
}
