import { Component, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TicketRow } from '../app/town/tickets/tickets.records';
import { AttachedFileComponent } from '../app/ui/attached-file/attached-file.component';
import { ChartBoxComponent, ChartSeries } from '../app/ui/chart-box/chart-box.component';
import { Figure, FigureCardsComponent } from '../app/ui/figure-cards/figure-cards.component';
import { ImagePreviewComponent } from '../app/ui/image-preview/image-preview.component';
import { LabelRow, LabelRowsComponent } from '../app/ui/label-rows/label-rows.component';
import { AreaMapComponent } from '../app/ui/map/area-map.component';
import { DotComponent } from '../app/ui/map/dot.component';
import { LineComponent } from '../app/ui/map/line.component';
import { PointMapComponent } from '../app/ui/map/point-map.component';
import { ModalFrameComponent } from '../app/ui/modal-frame/modal-frame.component';
import { Modals } from '../app/ui/modal-frame/modals';
import { PagedDirective } from '../app/ui/paged-list/paged-list.component';
import { PhotoFieldComponent } from '../app/town/photos/photo-field.component';
import { Photos } from '../app/town/photos/photos';
import { DayPickerComponent } from '../app/ui/day-picker/day-picker.component';
import {
  SearchSelectComponent,
  SearchSelectManyComponent,
} from '../app/ui/search-select/search-select.component';
import { SheetComponent } from '../app/ui/sheet/sheet.component';
import { StatusBadgeComponent } from '../app/ui/status-badge/status-badge.component';
import { TextAreaComponent } from '../app/ui/text-area/text-area.component';
import { TicketRowComponent } from '../app/town/tickets/ticket-row.component';
import { WardSvmComponent } from '../app/town/ward-svm/ward-svm.component';

const STATUSES = ['In-Progress', 'Assigned', 'Closed', 'Re-opened', 'Escalated', 'Registered'];

@Component({
  selector: 'app-blocks-modal',
  imports: [IonItem, IonLabel, ModalFrameComponent, PagedDirective, StatusBadgeComponent],
  template: `
    <app-modal-frame heading="5,000 rows">
      <ion-item *appPaged="let row of rows; track 'id'; height: 72">
        <ion-label>
          <h2>#{{ row.id }}</h2>
          <p>Overflowing bin, Lake Road</p>
        </ion-label>
        <app-status-badge slot="end" [name]="row.status" />
      </ion-item>
    </app-modal-frame>
  `,
})
class LongListComponent {
  protected readonly rows = Array.from({ length: 5000 }, (_, i) => ({
    id: 70001 + i,
    status: STATUSES[i % 6],
  }));
}

/** Every block in its states. */
@Component({
  selector: 'app-blocks',
  imports: [
    AreaMapComponent,
    AttachedFileComponent,
    ChartBoxComponent,
    DotComponent,
    FigureCardsComponent,
    IonButton,
    IonContent,
    IonHeader,
    IonTitle,
    IonToolbar,
    LabelRowsComponent,
    PhotoFieldComponent,
    LineComponent,
    PointMapComponent,
    DayPickerComponent,
    SearchSelectComponent,
    SearchSelectManyComponent,
    SheetComponent,
    StatusBadgeComponent,
    TextAreaComponent,
    TicketRowComponent,
    WardSvmComponent,
  ],
  templateUrl: './blocks.page.html',
  styles: `
    .several {
      display: flex;
      flex-wrap: wrap;
      gap: 8px;
      padding: 0 16px;
    }
    .map {
      height: 240px;
    }
  `,
})
export class BlocksPage {
  protected readonly kinds = ['grievance', 'found', 'escalation'] as const;
  protected readonly ticket: TicketRow = {
    tckt_id: 240072,
    tckt_sts_nm: 'Escalated',
    tckt_ctgry_nm: 'Drains',
    tckt_sb_ctgry_nm: 'Drain Blocked',
    tckt_srce_nm: 'Field App',
    prty_nm: 'High',
    lng_dscn_tx: 'The drain has overflowed into three houses on గాంధీ వీధి.',
    tckt_dt: '22 Dec 2026, 08:14 am',
    atcht_url_tx: '/uploads/drain.svg',
    lat: 16.5,
    lng: 80.6,
    unviewed_ct: 1,
    sla_brcd_in: 1,
    escld_in: 1,
    lvl1_usr: 'Farid Khan',
  };
  protected readonly figures: Figure[] = [
    { label: 'Open Tickets', value: 38, tap: () => undefined, chosen: true },
    { label: 'Closed Tickets', value: 1176, tap: () => undefined },
    { label: 'పాత బస్తీ', value: '12500000', note: '(25.00%)', tone: 'danger' },
  ];
  protected readonly ring: ChartSeries[] = [
    { label: 'Status', values: [38, 176], colour: ['warning', 'success'] },
  ];
  protected readonly lines: ChartSeries[] = [
    { label: 'Assigned', values: [12, 15, 9], colour: 'secondary' },
    { label: 'Completed', values: [10, null, 9], colour: 'success' },
  ];
  protected readonly bars: ChartSeries[] = [
    { label: 'Demand', values: [125, null], colour: 'secondary' },
    { label: 'Collection', values: [null, 80], colour: 'success' },
  ];

  private readonly modals = inject(Modals);

  protected readonly statuses = STATUSES;
  protected readonly sheet = signal(false);
  protected readonly rows: LabelRow[] = [
    ['Category', 'Garbage'],
    ['Sachivalayam', 'పాత బస్తీ-2'],
    ['Father / Husband Name', 'Venkata Satyanarayana Murthy'],
    ['Age', null],
  ];

  protected readonly photos = new Photos({ limit: 5 });
  protected readonly onePhoto = new Photos({ limit: 1, inline: true });
  protected readonly place = { lat: 16.506, lng: 80.628 };
  protected readonly ward = [
    { lat: 16.5075, lng: 80.6262 },
    { lat: 16.5081, lng: 80.6301 },
    { lat: 16.5046, lng: 80.6298 },
  ];

  protected readonly wards = Array.from({ length: 4000 }, (_, i) => ({
    wrd_id: i + 1,
    wrd_nm: `Ward ${i + 1}, ${['Gandhi Nagar', 'పాత బస్తీ', 'Lake View', 'Station Road'][i % 4]}`,
  }));
  protected readonly ward1 = signal<(typeof this.wards)[number] | null>(null);
  protected readonly several = signal(this.wards.slice(1, 3));
  protected readonly day = signal('2026-12-05');

  protected openPhotos() {
    return this.modals.open(ImagePreviewComponent, {
      photos: ['garbage', 'drain', 'light', 'road', 'water'].map((name) => ({
        url: `/uploads/${name}.svg`,
        caption: `${name}, 12 Dec 2026 08:14`,
      })),
      start: 1,
    });
  }

  protected openList() {
    return this.modals.open(LongListComponent);
  }
}
