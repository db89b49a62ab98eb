import { Component, computed, inject } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import add from '@icons/add.svg';
import { Api } from '@app/providers/api-service/api';
import { isAt } from '@app/providers/roles';
import { Session } from '@app/providers/api-service/session';
import { Loadable } from '@app/providers/loadable';
import { Screens, rememberedChoice, openedRecord } from '@app/providers/screens/screens';
import { BLOCKS } from '@app/ui/blocks';
import { shownDay } from '@app/ui/shown-day';
import { matching } from '@app/ui/matching';
import { SANITARY } from '@app/pages/daily-work/open-task';
import { PlaceState, placesIn, placesOf, placesOn } from '@app/pages/daily-work/place-states';
import { GeoCodedLocation, LocationGroup, PlaceOf } from '../places.records';

addIcons({ add });

const EMPTY: Record<PlaceState, string> = {
  Escalated: 'No escalated locations for this category',
  Active: 'No active Loactions for this category',
  Inactive: 'No Inactive Loactions for this category',
};

/** Lists the places of one kind, such as public toilets. */
@Component({
  selector: 'app-category-details',
  imports: [BLOCKS],
  templateUrl: './category-details.page.html',
})
export default class CategoryDetailsPage {
  private readonly api = inject(Api);
  private readonly screens = inject(Screens);
  private readonly session = inject(Session);

  private readonly opened = openedRecord<'/app/tabs/tickets/Location-Monitoring/sanitary/CategoryDetails'>();
  protected readonly heading = computed(
    () => this.opened()?.optn_nm || this.opened()?.fnce_ctgry_nm || 'Locations',
  );
  protected readonly category = computed(() =>
    this.opened()?.fnce_ctgry_id == null ? undefined : this.opened(),
  );
  protected readonly report = computed(() => this.category()?.report);
  protected readonly back = computed(() => (this.report() ? `${SANITARY}/reports` : '/app/tabs/tickets'));
  protected readonly date = shownDay({ openedFor: () => this.report()?.date });

  protected readonly search = rememberedChoice(() => '');
  protected readonly state = rememberedChoice<PlaceState>(() => 'Active');
  protected readonly states = computed(() => {
    const role = this.session.role();
    const escalated = (isAt('town', role) || isAt('district', role)) && { Escalated: 'Escalated' };
    return { ...escalated, Active: 'Active', Inactive: 'Inactive' } as Record<PlaceState, string>;
  });

  protected readonly places = new Loadable<readonly LocationGroup[]>([]);
  private readonly inState = computed(() =>
    placesOf(this.places.value()).filter(({ Status }) => Status?.trim() === this.state()),
  );
  protected readonly shown = computed(() =>
    matching(this.inState(), this.search(), ({ wflw_id, fnce_nm, fst_nm }) => [wflw_id, fnce_nm, fst_nm]),
  );
  protected readonly empty = computed(() => (this.inState().length ? 'Nothing found' : EMPTY[this.state()]));

  private readonly rte = computed(() => {
    const { fnce_ctgry_id: kind, report } = this.category()!;
    return report ? placesOn(this.date(), kind, report.svm_id) : placesIn(this.state(), kind);
  });

  protected async load() {
    if (!this.category()) return;
    const report = this.report();
    const loaded = this.api.load(this.places, this.rte());
    // Until the list is loaded, show the places from the previous screen.
    if (report?.date === this.date() && !this.places.value().length) this.places.value.set(report.places);
    await loaded;
  }

  protected addticket() {
    const { report, ...fnce_ctgry } = this.category()!;
    return this.screens.open(`${SANITARY}/CreateTask`, { fnce_ctgry });
  }

  protected getDetails(place: GeoCodedLocation) {
    const kind = this.category()!.fnce_ctgry_id;
    const record: PlaceOf = { place, heading: this.heading(), kind, listed: this.rte() };
    return this.screens.open(`${SANITARY}/categoryRunDetails`, record);
  }
}
