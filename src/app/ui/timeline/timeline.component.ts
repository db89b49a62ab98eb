import { Component, computed, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@app/ui/icon';
import { addIcons } from '@app/providers/icons';
import briefcaseOutline from '@icons/briefcase-outline.svg';
import callOutline from '@icons/call-outline.svg';
import locationOutline from '@icons/location-outline.svg';
import personOutline from '@icons/person-outline.svg';
import { AttachedFileComponent, isPicture } from '../attached-file/attached-file.component';
import { VirtualForDirective } from '../virtual-list/virtual-list.component';

addIcons({ briefcaseOutline, callOutline, locationOutline, personOutline });

/** One part of an entry, such as a comment or a picture. */
export interface TimelineItem {
  title?: string;
  oldValue?: string;
  newValue?: string;
  /** an emoji after the title, such as 😐 */
  emoji?: string;
  text?: string;
  /** address of a picture or recording */
  file?: string;
  /** MIME type of the file */
  type?: string;
  textBelow?: string;
}

/** One event: what was done, by whom and when. */
export interface TimelineEntry {
  items: TimelineItem[];
  person?: string;
  position?: string;
  phone?: string;
  /** date and time, formatted */
  date?: string;
  /** adds the button "view location" */
  hasLocation?: boolean;
}

/** The history of a record, such as a ticket. */
@Component({
  selector: 'app-timeline',
  imports: [AttachedFileComponent, IonButton, IonIcon, VirtualForDirective],
  templateUrl: './timeline.component.html',
  styleUrl: './timeline.component.css',
})
export class TimelineComponent<Entry extends TimelineEntry> {
  readonly entries = input.required<readonly Entry[]>();
  /** Whether a tap on an entry with pictures emits `opened`. */
  readonly opensPictures = input(true);
  readonly opened = output<Entry>();
  readonly locationTapped = output<Entry>();

  /** Numbers the entries from the oldest, so that new entries above don't change the numbers. */
  protected readonly rows = computed(() =>
    this.entries().map((entry, i, { length }) => ({ entry, number: length - i })),
  );

  protected readonly canOpenPictures = ({ items }: Entry) =>
    this.opensPictures() && items.some(({ file, type }) => file && isPicture(type));
}
