import { Component, Injectable, computed, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonMenuButton } from '@ionic/angular/ion-menu-button';
import { IonSearchbar } from '@ionic/angular/ion-searchbar';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { format } from 'date-fns/format';
import { interval, map } from 'rxjs';
import { ApiService } from '../../../providers/api-service/api.service';
import { Ask } from '../../../providers/api-service/ask';
import { Loaded } from '../../../providers/loaded';
import { isAt, isRole } from '../../../providers/api-service/roles';
import { Session } from '../../../providers/api-service/session';
import { ChartBoxComponent, ChartSeries } from '../../../ui/chart-box/chart-box.component';
import { Figure, FigureCardsComponent } from '../../../ui/figure-cards/figure-cards.component';
import { LoadStateComponent } from '../../../ui/load-state/load-state.component';
import { SearchSelectComponent } from '../../../ui/search-select/search-select.component';
import { CategoryCardComponent } from '../category-card/category-card.component';
import { OptionScreens } from '../option-screens';
import { isPlantOperator, titleFor } from '../title';
import { WorkCategories } from '../work-categories';
import { DEPARTMENT_CARDS } from './department-cards';

interface Department {
  dprt_id: number;
  /** name */
  dprt_nm: string;
}

interface GrievanceCounts {
  /** received */
  rcvd: number;
  /** in progress */
  inprgrs: number;
  clsd: number;
}

const SANITATION = 1000003;

/** The categories of one department, for the user's own place: nothing chosen here counts elsewhere. */
@Injectable()
export class DepartmentCategories extends WorkCategories {
  readonly dept_id = signal(SANITATION);

  protected override readonly failed =
    'Failed to fetch categories Wise data. Please contact the administrator.';
  protected override department = () => this.dept_id();
  protected override figuresRoute = () => 'wf/workMontoring/fechdata';
}

/** A plainer start screen: the work of one department, and the grievances about sanitation. */
@Component({
  selector: 'app-tickets-dashbord',
  imports: [
    CategoryCardComponent,
    ChartBoxComponent,
    FigureCardsComponent,
    IonButtons,
    IonCard,
    IonContent,
    IonHeader,
    IonMenuButton,
    IonSearchbar,
    IonTitle,
    IonToolbar,
    LoadStateComponent,
    SearchSelectComponent,
  ],
  templateUrl: './tickets-dashbord.component.html',
  styleUrl: '../tickets-dashboard-two/tickets-dashboard-two.component.css',
  providers: [DepartmentCategories, { provide: WorkCategories, useExisting: DepartmentCategories }],
})
export class TicketsDashbordComponent {
  private readonly api = inject(ApiService);
  private readonly ask = inject(Ask);
  protected readonly categories = inject(DepartmentCategories);
  protected readonly screens = inject(OptionScreens);

  protected readonly user = inject(Session).user()!;
  protected readonly place = this.user.lctn ?? {};
  protected readonly showSvm = typeof this.place.svm_id === 'number';
  protected readonly Header = titleFor(this.user);
  protected readonly date = toSignal(
    interval(1000).pipe(map(() => format(new Date(), 'dd/MM/yyyy HH:mm:ss'))),
  );
  protected readonly canSearch = !isPlantOperator(this.user);
  protected readonly choosesDepartment =
    isRole('townCommissioner', this.user.roles) || isAt('state', this.user.roles);

  protected readonly cards = DEPARTMENT_CARDS;
  protected readonly departmentsLst = signal<Department[]>([]);
  protected readonly chosen = computed(
    () => this.departmentsLst().find(({ dprt_id }) => dprt_id === this.categories.dept_id()) ?? null,
  );

  protected readonly grvnc_crd = new Loaded<GrievanceCounts[]>([]);
  protected readonly figures = computed((): Figure[] => {
    const { rcvd, inprgrs, clsd } = this.grvnc_crd.value()[0] ?? {};
    return [
      { label: 'Total', value: rcvd },
      { label: 'Open', value: inprgrs },
      { label: 'Closed', value: clsd },
    ];
  });
  protected readonly ring = computed((): ChartSeries[] => {
    const [{ inprgrs, clsd }] = this.grvnc_crd.value();
    return [
      {
        label: 'Grievances',
        names: ['Open', 'Closed'],
        values: [inprgrs, clsd],
        colour: ['danger', 'success'],
      },
    ];
  });

  constructor() {
    this.getDepartmentsdata();
    this.getgrivences();
  }

  ionViewWillEnter() {
    return this.categories.get();
  }

  protected onDeptChange(id: number) {
    this.categories.dept_id.set(id);
    this.categories.choose();
  }

  private async getDepartmentsdata() {
    const departments = await this.ask.data(this.api.get<Department[]>('admin/app/dprtmntLst'), {
      failed: 'Failed to fetch departments list. Please contact the administrator.',
      refused: '',
      overlay: false,
    });
    if (departments) this.departmentsLst.set(departments);
  }

  private getgrivences() {
    const request = this.api.post<GrievanceCounts[]>('support/grievances/grvncCrd', {
      ulb_id: this.place.ulb_id,
      svm_id: this.place.svm_id,
      dprt_id: this.categories.dept_id(),
    });
    return this.ask.loadOld(this.grvnc_crd, request, { refused: '' });
  }
}
