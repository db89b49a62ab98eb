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

/** One part of an entry: a change, a comment, a picture or a sound recording. */
export interface TimelineItem {
  title?: string;
  /** for a change: the value before it, and the value after it */
  from?: string;
  to?: string;
  /** an emoji, such as 😐, to show after the title */
  mood?: string;
  text?: string;
  /** the address of a picture or a recording; `type` is its MIME type */
  file?: string;
  type?: string;
  below?: string;
}

/** One event: what was done, by whom and when. */
export interface TimelineEntry {
  items: TimelineItem[];
  person?: string;
  /** the position of the user who did it; if set, their phone number is shown, too */
  position?: string;
  phone?: string;
  /** the date and time, already formatted */
  date?: string;
  /** whether the location is known: adds the button "view location" */
  hasPlace?: boolean;
}

/** A history, such as that of a ticket: a list of events. */
@Component({
  selector: 'app-timeline',
  imports: [AttachedFileComponent, IonButton, IonIcon, PagedDirective],
  templateUrl: './timeline.component.html',
  styleUrl: './timeline.component.css',
})
export class TimelineComponent<Entry extends TimelineEntry> {
  readonly entries = input.required<readonly Entry[]>();
  /** Whether a tap on an entry with pictures emits `opened`. */
  readonly opens = input(true);
  /** Emits the tapped entry, so that the screen can show its pictures. */
  readonly opened = output<Entry>();
  readonly located = output<Entry>();

  /** Numbers the entries, the oldest one first. So an entry keeps its number when newer ones are added above it. */
  protected readonly rows = computed(() =>
    this.entries().map((entry, i, { length }) => ({ entry, number: length - i })),
  );

  protected readonly hasPicture = ({ items }: Entry) =>
    this.opens() && items.some(({ file, type }) => file && isPicture(type));
}
