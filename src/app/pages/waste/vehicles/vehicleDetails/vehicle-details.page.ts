import { Component, computed, inject, signal, viewChild } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Loadable } from '@app/providers/loadable';
import { route } from '@app/providers/api-service/route';
import { isFlagSet } from '@app/providers/compare';
import { Session } from '@app/providers/api-service/session';
import { CurrentSecretariat } from '@app/providers/api-service/current-secretariat';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { searchRows } from '@app/ui/search-rows';
import { Modals } from '@app/ui/page/modals';
import { TicketBoard } from '@app/town/tickets/ticket-board';
import { TicketCardsComponent } from '@app/town/tickets/ticket-cards.component';
import { TicketListComponent } from '@app/town/tickets/ticket-list.component';
import { TripRecord, Vehicle, VehicleRecord, VehiclesAndTrips } from '../vts.records';
import { EscalateVehicleComponent, VEHICLE_CATEGORY_ID } from './escalate-vehicle.component';

const addKeys = (vehicles: readonly VehicleRecord[]): Vehicle[] =>
  vehicles.map((vehicle, i) => {
    const namesakes = vehicles.slice(0, i).filter(({ asrt_nm }) => asrt_nm === vehicle.asrt_nm).length;
    return { ...vehicle, key: `${vehicle.asrt_nm}${namesakes ? `\n${namesakes}` : ''}` };
  });

const getVehicleSearchTexts = (it: VehicleRecord) => [
  it.asrt_nm,
  it.asrt_ctgry_nm,
  it.svm_nm,
  it.sts,
  it.opr_sts,
  it.crw_nm,
  it.crw_ph,
];

/** A secretariat's vehicles and their trips, and the escalated tickets about vehicles. */
@Component({
  selector: 'app-vehicle-details',
  imports: [UI_COMPONENTS, EscalateVehicleComponent, TicketCardsComponent, TicketListComponent],
  templateUrl: './vehicle-details.page.html',
  styleUrl: './vehicle-details.page.css',
})
export default class VehicleDetailsPage {
  private readonly api = inject(Api);
  private readonly modals = inject(Modals);
  private readonly session = inject(Session);
  private readonly svm = inject(CurrentSecretariat);

  /** The secretariat's code. Users of a whole town have no own code ('' or 0), so the chosen secretariat's is used. */
  protected readonly code = computed(() => this.session.workplace()?.svm_qdrn_cd || this.svm.code());
  protected readonly view = signal<'details' | 'Escalated'>('details');
  protected readonly filterTerm = signal('');
  protected readonly details = new Loadable<VehiclesAndTrips | null>(null);
  protected readonly trips = computed(() => this.details.value()?.trpDtls ?? []);
  /** The vehicles that match the search, and the one that the user is escalating. */
  protected readonly visibleVehicles = computed(() => {
    const allVehicles = addKeys(this.details.value()?.vehDtls ?? []);
    const matches = searchRows(allVehicles, this.filterTerm(), getVehicleSearchTexts);
    return allVehicles.filter((vehicle) => this.isBeingEscalated(vehicle) || matches.includes(vehicle));
  });
  protected readonly vehiclesAndTrips = computed(() => [...this.visibleVehicles(), ...this.trips()]);
  /** Key of the vehicle whose escalation form is open. */
  protected readonly keyBeingEscalated = signal<string | undefined>(undefined);
  protected readonly isBeingEscalated = ({ key }: Vehicle) => key === this.keyBeingEscalated();
  protected readonly form = viewChild(EscalateVehicleComponent);

  protected readonly tickets = new TicketBoard({
    counts: () => [route`admin/app/e-complaints/ticket/count/2/0/${VEHICLE_CATEGORY_ID}`],
    list: 'admin/app/e-complaints/ticket',
    query: () => ({
      tckt_sb_ctgry_id: VEHICLE_CATEGORY_ID,
      tckt_ctgry_id: VEHICLE_CATEGORY_ID,
      public_in: 0,
    }),
    failed: 'Failed to fetch vehicle details. Please contact the administrator.',
  });

  protected readonly createEmptyHeading = () => '';

  protected load() {
    const code = this.code();
    if (code) this.api.load(this.details, route`vts/svmVehiclesDetails/${code}`, { quiet: true });
    else this.details.setData(null);
    this.tickets.refresh();
  }

  protected async viewOnMap(vehicle: VehicleRecord) {
    const map = import('@app/ui/map/map.page').then((m) => m.MapPage);
    await this.modals.open(map, { details: vehicle, text: vehicle.asrt_nm });
  }

  protected closeForm(isTicketRaised: boolean) {
    this.keyBeingEscalated.set(undefined);
    if (!isTicketRaised) return;
    this.view.set('Escalated');
    this.tickets.refresh();
  }

  protected createVehicleRows(vehicle: VehicleRecord): LabelRow[] {
    return [
      ['Sachivalayam', vehicle.svm_nm],
      ['Status', `${vehicle.sts ?? ''}/${vehicle.opr_sts ?? ''}`],
      ['Traveled Distance', `${vehicle.dist_trvld ?? '–'} KM (On ${vehicle.trvl_dt ?? ''})`],
      ['Veh Type', vehicle.asrt_ctgry_nm],
      ['Driver', vehicle.crw_nm],
      ['Driver Contact', vehicle.crw_ph],
      ['Assigned Trips', vehicle.trps_ct],
    ];
  }

  protected createTripRows(trip: TripRecord): LabelRow[] {
    const hasStarted = trip.actl_strt_ts != null;
    const rows: [isVisible: boolean, ...LabelRow][] = [
      [true, 'From', trip.strt_fnce_nm],
      [true, 'Sch Start', trip.sch_start],
      [hasStarted, 'Act Start', trip.actl_strt_ts],
      [true, 'To', trip.end_fnce_nm],
      [true, 'Sch End', trip.sch_end],
      [hasStarted, 'Act End', trip.actl_end_ts],
      [trip.actl_trvl_dstne_ct != null, 'Trvl. Distance', trip.actl_trvl_dstne_ct],
      [isFlagSet(trip.trp_strt_in), 'Route Deviation', trip.rt_dvtn],
    ];
    return rows.filter(([isVisible]) => isVisible).map(([, label, value]) => [label, value]);
  }
}
