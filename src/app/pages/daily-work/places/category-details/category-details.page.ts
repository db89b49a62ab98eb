import { Component, computed, inject } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import add from '@icons/add.svg';
import { Api } from '@app/providers/api-service/api';
import { hasLevel } from '@app/providers/roles';
import { Session } from '@app/providers/api-service/session';
import { Loadable } from '@app/providers/loadable';
import { Screens, rememberedChoice, openedRecord } from '@app/providers/screens/screens';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { shownDay } from '@app/ui/shown-day';
import { searchRows } from '@app/ui/search-rows';
import { SANITARY_PATH } from '@app/pages/daily-work/task-screens';
import {
  PlaceState,
  placesByStateRoute,
  placesOf,
  placesByDayRoute,
} from '@app/pages/daily-work/place-states';
import { GeoCodedLocation, LocationGroup, PlaceParams } from '../places.records';

addIcons({ add });

const EMPTY_TEXTS: Record<PlaceState, string> = {
  Escalated: 'No escalated locations for this category',
  Active: 'No active Loactions for this category',
  Inactive: 'No Inactive Loactions for this category',
};

/** Lists the places of one kind, such as public toilets. */
@Component({
  selector: 'app-category-details',
  imports: [UI_COMPONENTS],
  templateUrl: './category-details.page.html',
})
export default class CategoryDetailsPage {
  private readonly api = inject(Api);
  private readonly screens = inject(Screens);
  private readonly session = inject(Session);

  private readonly openedCategory =
    openedRecord<'/app/tabs/tickets/Location-Monitoring/sanitary/CategoryDetails'>();
  protected readonly heading = computed(
    () => this.openedCategory()?.optn_nm || this.openedCategory()?.fnce_ctgry_nm || 'Locations',
  );
  protected readonly category = computed(() =>
    this.openedCategory()?.fnce_ctgry_id == null ? undefined : this.openedCategory(),
  );
  protected readonly report = computed(() => this.category()?.report);
  protected readonly back = computed(() =>
    this.report() ? `${SANITARY_PATH}/reports` : '/app/tabs/tickets',
  );
  protected readonly date = shownDay({ requestedDay: () => this.report()?.date });

  protected readonly search = rememberedChoice(() => '');
  protected readonly state = rememberedChoice<PlaceState>(() => 'Active');
  protected readonly stateLabels = computed(() => {
    const role = this.session.role();
    const escalated = (hasLevel('town', role) || hasLevel('district', role)) && { Escalated: 'Escalated' };
    return { ...escalated, Active: 'Active', Inactive: 'Inactive' } as Record<PlaceState, string>;
  });

  protected readonly places = new Loadable<readonly LocationGroup[]>([]);
  private readonly placesInState = computed(() =>
    placesOf(this.places.value()).filter(({ Status }) => Status?.trim() === this.state()),
  );
  protected readonly visiblePlaces = computed(() =>
    searchRows(this.placesInState(), this.search(), ({ wflw_id, fnce_nm, fst_nm }) => [
      wflw_id,
      fnce_nm,
      fst_nm,
    ]),
  );
  protected readonly emptyText = computed(() =>
    this.placesInState().length ? 'Nothing found' : EMPTY_TEXTS[this.state()],
  );

  private readonly rte = computed(() => {
    const { fnce_ctgry_id: kind, report } = this.category()!;
    return report
      ? placesByDayRoute(this.date(), kind, report.svm_id)
      : placesByStateRoute(this.state(), kind);
  });

  protected async load() {
    if (!this.category()) return;
    const report = this.report();
    const loading = this.api.load(this.places, this.rte());
    // Until the list is loaded, show the places from the previous screen.
    if (report?.date === this.date() && !this.places.value().length) this.places.value.set(report.places);
    await loading;
  }

  protected addticket() {
    const { report, ...fnce_ctgry } = this.category()!;
    return this.screens.open(`${SANITARY_PATH}/CreateTask`, { fnce_ctgry });
  }

  protected getDetails(place: GeoCodedLocation) {
    const kind = this.category()!.fnce_ctgry_id;
    const record: PlaceParams = { place, heading: this.heading(), kind, listRoute: this.rte() };
    return this.screens.open(`${SANITARY_PATH}/categoryRunDetails`, record);
  }
}
