import { Component, booleanAttribute, inject, input, model } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import locationOutline from '@icons/location-outline.svg';
import { formatDate } from '@app/providers/days';
import { BLOCKS } from '@app/ui/blocks';
import { ImagePreviewComponent } from '@app/ui/image-preview/image-preview.component';
import { Modals } from '@app/ui/page/modals';
import { VisitPosition } from '../field-visits.records';
import { LocationSheetComponent } from '../location-sheet/location-sheet.component';
import { VisitDay } from '../visits-by-day';

addIcons({ locationOutline });

/** Lists field visits by day. A collapsed day only shows its latest visit. */
@Component({
  selector: 'app-visit-history',
  imports: [BLOCKS],
  templateUrl: './visit-history.component.html',
  styleUrl: './visit-history.component.css',
})
export class VisitHistoryComponent {
  private readonly modals = inject(Modals);

  readonly days = input.required<readonly VisitDay[]>();
  /** Whether all days are expanded and can't be collapsed. */
  readonly whole = input(false, { transform: booleanAttribute });

  readonly pin = input('Your Location');

  /** The expanded days, as `2026-12-24`. */
  readonly unfolded = model<readonly string[]>([]);

  protected readonly formatDate = formatDate;

  protected toggle(day: string) {
    this.unfolded.update((all) => (all.includes(day) ? all.filter((it) => it !== day) : [...all, day]));
  }

  protected enlarge(photos: string[]) {
    return this.modals.open(ImagePreviewComponent, { photos: photos.map((url) => ({ url })) });
  }

  protected locate(location: VisitPosition) {
    return this.modals.open(LocationSheetComponent, { position: location, pin: this.pin() });
  }
}
