import { Injectable, inject } from '@angular/core';
import { sameId } from '@app/providers/api-service/same-id';
import { Session } from '@app/providers/api-service/session';
import { Screens } from '@app/providers/screens';
import type { GrievancesOf } from '@app/town/tickets/tickets.records';
import type { WorkOption } from './work-dashboard.records';

const POTHOLES = 15;

/** The screens that the cards lead to. */
@Injectable({ providedIn: 'root' })
export class OptionScreens {
  private readonly screens = inject(Screens);
  private readonly session = inject(Session);

  /** Each takes over the option itself, with its figures as far as they have come. */
  open(option: WorkOption) {
    return this.screens.open(addressOf(option), option);
  }

  /** The grievances of a secretariat, or the secretariats to choose from. */
  openGrievances(svm: number | undefined) {
    if (!svm) return this.screens.open('app/tabs/grievances/Ulbsvms/List');
    const place: GrievancesOf = { ulb: this.session.workplace()?.ulb_id, svm };
    return this.screens.open('/app/tabs/grievances', place);
  }
}

function addressOf({ hndlr_tx, fnce_ctgry_id, ov_url_tx }: WorkOption) {
  if (hndlr_tx !== 'pthle_dta') return ov_url_tx || 'none'; // which no screen answers, so that the app says so
  return sameId(fnce_ctgry_id, POTHOLES)
    ? 'potholes/PotholesDetails'
    : 'app/tabs/tickets/Location-Monitoring/sanitary/CategoryDetails';
}
