import { Component, inject, output, signal } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Records } from '@app/providers/records/records';
import { Messages } from '@app/providers/messages';
import { DraftForm } from '@app/providers/forms/draft-form';
import { Loadable } from '@app/providers/loadable';
import { Arrival, SentRequest } from '@app/providers/records/sent-request';
import { sameValue } from '@app/providers/compare';
import { formatDate, localDay } from '@app/providers/days';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { onNewDay } from '@app/ui/shown-day';
import { UnavailableVisit } from '../field-visits.records';

const MARKED_DAYS_ROUTE = 'CmsnrVst/get-unavble-vst';

/** Returns the number of days, including `first` and `last`. */
const countDays = (first: string, last: string) => (Date.parse(last) - Date.parse(first)) / 864e5 + 1;

/** Whether the server has stored all days of a request; undefined if that is unclear. */
function areAllDaysMarked(
  days: readonly UnavailableVisit[],
  { body: { frm_dt, toDate, reason } }: SentRequest,
) {
  const datesWithReason = days
    .filter(({ dscn_tx }) => sameValue(dscn_tx, reason))
    .map(({ excptn_dt }) => formatDate(excptn_dt, 'server'));
  const marked = datesWithReason.filter((day) => frm_dt <= day && day <= toDate);
  const isUnclear = marked.length > 0 || datesWithReason.some((day) => !/^\d{4}-\d\d-\d\d$/.test(day));
  return new Set(marked).size === countDays(frm_dt, toDate) || (isUnclear ? undefined : false);
}

/** A form for marking days without visits, and the list of marked days. */
@Component({
  selector: 'app-absence',
  imports: [UI_COMPONENTS],
  templateUrl: './absence.component.html',
  styleUrl: './absence.component.css',
})
export class AbsenceComponent {
  private readonly api = inject(Api);
  private readonly messages = inject(Messages);
  private readonly records = inject(Records);

  readonly marked = output();

  /** The day that the form shows as both dates while they are empty. */
  protected readonly startDay = signal(localDay());
  /** Like `toDate`, empty until the user chooses a day or taps "Submit". From then on, the draft keeps both. */
  protected readonly fromDate = signal('');
  protected readonly toDate = signal('');
  protected readonly reason = signal('');
  readonly draftForm = new DraftForm(
    () => 'days of absence',
    { fromDate: this.fromDate, toDate: this.toDate, reason: this.reason },
    {
      draftOwner: 'user',
      arrivalCheck: () => ({
        run: (sent) => this.checkArrival(sent),
        // The check needs no ids. But without this, the app wouldn't ask before it marks the same days a second time.
        existingIds: async () => [],
      }),
    },
  );

  protected readonly markedDays = new Loadable<UnavailableVisit[]>([]);

  constructor() {
    this.load();
    onNewDay(
      () => this.startDay.set(localDay()),
      () => this.draftForm.hasUnsavedChanges(),
    );
  }

  load() {
    return this.api.load(this.markedDays, MARKED_DAYS_ROUTE);
  }

  protected adjustToDate() {
    this.keepShownDays();
    if (this.toDate() < this.fromDate()) this.toDate.set(this.fromDate());
  }

  protected validateDates(): boolean {
    this.keepShownDays();
    if (this.toDate() >= this.fromDate()) return true;
    this.toDate.set(localDay());
    this.messages.showAlert('Alert !', 'To Date cannot be less than From Date');
    return false;
  }

  protected async submit() {
    if (!this.validateDates()) return;
    const absence = { frm_dt: this.fromDate(), toDate: this.toDate(), reason: this.reason() };
    const sent = await this.records.add({
      sender: this.draftForm,
      parent: 'none',
      request: () => ['CmsnrVst/unavblesbmt', absence],
      done: 'Unavilable marked successfully',
      hasDismissButton: true,
      failed: 'The days could not be marked.',
      onUnconfirmed: () => this.load(),
    });
    if (sent) this.marked.emit();
  }

  private keepShownDays() {
    for (const date of [this.fromDate, this.toDate]) date.update((day) => day || this.startDay());
  }

  private async checkArrival(sent: SentRequest): Promise<Arrival> {
    const markedDays = await this.api.createFreshReader().list<UnavailableVisit>(MARKED_DAYS_ROUTE);
    return markedDays && areAllDaysMarked(markedDays, sent) && { data: undefined };
  }

  protected readonly localDay = localDay;
  protected readonly formatDate = formatDate;
}
