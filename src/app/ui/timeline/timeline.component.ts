import { Component, computed, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@app/ui/icon';
import { addIcons } from '@app/providers/icons';
import briefcaseOutline from '@icons/briefcase-outline.svg';
import callOutline from '@icons/call-outline.svg';
import locationOutline from '@icons/location-outline.svg';
import personOutline from '@icons/person-outline.svg';
import { AttachedFileComponent, isPicture } from '../attached-file/attached-file.component';
import { PagedDirective } from '../paged-list/paged-list.component';

addIcons({ briefcaseOutline, callOutline, locationOutline, personOutline });

/** What an entry tells: a change, a comment, a picture or a recording. */
export interface TimelineItem {
  title?: string;
  /** value before and after a change */
  from?: string;
  to?: string;
  /** a sign at the end of their line */
  mood?: string;
  text?: string;
  /** address of a picture or a recording, and its type */
  file?: string;
  type?: string;
  /** a text that stands below that */
  below?: string;
}

/** One thing that was done: what, by whom, when. */
export interface TimelineEntry {
  items: TimelineItem[];
  person?: string;
  /** the position that acted; shown with its person and their phone number */
  position?: string;
  phone?: string;
  /** ready to be shown */
  date?: string;
  /** whether it is known where */
  hasPlace?: boolean;
}

/** What happened, one entry after the other. */
@Component({
  selector: 'app-timeline',
  imports: [AttachedFileComponent, IonButton, IonIcon, PagedDirective],
  templateUrl: './timeline.component.html',
  styleUrl: './timeline.component.css',
})
export class TimelineComponent<Entry extends TimelineEntry> {
  readonly entries = input.required<readonly Entry[]>();
  /** Whether entries with pictures can be opened. */
  readonly opens = input(true);
  /** One was tapped. */
  readonly opened = output<Entry>();
  readonly located = output<Entry>();

  /** Later ones come in front: counted from the end, each keeps its number. */
  protected readonly rows = computed(() =>
    this.entries().map((entry, i, { length }) => ({ entry, number: length - i })),
  );

  protected readonly hasPicture = ({ items }: Entry) =>
    this.opens() && items.some(({ file, type }) => file && isPicture(type));
}
