import { Component, computed, inject, signal } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { route } from '@app/providers/api-service/route';
import { isFlagSet } from '@app/providers/compare';
import { Loadable } from '@app/providers/loadable';
import { Screens, openedRecord } from '@app/providers/screens/screens';
import {
  CATEGORY_SEARCH_OPTIONS,
  TicketCategory,
  TicketSubCategory,
  TicketTopic,
} from '@app/town/tickets/tickets.records';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { MatchingGroup, searchRows, searchGroups } from '@app/ui/search-rows';
import { Modals } from '@app/ui/page/modals';
import { PlaceCategory, NewPlaceParams } from '@app/town/screen-params.records';

/** First step of creating a ticket: the user chooses its category. */
@Component({
  selector: 'app-select-category',
  imports: [UI_COMPONENTS],
  templateUrl: './select-category.component.html',
})
export default class SelectCategoryComponent {
  private readonly api = inject(Api);
  private readonly modals = inject(Modals);
  private readonly screens = inject(Screens);

  private readonly categoryParams = openedRecord<'/grievance/Category'>();
  private readonly public_in = computed(() => this.categoryParams()?.public_in ?? 1);
  protected readonly isInternal = computed(() => !this.public_in());
  protected readonly queryText = signal('');

  protected readonly categories = new Loadable<TicketCategory[]>([]);
  protected readonly visibleCategories = computed(() =>
    searchGroups(
      this.categories.value(),
      (category) => category.tckt_sb_ctgry,
      this.queryText(),
      CATEGORY_SEARCH_OPTIONS,
    ),
  );
  protected readonly rowHeight = 53;
  protected readonly groupHeightOf = ({ rows }: MatchingGroup<TicketCategory, TicketSubCategory>) =>
    (rows.length + 1) * this.rowHeight;
  /** Kinds of places of work, such as toilets. A tap opens the form for a new place. */
  protected readonly placeCategories = new Loadable<PlaceCategory[]>([]);
  protected readonly visiblePlaceCategories = computed(() =>
    searchRows(this.placeCategories.value(), this.queryText(), (it) => [it.fnce_ctgry_nm]),
  );

  protected load() {
    this.api.load(this.categories, route`open/getcatgry/${this.public_in()}`);
    if (this.isInternal() && this.placeCategories.state() !== 'ready')
      this.api.load(this.placeCategories, 'wf/fncs/ctgry', { quiet: true });
  }

  protected async open(ctgry: TicketCategory, sbCtgry: TicketSubCategory) {
    if (isFlagSet(sbCtgry.hndlr_in)) {
      const topic: TicketTopic = { ...sbCtgry, tckt_ctgry_id: ctgry.tckt_ctgry_id };
      return this.screens.open('/app/tabs/tickets/Location-Monitoring/Construction', topic);
    }
    const form = import('../create/create-grievance.page').then((m) => m.CreateGrievancePage);
    return this.modals.open(form, { ctgry, sbCtgry, public_in: this.public_in() });
  }

  protected addticket(fnce_ctgry: PlaceCategory) {
    const address = '/app/tabs/tickets/Location-Monitoring/sanitary/CreateTask';
    return this.screens.open(address, { fnce_ctgry } satisfies NewPlaceParams);
  }
}
