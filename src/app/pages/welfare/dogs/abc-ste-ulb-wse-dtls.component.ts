import { Component, computed, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { refresh } from 'ionicons/icons';
import { Ask } from '@app/providers/api-service/ask';
import { Session } from '@app/providers/api-service/session';
import { Loaded } from '@app/providers/loaded';
import { AreaColumn, AreaTableComponent } from '@app/ui/area-table/area-table.component';
import { DayPickerComponent } from '@app/ui/day-picker/day-picker.component';
import { localDay } from '@app/ui/days';
import { Figure, FigureCardsComponent } from '@app/ui/figure-cards/figure-cards.component';
import { PageComponent } from '@app/ui/page/page.component';
import { writtenSum } from '@app/ui/sums';
import { DogAreaRow, DogSterilizationCounts } from './dogs.records';

addIcons({ refresh });

/** What the server has written itself stays as it is. */
const written = (count?: number | string) => (typeof count === 'number' ? writtenSum(count, 3) : count || 0);

/** How many dogs were sterilized up to a day: by town, or by secretariat for those who work in one town. */
@Component({
  selector: 'app-abc-ste-ulb-wse-dtls',
  imports: [
    AreaTableComponent,
    DayPickerComponent,
    FigureCardsComponent,
    IonButton,
    IonCard,
    IonIcon,
    PageComponent,
  ],
  template: `
    <app-page menu heading="ABC & ARV Activities" [(search)]="search" (entered)="load()">
      <app-day-picker line [max]="today" [(value)]="day" (confirmed)="load()" />
      <ion-card>
        <h2 class="app-heading">
          ABC & ARV Activities
          <ion-button fill="clear" aria-label="Refresh" (click)="count()">
            <ion-icon slot="icon-only" name="refresh" aria-hidden="true" />
          </ion-button>
        </h2>
        <app-figure-cards [columns]="2" [figures]="figures()" />
      </ion-card>
      <app-area-table
        last
        [heading]="town ? '' : 'ULB-wise ABC'"
        [columns]="columns"
        [of]="areas"
        [rows]="areas.value()"
        [search]="search()"
      />
    </app-page>
  `,
  styles: `
    h2 {
      display: flex;
      align-items: center;
      justify-content: space-between;
      margin-top: 0;
    }
  `,
})
export class ABCSteUlbWseDtlsComponent {
  private readonly ask = inject(Ask);
  private readonly workplace = inject(Session).workplace() ?? {};

  protected readonly today = localDay();
  protected readonly day = signal(this.today);
  protected readonly search = signal('');
  protected readonly town = this.workplace.ulb_id;

  private readonly counts = new Loaded<DogSterilizationCounts[]>([]);
  protected readonly areas = new Loaded<DogAreaRow[]>([]);

  protected readonly figures = computed((): Figure[] => {
    const its = this.counts.value().at(0) ?? {};
    return [
      {
        label: 'To be Sterilized and Vaccinated as per Survey',
        value: written(its.strlzd_vcnated),
      },
      { label: 'Sterilized and Vaccinated', value: written(its.no_strlzd_vcnated) },
      { label: 'To be Sterilized and Vaccinated', value: written(its.strilized) },
      { label: '% of Sterilization and Vaccination', value: written(its.per) },
    ];
  });
  protected readonly columns: AreaColumn<DogAreaRow>[] = [
    this.town ? ['Sachivalayam', 'svm_nm'] : ['ULB', 'ulb_nm'],
    ['Sterilized', 'strlzd_vcnated'],
    ['To be Sterilized', 'to_be_sterilized'],
    ['Total', 'trgt_cnt'],
  ];

  protected load() {
    this.count();
    const post = { ulb_id: this.town || null, svm_id: this.workplace.svm_id || null, frmDate: this.day() };
    return this.ask.load(this.areas, 'anmlbrth/getulbwisedata', { post, ms: 4000 });
  }

  protected count() {
    const { dstrt_id: distct_id, ulb_id, svm_id } = this.workplace;
    const post = { distct_id, ulb_id, svm_id, frmDate: this.day() };
    return this.ask.load(this.counts, 'anmlbrth/getcrdsdta', { post, refused: '' });
  }
}
