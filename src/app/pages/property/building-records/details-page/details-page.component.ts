import { Component, computed, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@app/ui/icon';
import { addIcons } from '@app/providers/icons';
import downloadOutline from '@icons/download-outline.svg';
import { pointOf } from '@app/providers/position/point';
import { opened } from '@app/providers/screens/screens';
import { EmptyStateComponent } from '@app/ui/empty-state/empty-state.component';
import { ImagePreviewComponent } from '@app/ui/image-preview/image-preview.component';
import { PhotoDirective } from '@app/ui/image-preview/photo.directive';
import { LabelRow, LabelRowsComponent } from '@app/ui/label-rows/label-rows.component';
import { AreaMapComponent } from '@app/ui/map/area-map.component';
import { DotComponent } from '@app/ui/map/dot.component';
import { Modals } from '@app/ui/page/modals';
import { PageComponent } from '@app/ui/page/page.component';
import { SegmentsComponent } from '@app/ui/segments/segments.component';
import { StatusBadgeComponent } from '@app/ui/status-badge/status-badge.component';
import { noticesOf } from '../notices';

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
    IonButton,
    IonIcon,
    LabelRowsComponent,
    PageComponent,
    PhotoDirective,
    SegmentsComponent,
    StatusBadgeComponent,
  ],
  templateUrl: './details-page.component.html',
  styleUrl: './details-page.component.css',
})
export class DetailsPageComponent {
  private readonly modals = inject(Modals);

  protected readonly record = opened<'/app/tabs/tavrol/details'>();
  protected readonly place = computed(() => pointOf(this.record()));
  protected readonly notices = computed(() => noticesOf(this.record() ?? {}));
  protected readonly rows = computed((): LabelRow[] => [
    ['Name', this.record()?.ownr_nm],
    ['Started Date', this.record()?.strt_Dt],
    ['Nature of Construction', this.record()?.cnstrctn_typ],
  ]);
  protected readonly photos = computed(() =>
    [
      { heading: 'Image1', url: this.record()?.img1_url },
      { heading: 'Image2', url: this.record()?.img2_url },
    ].filter((photo): photo is ConstructionPhoto => !!photo.url),
  );
  protected readonly segment = signal<'images' | 'notices'>('images');

  protected enlarge({ heading, url }: ConstructionPhoto) {
    return this.modals.open(ImagePreviewComponent, { heading, photos: [{ url }] });
  }
}
