import { Component, computed, inject, input, signal } from '@angular/core';
import { Records } from '@app/providers/records/records';
import { Messages } from '@app/providers/messages';
import { route } from '@app/providers/api-service/route';
import { LoadingOverlay } from '@app/providers/loading-overlay';
import { SharedRecord } from '@app/providers/records/shared-record';
import { DraftForm } from '@app/providers/forms/draft-form';
import { Loadable } from '@app/providers/loadable';
import { EscalationLevel, highestLevelOfSelectedUser } from '@app/town/escalation-levels';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { Modals } from '@app/ui/page/modals';
import type { PlaceState } from '@app/pages/daily-work/place-states';
import type { GeoCodedLocation } from '../places.records';

/** A modal that escalates the work at a place. Returns true if it succeeds. */
@Component({
  selector: 'app-escalate-task',
  imports: [UI_COMPONENTS],
  template: `
    <app-page heading="Escalate Task" closeLabel="Cancel" [draftForm]="draftForm">
      <ion-button end (click)="confirm()"><strong>Confirm</strong></ion-button>
      <app-label-rows [rows]="detailRows()" />
      <app-load-state [loadable]="users()" empty="Nobody to escalate to">
        <app-choice
          asRadioButtons
          label="Escalate to"
          [options]="users().value()"
          [value]="recipient()?.id ?? ''"
          (valueChange)="selectedLevel.set($event)"
        />
      </app-load-state>
      <ion-footer>
        <ion-button class="app-next" expand="block" (click)="submit()">submit</ion-button>
      </ion-footer>
    </app-page>
  `,
  styles: `
    app-choice {
      padding: 16px;
    }
  `,
})
export class EscalateTaskComponent {
  private readonly overlay = inject(LoadingOverlay);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);
  private readonly records = inject(Records);

  readonly place = input.required<GeoCodedLocation>();
  readonly sharedPlaceState = input.required<SharedRecord<PlaceState>>();
  readonly detailRows = input<readonly LabelRow[]>([]);
  readonly users = input.required<Loadable<EscalationLevel[]>>();

  /** The level that the user has chosen. Until then, level 1 is preselected. */
  protected readonly selectedLevel = signal<number | string>('');
  protected readonly draftForm = new DraftForm(
    () => `escalate task ${this.place().wflw_id}`,
    { level: this.selectedLevel },
    {
      draftOwner: 'user',
      sharedRecord: () => this.sharedPlaceState(),
      describe: () => [this.place().fnce_nm, this.recipient()?.name].filter(Boolean).join(', '),
    },
  );
  protected readonly recipient = computed(() => {
    const users = this.users().value();
    return this.selectedLevel()
      ? highestLevelOfSelectedUser(users, this.selectedLevel())
      : users.find(({ id }) => id === 1);
  });

  /** The button "Confirm" just closes the modal. Only "submit" escalates the task. */
  protected async confirm() {
    if (await this.modals.close(undefined, 'cancel'))
      this.messages.toast('The task was not escalated.', 3000, { outcome: 'failure' });
  }

  protected async submit() {
    const requiredList = {
      name: 'The person to escalate to',
      list: this.users(),
      findValue: this.recipient,
      mustBeFound: !!this.selectedLevel(),
    };
    if (!(await this.overlay.ensureLoaded(this.draftForm, requiredList))) return;
    const recipient = this.recipient();
    if (!recipient)
      return this.messages.toast('Please select whom to escalate to', 3000, { hasDismissButton: true });
    const { wflw_id } = this.place();
    const sent = await this.records.change({
      sender: this.draftForm,
      record: this.sharedPlaceState(),
      newValues: { state: 'Escalated', level: recipient.id },
      action: { heading: `Escalate it to ${recipient.name} anyway?`, confirmLabel: 'Escalate' },
      request: () => [route`wf/Escalations/task/${wflw_id}/${recipient.id}/${recipient.usr_id}`],
      done: `Escalated to ${recipient.name}`,
      hasDismissButton: true,
      failed: 'The task could not be escalated.',
    });
    if (sent) await this.modals.close(true);
  }
}
