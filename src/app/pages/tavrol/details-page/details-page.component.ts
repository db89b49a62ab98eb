import { Location } from '@angular/common';
import { Component, inject, signal } from '@angular/core';
import { IonBackButton } from '@ionic/angular/ion-back-button';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSegment } from '@ionic/angular/ion-segment';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { addIcons } from 'ionicons';
import { downloadOutline } from 'ionicons/icons';
import { pointOf } from '../../../providers/point';
import { EmptyStateComponent } from '../../../ui/empty-state/empty-state.component';
import { ImagePreviewComponent } from '../../../ui/image-preview/image-preview.component';
import { LabelRow, LabelRowsComponent } from '../../../ui/label-rows/label-rows.component';
import { AreaMapComponent } from '../../../ui/map/area-map.component';
import { DotComponent } from '../../../ui/map/dot.component';
import { Modals } from '../../../ui/modal-frame/modals';
import { StatusBadgeComponent } from '../../../ui/status-badge/status-badge.component';
import { noticesOf } from '../notices';
import { ConstructionRecord } from '../tavrol.records';

addIcons({ downloadOutline });

interface ConstructionPhoto {
  heading: string;
  url: string;
}

/** One construction: where it is, its photos and the notices that were served. The list hands it over. */
@Component({
  selector: 'app-details-page',
  imports: [
    AreaMapComponent,
    DotComponent,
    EmptyStateComponent,
    IonBackButton,
    IonButton,
    IonButtons,
    IonContent,
    IonHeader,
    IonIcon,
    IonSegment,
    IonSegmentButton,
    IonTitle,
    IonToolbar,
    LabelRowsComponent,
    StatusBadgeComponent,
  ],
  templateUrl: './details-page.component.html',
  styleUrl: './details-page.component.css',
})
export class DetailsPageComponent {
  private readonly modals = inject(Modals);
  private readonly state = inject(Location).getState() as { data?: ConstructionRecord } | null;

  protected readonly record = this.state?.data;
  protected readonly place = pointOf(this.record);
  protected readonly notices = this.record ? noticesOf(this.record) : [];
  protected readonly rows: LabelRow[] = [
    ['Name', this.record?.ownr_nm],
    ['Started Date', this.record?.strt_Dt],
    ['Nature of Construction', this.record?.cnstrctn_typ],
  ];
  protected readonly photos = [
    { heading: 'Image1', url: this.record?.img1_url },
    { heading: 'Image2', url: this.record?.img2_url },
  ].filter((photo): photo is ConstructionPhoto => !!photo.url);
  protected readonly segment = signal('images');

  protected enlarge({ heading, url }: ConstructionPhoto) {
    return this.modals.open(ImagePreviewComponent, { heading, photos: [{ url }] });
  }
}
