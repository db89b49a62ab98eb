import { Injectable, inject } from '@angular/core';
import { sameId } from '../../providers/api-service/same-id';
import { Session } from '../../providers/api-service/session';
import { Screens } from '../../providers/screens';
import type { GrievancePlace } from '../../town/tickets/tickets.records';
import type { WorkOption } from './work-dashboard.records';

const POTHOLES = 15;

/** The screens that the cards lead to. Each takes the option itself, with its figures, from the navigation. */
@Injectable({ providedIn: 'root' })
export class OptionScreens {
  private readonly screens = inject(Screens);
  private readonly session = inject(Session);

  goto(option: WorkOption) {
    const takesData = ['door_to_door_collection', 'svm_attendanec'].includes(option.hndlr_tx);
    this.screens.navigateForward(addressOf(option), {
      queryParams: takesData ? { data: option } : undefined,
    });
  }

  open(option: WorkOption) {
    this.screens.open(addressOf(option), option);
  }

  openGeolocations(option: WorkOption) {
    if (sameId(option.fnce_ctgry_id, POTHOLES)) {
      this.screens.navigateForward('potholes/PotholesDetails');
    } else {
      this.screens.navigateForward('app/tabs/tickets/Location-Monitoring/sanitary/CategoryDetails', {
        queryParams: { fnce_ctgry: option, work_in: 1 },
      });
    }
  }

  /** The grievances of a secretariat, or the secretariats to choose from. */
  gotoPelvaneGrvnce(svm: number | undefined) {
    if (!svm) return this.screens.navigateForward('app/tabs/grievances/Ulbsvms/List');
    const place: GrievancePlace = { ulb: this.session.workplace()?.ulb_id, svm };
    return this.screens.open('/app/tabs/grievances', place);
  }
}

/** An option without a screen leads to an address that none answers, so that the app says so. */
const addressOf = ({ ov_url_tx }: WorkOption) => ov_url_tx || 'none';
