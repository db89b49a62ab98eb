import { Component, computed, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { PopoverController } from '@ionic/angular/popover-controller';
import { PopoverPage } from '@app/pages/start/general/about/popover.page';
import { Loadable } from '@app/providers/loadable';
import { Point, distance } from '@app/providers/position/point';
import { TicketRow } from '@app/town/tickets/tickets.records';
import { AttachedFileComponent } from '@app/ui/attached-file/attached-file.component';
import { CardPartComponent } from '@app/ui/card-part/card-part.component';
import { ChartBoxComponent, ChartSeries } from '@app/ui/chart-box/chart-box.component';
import { EmptyStateComponent } from '@app/ui/empty-state/empty-state.component';
import { Figure, FigureCardsComponent } from '@app/ui/figure-cards/figure-cards.component';
import { FoldComponent } from '@app/ui/fold/fold.component';
import { ImagePreviewComponent } from '@app/ui/image-preview/image-preview.component';
import { LabelRow, LabelRowsComponent } from '@app/ui/label-rows/label-rows.component';
import { AreaMapComponent } from '@app/ui/map/area-map.component';
import { CircleComponent } from '@app/ui/map/circle.component';
import { DotComponent } from '@app/ui/map/dot.component';
import { LineComponent } from '@app/ui/map/line.component';
import { PinComponent } from '@app/ui/map/pin.component';
import { PlacePickerComponent } from '@app/ui/map/place-picker.component';
import { PointMapComponent } from '@app/ui/map/point-map.component';
import { PageComponent } from '@app/ui/page/page.component';
import { LoadStateComponent } from '@app/ui/load-state/load-state.component';
import { PasswordPairComponent } from '@app/ui/password-pair/password-pair.component';
import { TimelineComponent, TimelineEntry } from '@app/ui/timeline/timeline.component';
import { Modals } from '@app/ui/page/modals';
import { VirtualForDirective } from '@app/ui/virtual-list/virtual-list.component';
import { PhotoFieldComponent } from '@app/town/photos/photo-field.component';
import { PhotoUpload } from '@app/town/photos/photo-upload';
import { Photos } from '@app/town/photos/photos';
import { Stage } from '@app/town/stages/stages';
import { StagesComponent } from '@app/town/stages/stages.component';
import { PhotoStripComponent } from '@app/ui/photo-strip/photo-strip.component';
import { ClockComponent } from '@app/ui/clock/clock.component';
import { DayPickerComponent } from '@app/ui/day-picker/day-picker.component';
import {
  SearchSelectComponent,
  SearchSelectManyComponent,
} from '@app/ui/search-select/search-select.component';
import { SheetComponent } from '@app/ui/sheet/sheet.component';
import { StatusBadgeComponent } from '@app/ui/status-badge/status-badge.component';
import { TextAreaComponent } from '@app/ui/text-area/text-area.component';
import { TicketRowComponent } from '@app/town/tickets/ticket-row.component';
import { WardSvm } from '@app/town/ward-svm/ward-svm';
import { WardSvmComponent } from '@app/town/ward-svm/ward-svm.component';
import { AreaBlocksComponent } from './area-blocks.component';
import { DataBlocksComponent } from './data-blocks.component';
import { MapBlocksComponent } from './map-blocks.component';
import { RegisterBlocksComponent } from './register-blocks.component';
import { TicketBlocksComponent } from './ticket-blocks.component';

const STATUSES = ['In-Progress', 'Assigned', 'Closed', 'Re-opened', 'Escalated', 'Registered'];

@Component({
  selector: 'app-blocks-modal',
  imports: [PageComponent, VirtualForDirective, StatusBadgeComponent],
  template: `
    <app-page heading="5,000 rows">
      <button *appVirtualFor="let row of rows; track 'id'; height: 84" type="button" class="app-row">
        <span class="head">
          <strong>#{{ row.id }}</strong>
          <app-status-badge [name]="row.status" />
        </span>
        <small>Overflowing bin, Lake Road</small>
      </button>
    </app-page>
  `,
})
class LongListComponent {
  protected readonly rows = Array.from({ length: 5000 }, (_, i) => ({
    id: 70001 + i,
    status: STATUSES[i % 6],
  }));
}

/** Simulates slow uploads: some stop, some fail. */
const SLOW_UPLOAD: Pick<PhotoUpload, 'upload'> = {
  async upload(photo, onProgress) {
    const endless = new Promise<undefined>(() => undefined);
    if (photo.includes('water')) return endless;
    if (photo.includes('light')) return undefined;
    for (let percent = 0; percent <= 100; percent += 5) {
      onProgress(percent);
      await (percent === 60 && photo.includes('garbage')
        ? endless
        : new Promise((resolve) => setTimeout(resolve, 100)));
    }
    return photo;
  },
};

/** The gallery of building blocks. */
@Component({
  selector: 'app-blocks',
  imports: [
    AreaBlocksComponent,
    AreaMapComponent,
    AttachedFileComponent,
    CardPartComponent,
    DataBlocksComponent,
    MapBlocksComponent,
    RegisterBlocksComponent,
    TicketBlocksComponent,
    ChartBoxComponent,
    CircleComponent,
    ClockComponent,
    DotComponent,
    EmptyStateComponent,
    FigureCardsComponent,
    FoldComponent,
    IonButton,
    IonCard,
    IonContent,
    IonHeader,
    IonTitle,
    IonToolbar,
    LabelRowsComponent,
    LoadStateComponent,
    PasswordPairComponent,
    PhotoFieldComponent,
    PhotoStripComponent,
    LineComponent,
    PinComponent,
    PlacePickerComponent,
    PointMapComponent,
    DayPickerComponent,
    SearchSelectComponent,
    SearchSelectManyComponent,
    SheetComponent,
    StatusBadgeComponent,
    TextAreaComponent,
    StagesComponent,
    TicketRowComponent,
    TimelineComponent,
    WardSvmComponent,
  ],
  providers: [PopoverController, { provide: PhotoUpload, useValue: SLOW_UPLOAD }],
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
  protected readonly ticketKinds = ['grievance', 'found', 'escalation', 'service'] as const;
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
    { label: 'Open Tickets', value: 38, onTap: () => undefined, isSelected: true },
    { label: 'Closed Tickets', value: 1176, onTap: () => undefined },
    { label: 'పాత బస్తీ', value: '12500000', note: '(25.00%)', tone: 'danger' },
  ];
  protected readonly doughnutSeries: ChartSeries[] = [
    { label: 'Status', values: [38, 176], colour: ['warning', 'success'] },
  ];
  protected readonly lineSeries: ChartSeries[] = [
    { label: 'Assigned', values: [12, 15, 9], colour: 'secondary' },
    { label: 'Completed', values: [10, null, 9], colour: 'success' },
  ];
  protected readonly barSeries: ChartSeries[] = [
    { label: 'Demand', values: [125, null], colour: 'secondary' },
    { label: 'Collection', values: [null, 80], colour: 'success' },
  ];

  protected readonly outdatedData = new Loadable([1]);
  protected readonly emptyData = new Loadable([]);
  protected readonly failedData = new Loadable([]);
  protected readonly timelineEntries: TimelineEntry[] = [
    {
      items: [{ title: 'Status', oldValue: 'Assigned', newValue: 'In-Progress' }],
      position: 'Ward Sanitation Secretary',
      person: 'Lakshmi Devi',
      phone: '9000000011',
      date: '22 Dec 2026, 09:30 am',
    },
    {
      items: [{ title: 'Ticket Created', text: 'The drain has overflowed.' }, { file: '/uploads/drain.svg' }],
      person: 'సురేష్ బాబు',
      date: '22 Dec 2026, 08:14 am',
      hasLocation: true,
    },
  ];

  private readonly modals = inject(Modals);
  private readonly popovers = inject(PopoverController);

  protected readonly statuses = STATUSES;
  protected readonly isSheetOpen = signal(false);
  protected readonly rows: LabelRow[] = [
    ['Category', 'Garbage'],
    ['Sachivalayam', 'పాత బస్తీ-2'],
    ['Father / Husband Name', 'Venkata Satyanarayana Murthy'],
    ['Age', null],
  ];

  protected readonly wardAndSvm = new WardSvm();
  protected readonly photos = new Photos({ limit: 5 });
  protected readonly singlePhoto = new Photos({ limit: 1, sendsPhotosInline: true });
  protected readonly beforeAndAfterPhotos = new Photos({ savesLocation: true });
  protected readonly uploadingPhotos = new Photos({ limit: 5 });
  protected readonly recordPhotos = ['road', 'lost'].map((name) => ({
    url: `/uploads/${name}.svg`,
    caption: `12-12-2026 08:14 AM, ${name}`,
  }));
  protected readonly stages: Stage[] = [
    { name: 'Caught', isSaved: true },
    { name: 'Treated', isSaved: false },
    { name: 'Released', isSaved: false },
  ];
  protected readonly stage = signal(-1);
  protected readonly stagePhotos = new Photos({ limit: 1 });
  protected readonly workPlace = { lat: 16.506, lng: 80.628 };
  protected readonly ward = [
    { lat: 16.507, lng: 80.6272 },
    { lat: 16.5068, lng: 80.6297 },
    { lat: 16.5054, lng: 80.6293 },
    { lat: 16.5055, lng: 80.6274 },
  ];
  protected readonly walker = signal<Point>({ lat: 16.5064, lng: 80.6291 });
  protected readonly distanceText = computed(() => `${distance(this.workPlace, this.walker()).toFixed()} m`);
  protected readonly start = signal<Point>({ lat: 16.5062, lng: 80.6275 });
  protected readonly end = signal<Point>({ lat: 16.5056, lng: 80.6289 });
  protected readonly selectedPoint = signal<Point | undefined>(undefined);

  protected readonly wards = Array.from({ length: 4000 }, (_, i) => ({
    wrd_id: i + 1,
    wrd_nm: `Ward ${i + 1}, ${['Gandhi Nagar', 'పాత బస్తీ', 'Lake View', 'Station Road'][i % 4]}`,
  }));
  protected readonly selectedWard = signal<(typeof this.wards)[number] | null>(null);
  protected readonly selectedWards = signal(this.wards.slice(1, 3));
  protected readonly day = signal('2026-12-05');

  protected walk() {
    this.walker.update(({ lat, lng }) => ({ lat: lat - 0.0002, lng: lng - 0.0003 }));
  }

  constructor() {
    this.outdatedData.setData(undefined);
    this.emptyData.setData([]);
    this.failedData.setData(undefined);
    const taken = new Date(2026, 11, 12, 8, 14);
    const photos = ['road', 'lost', 'garbage', 'water', 'light'].map((name) => `/uploads/${name}.svg`);
    this.uploadingPhotos.setStoredPhotos(photos.slice(0, 2).map((url) => ({ url, taken })));
    this.uploadingPhotos.restore(photos.slice(2).map((image) => ({ image, taken })));
  }

  protected openPhotos() {
    return this.modals.open(ImagePreviewComponent, {
      photos: ['garbage', 'drain', 'lost', 'road', 'water'].map((name) => ({
        url: `/uploads/${name}.svg`,
        caption: `${name}, 12 Dec 2026 08:14`,
      })),
      startIndex: 1,
    });
  }

  protected async openPopover(event: Event) {
    (await this.popovers.create({ component: PopoverPage, event })).present();
  }

  protected openList() {
    return this.modals.open(LongListComponent);
  }
}
