import { Component, inject, output, signal } from '@angular/core';
import { Ask } from '@app/providers/api-service/ask';
import { Records } from '@app/providers/records/records';
import { Messages } from '@app/providers/messages';
import { Entry } from '@app/providers/forms/entry';
import { Loaded } from '@app/providers/loaded';
import { Found, Sent } from '@app/providers/records/sent';
import { sameValue } from '@app/providers/same';
import { localDay, writtenDay } from '@app/providers/days';
import { BLOCKS } from '@app/ui/blocks';
import { onNewDay } from '@app/ui/shown-day';
import { UnavailableVisit } from '../field-visits.records';

const MARKED = 'CmsnrVst/get-unavble-vst';

/** Returns the number of days, including `first` and `last`. */
const daysFrom = (first: string, last: string) => (Date.parse(last) - Date.parse(first)) / 864e5 + 1;

/** Whether the server has stored all days of a request; undefined if that is unclear. */
function areMarked(days: readonly UnavailableVisit[], { body: { frm_dt, toDate, reason } }: Sent) {
  const datesWithReason = days
    .filter(({ dscn_tx }) => sameValue(dscn_tx, reason))
    .map(({ excptn_dt }) => writtenDay(excptn_dt, 'server'));
  const marked = datesWithReason.filter((day) => frm_dt <= day && day <= toDate);
  const isUnclear = marked.length > 0 || datesWithReason.some((day) => !/^\d{4}-\d\d-\d\d$/.test(day));
  return new Set(marked).size === daysFrom(frm_dt, toDate) || (isUnclear ? undefined : false);
}

/** A form for marking days without visits, and the list of marked days. */
@Component({
  selector: 'app-absence',
  imports: [BLOCKS],
  templateUrl: './absence.component.html',
  styleUrl: './absence.component.css',
})
export class AbsenceComponent {
  private readonly ask = inject(Ask);
  private readonly messages = inject(Messages);
  private readonly records = inject(Records);

  readonly marked = output();

  protected readonly fromDate = signal(localDay());
  protected readonly toDate = signal(localDay());
  protected readonly reason = signal('');
  readonly entry = new Entry(
    () => 'days of absence',
    { fromDate: this.fromDate, toDate: this.toDate, reason: this.reason },
    { whose: 'user', finder: () => ({ find: (sent) => this.find(sent) }) },
  );

  protected readonly days = new Loaded<UnavailableVisit[]>([]);

  constructor() {
    this.load();
    onNewDay(
      () => this.entry.fill({ fromDate: localDay(), toDate: localDay() }),
      () => this.entry.unsaved(),
    );
  }

  load() {
    return this.ask.load(this.days, MARKED);
  }

  protected moveAlong() {
    if (this.toDate() < this.fromDate()) this.toDate.set(this.fromDate());
  }

  protected validateDates(): boolean {
    if (this.toDate() >= this.fromDate()) return true;
    this.toDate.set(localDay());
    this.messages.tell('Alert !', 'To Date cannot be less than From Date');
    return false;
  }

  protected async submit() {
    if (!this.validateDates()) return;
    const days = { frm_dt: this.fromDate(), toDate: this.toDate(), reason: this.reason() };
    const sent = await this.records.add({
      from: this.entry,
      under: 'nothing',
      request: () => ['CmsnrVst/unavblesbmt', days],
      done: 'Unavilable marked successfully',
      dismiss: true,
      failed: 'The days could not be marked.',
      unsure: () => this.load(),
    });
    if (sent) this.marked.emit();
  }

  private async find(sent: Sent): Promise<Found> {
    const days = await this.ask.look().list<UnavailableVisit>(MARKED);
    return days && areMarked(days, sent) && { data: undefined };
  }

  protected readonly localDay = localDay;
  protected readonly writtenDay = writtenDay;
}
