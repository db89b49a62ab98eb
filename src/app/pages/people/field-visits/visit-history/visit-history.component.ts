import { Component, booleanAttribute, inject, input, model } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import locationOutline from '@icons/location-outline.svg';
import { formatDate } from '@app/providers/days';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { ImagePreviewComponent } from '@app/ui/image-preview/image-preview.component';
import { Modals } from '@app/ui/page/modals';
import { VisitLocation } from '../field-visits.records';
import { LocationSheetComponent } from '../location-sheet/location-sheet.component';
import { VisitDay } from '../visits-by-day';

addIcons({ locationOutline });

/** Lists field visits by day. A collapsed day only shows its latest visit. */
@Component({
  selector: 'app-visit-history',
  imports: [UI_COMPONENTS],
  templateUrl: './visit-history.component.html',
  styleUrl: './visit-history.component.css',
})
export class VisitHistoryComponent {
  private readonly modals = inject(Modals);

  readonly days = input.required<readonly VisitDay[]>();
  /** Whether all days are expanded and can't be collapsed. */
  readonly isAlwaysExpanded = input(false, { transform: booleanAttribute });

  readonly pinText = input('Your Location');

  /** The expanded days, as `2026-12-24`. */
  readonly expandedDays = model<readonly string[]>([]);

  protected readonly formatDate = formatDate;

  protected toggleDay(day: string) {
    this.expandedDays.update((all) => (all.includes(day) ? all.filter((it) => it !== day) : [...all, day]));
  }

  protected showPhotos(photos: string[]) {
    return this.modals.open(ImagePreviewComponent, { photos: photos.map((url) => ({ url })) });
  }

  protected showLocation(location: VisitLocation) {
    return this.modals.open(LocationSheetComponent, { location, pinText: this.pinText() });
  }
}
