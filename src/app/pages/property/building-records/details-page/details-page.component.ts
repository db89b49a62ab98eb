import { Component, computed, inject, signal } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import downloadOutline from '@icons/download-outline.svg';
import { pointOf } from '@app/providers/position/point';
import { openedRecord } from '@app/providers/screens/screens';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { ImagePreviewComponent } from '@app/ui/image-preview/image-preview.component';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { Modals } from '@app/ui/page/modals';
import { noticesOf } from '../notices';

addIcons({ downloadOutline });

interface ConstructionPhoto {
  heading: string;
  url: string;
}

/** Shows a construction record: location, photos and notices. */
@Component({
  selector: 'app-details-page',
  imports: [UI_COMPONENTS],
  templateUrl: './details-page.component.html',
  styleUrl: './details-page.component.css',
})
export default class DetailsPageComponent {
  private readonly modals = inject(Modals);

  protected readonly record = openedRecord<'/app/tabs/tavrol/details'>();
  protected readonly point = computed(() => pointOf(this.record()));
  protected readonly notices = computed(() => noticesOf(this.record() ?? {}));
  protected readonly summaryRows = computed((): LabelRow[] => [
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
  protected readonly selectedTab = signal<'images' | 'notices'>('images');

  protected enlarge({ heading, url }: ConstructionPhoto) {
    return this.modals.open(ImagePreviewComponent, { heading, photos: [{ url }] });
  }
}
