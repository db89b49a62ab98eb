import { Component, computed, inject, input, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonItem } from '@ionic/angular/ion-item';
import { IonSearchbar } from '@ionic/angular/ion-searchbar';
import { ApiService } from '../../../providers/api-service/api.service';
import { Ask } from '../../../providers/api-service/ask';
import { Loaded } from '../../../providers/loaded';
import { sameId } from '../../../providers/api-service/same-id';
import { GrievancesData } from '../../../town/tickets/grievances-data';
import { GrievanceFilter } from '../../../town/tickets/tickets.records';
import { DayPickerComponent } from '../../../ui/day-picker/day-picker.component';
import { localDay } from '../../../ui/days';
import { LoadStateComponent } from '../../../ui/load-state/load-state.component';
import { Matches, matchingGroups } from '../../../ui/matching';
import { ModalFrameComponent } from '../../../ui/modal-frame/modal-frame.component';
import { Modals } from '../../../ui/modal-frame/modals';
import { PagedDirective } from '../../../ui/paged-list/paged-list.component';
import { SearchSelectComponent } from '../../../ui/search-select/search-select.component';
import { TicketCategory, TicketSource, TicketSubCategory } from '../grievances.records';

type Ids = readonly (number | string)[];

/** Narrows a list of grievances to days, sub-categories and a source; hands back a `GrievanceFilter`. */
@Component({
  selector: 'app-grievance-filter',
  imports: [
    DayPickerComponent,
    IonButton,
    IonCheckbox,
    IonFooter,
    IonItem,
    IonSearchbar,
    LoadStateComponent,
    ModalFrameComponent,
    PagedDirective,
    SearchSelectComponent,
  ],
  templateUrl: './grievance-filter.page.html',
  styleUrl: './grievance-filter.page.css',
})
export class GrievanceFilterPage {
  private readonly api = inject(ApiService);
  private readonly ask = inject(Ask);
  private readonly data = inject(GrievancesData);
  private readonly modals = inject(Modals);

  /** The filter in use; its choices are marked again. */
  readonly excludedTracks = input<GrievanceFilter>();

  protected readonly from = signal(localDay(30));
  protected readonly to = signal(localDay());
  protected readonly search = signal('');
  protected readonly categories = new Loaded<TicketCategory[]>([]);
  protected readonly shown = computed(() =>
    matchingGroups(this.categories.value(), ({ tckt_sb_ctgry }) => tckt_sb_ctgry, this.search()),
  );
  protected readonly heightOf = ({ rows }: Matches<TicketCategory, TicketSubCategory>) =>
    53 * (rows.length + 1);
  protected readonly chosen = signal<Ids>([]);
  protected readonly sources = signal<TicketSource[]>([]);
  protected readonly source = signal<TicketSource | null>(null);

  protected readonly cleared: GrievanceFilter = {
    tckt_sb_ctgry_id: '',
    date1: null,
    date2: null,
    tckt_srce_id: '',
  };

  ionViewWillEnter() {
    this.loadCategories();
    if (!this.sources().length) this.loadSources();
  }

  private async loadCategories() {
    const rte = 'open/grievances/ticket/categories/sub-categories/1';
    await this.ask.loadOld(this.categories, this.data.getcategorys<TicketCategory[]>(rte));
    const before = this.excludedTracks()?.tckt_sb_ctgry_id || [];
    const ids = this.categories.value().flatMap((category) => this.idsOf(category));
    this.chosen.set(ids.filter((id) => before.some((it) => sameId(it, id))));
  }

  private async loadSources() {
    const rte = 'open/grievances/ticket/source';
    const sources = await this.ask.data(this.data.getcategorys<TicketSource[]>(rte), { overlay: false });
    this.sources.set(sources ?? []);
    const before = this.excludedTracks()?.tckt_srce_id;
    this.source.set(this.sources().find(({ tckt_srce_id }) => sameId(tckt_srce_id, before)) ?? null);
  }

  protected idsOf({ tckt_sb_ctgry }: TicketCategory): Ids {
    return (tckt_sb_ctgry ?? []).map(({ tckt_sb_ctgry_id }) => tckt_sb_ctgry_id);
  }

  /** Whether all of them are chosen. */
  protected has(ids: Ids) {
    return ids.length > 0 && ids.every((id) => this.chosen().includes(id));
  }

  /** Chooses all of them, or none when all were. */
  protected turn(ids: Ids) {
    const others = this.chosen().filter((id) => !ids.includes(id));
    const missing = ids.filter((id) => !this.chosen().includes(id));
    this.chosen.set(missing.length ? [...this.chosen(), ...missing] : others);
  }

  protected applyFilters() {
    if (this.from() > this.to()) return this.api.showToast('From date cannot be greater than To date', 2000);
    return this.close({
      tckt_sb_ctgry_id: [...this.chosen()],
      date1: this.from(),
      date2: this.to(),
      tckt_srce_id: this.source()?.tckt_srce_id ?? '',
    });
  }

  protected close(result: GrievanceFilter) {
    return this.modals.close(result);
  }
}
