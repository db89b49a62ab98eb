import { Component, computed, input, output } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import alertCircle from '@icons/alert-circle.svg';
import businessOutline from '@icons/business-outline.svg';
import checkmarkCircle from '@icons/checkmark-circle.svg';
import mapOutline from '@icons/map-outline.svg';
import personCircleOutline from '@icons/person-circle-outline.svg';
import pricetagOutline from '@icons/pricetag-outline.svg';
import timeOutline from '@icons/time-outline.svg';
import { isFlagSet, sameId } from '@app/providers/compare';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { TicketDetails } from '../grievances.records';
import { SOURCE_IDS } from './ticket-rules';

addIcons({
  alertCircle,
  businessOutline,
  checkmarkCircle,
  mapOutline,
  personCircleOutline,
  pricetagOutline,
  timeOutline,
});

/** The server sends the workers' names and numbers in two lists of the same order. */
function healthWorkersOf({ ANM_name, ANM_mobile }: TicketDetails) {
  const mobiles = (ANM_mobile ?? '').split(',');
  return (ANM_name ? ANM_name.split(',') : []).map((name, i) => ({
    name: name.trim(),
    mobile: (mobiles[i] ?? '').trim(),
  }));
}

/** Shows a ticket's description, the citizen, the assigned user and the service level. */
@Component({
  selector: 'app-ticket-summary',
  imports: [UI_COMPONENTS],
  templateUrl: './ticket-summary.component.html',
  styleUrl: './ticket-summary.component.css',
})
export class TicketSummaryComponent {
  readonly ticket = input.required<TicketDetails>();
  readonly mapRequested = output();

  protected readonly hasSource = (source: keyof typeof SOURCE_IDS) =>
    sameId(this.ticket().tkt_srce_id, SOURCE_IDS[source]);
  protected readonly isClosed = computed(() => isFlagSet(this.ticket().clse_in));
  protected readonly isLate = computed(() => isFlagSet(this.ticket().sla_brcd_in));
  protected readonly workers = computed(() => healthWorkersOf(this.ticket()));
  protected readonly hasLocation = computed(() => !!Number(this.ticket().lat) && !!Number(this.ticket().lng));
  protected readonly hasServiceLevel = computed(
    () => sameId(this.ticket().clse_in, 0) && this.hasSource('serviceLevel'),
  );
  protected readonly isFromPortal = computed(() =>
    sameId(this.ticket().tckt_srce_id, SOURCE_IDS.statePortal),
  );
}
