import { Location } from '@angular/common';
import { Component, computed, inject, signal } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonItem } from '@ionic/angular/ion-item';
import { IonItemDivider } from '@ionic/angular/ion-item-divider';
import { IonItemGroup } from '@ionic/angular/ion-item-group';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonSearchbar } from '@ionic/angular/ion-searchbar';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { ApiService } from '../../../providers/api-service/api.service';
import { Ask } from '../../../providers/api-service/ask';
import { Loaded } from '../../../providers/loaded';
import { route } from '../../../providers/api-service/route';
import { isSet, sameId } from '../../../providers/api-service/same-id';
import { GrievancesData } from '../../../town/tickets/grievances-data';
import { BackButtonComponent } from '../../../ui/back-button/back-button.component';
import { EmptyStateComponent } from '../../../ui/empty-state/empty-state.component';
import { LoadStateComponent } from '../../../ui/load-state/load-state.component';
import { matching, matchingGroups } from '../../../ui/matching';
import { Modals } from '../../../ui/modal-frame/modals';
import { TicketCategory, TicketSubCategory, WorkCategory } from '../grievances.records';

/** The first step of raising a ticket: what it is about decides which form follows. */
@Component({
  selector: 'app-select-category',
  imports: [
    BackButtonComponent,
    EmptyStateComponent,
    IonButtons,
    IonContent,
    IonHeader,
    IonItem,
    IonItemDivider,
    IonItemGroup,
    IonLabel,
    IonSearchbar,
    IonTitle,
    IonToolbar,
    LoadStateComponent,
  ],
  templateUrl: './select-category.component.html',
})
export class SelectCategoryComponent {
  private readonly api = inject(ApiService);
  private readonly ask = inject(Ask);
  private readonly data = inject(GrievancesData);
  private readonly nav = inject(NavController);
  private readonly modals = inject(Modals);
  private readonly location = inject(Location);

  /** 1: citizens' grievances, 0: internal tickets */
  private readonly public_in = signal(1);
  protected readonly internal = computed(() => sameId(this.public_in(), 0));
  protected readonly queryText = signal('');

  protected readonly ctgryDtls = new Loaded<TicketCategory[]>([]);
  protected readonly shown = computed(() =>
    matchingGroups(this.ctgryDtls.value(), (category) => category.tckt_sb_ctgry, this.queryText()),
  );

  /** Work categories, for tickets about a place of work. */
  private readonly fnceCtgry = new Loaded<WorkCategory[]>([]);
  protected readonly others = computed(() => matching(this.fnceCtgry.value(), this.queryText()));
  protected readonly otherCount = computed(() => this.fnceCtgry.value().length);

  ionViewWillEnter() {
    const { public_in } = (this.location.getState() ?? {}) as { public_in?: number };
    if (public_in !== undefined) this.public_in.set(public_in);
    this.getcategorys();
    if (this.internal()) this.ask.loadOld(this.fnceCtgry, this.api.get('wf/fncs/ctgry'), { refused: '' });
  }

  protected getcategorys() {
    return this.ask.loadOld(
      this.ctgryDtls,
      this.data.getcategorys(route`open/getcatgry/${this.public_in()}`),
    );
  }

  protected open(ctgry: TicketCategory, sbCtgry: TicketSubCategory) {
    if (!isSet(sbCtgry.hndlr_in)) return this.presentCreate(ctgry, sbCtgry);
    const state = { val: sbCtgry, ctgry };
    return this.nav.navigateForward('app/tabs/tickets/Location-Monitoring/Construction', { state });
  }

  private async presentCreate(ctgry: TicketCategory, sbCtgry: TicketSubCategory) {
    const { CreateGrievancePage } = await import('../create/create-grievance.page');
    await this.modals.open(CreateGrievancePage, { ctgry, sbCtgry, public_in: this.public_in() });
  }

  protected addticket(fnce_ctgry: WorkCategory) {
    const state = { fnce_ctgry, ticket_in: 1 };
    return this.nav.navigateForward('app/tabs/tickets/Location-Monitoring/sanitary/CreateTask', { state });
  }
}
