import { Component, inject, input, signal } from '@angular/core';
import type { ArrivalChecks } from '@app/providers/records/arrival-checks';
import { Records } from '@app/providers/records/records';
import { Messages } from '@app/providers/messages';
import { DraftForm } from '@app/providers/forms/draft-form';
import { sameValue } from '@app/providers/compare';
import { FormLocation } from '@app/providers/position/form-location';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Modals } from '@app/ui/page/modals';
import { WorkflowStage, WorkflowTask } from '@app/pages/daily-work/work.records';

/** A modal that adds the user's location to a task as a new place. */
@Component({
  selector: 'app-workflow-location',
  imports: [UI_COMPONENTS],
  template: `
    <app-page heading="Add New Location" [draftForm]="draftForm">
      <div class="app-form">
        <app-text-field
          labelAbove
          label="Enter Location Name"
          [value]="locationNm() ?? ''"
          (valueChange)="locationNm.set($event)"
        />
        <ion-button expand="block" (click)="addLoc()">Add</ion-button>
      </div>
    </app-page>
  `,
})
export class WorkflowLocationPage {
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);
  private readonly records = inject(Records);

  readonly wf = input<WorkflowTask>();
  /** Route of the task's places; undefined until the run has begun. */
  readonly placesRoute = input<string>();

  protected readonly locationNm = signal<string | undefined>(undefined);
  private readonly formLocation = new FormLocation('sending');
  protected readonly draftForm = new DraftForm(
    () => `new place of task ${this.wf()?.wflw_id}`,
    { locationNm: this.locationNm, here: this.formLocation },
    { draftOwner: 'user', arrivalCheck: (checks) => this.createArrivalCheck(checks, this.placesRoute()) },
  );

  protected async addLoc() {
    if (!this.locationNm()?.trim()) return this.messages.toast('Enter the name of the location.', 3000);
    const location = await this.formLocation.getRequired('Please allow GPS to access your location', {
      ms: 3000,
      notFoundText: 'Not added: your location could not be found. Try again.',
    });
    if (location) {
      const { lat, lng } = location;
      const body = {
        lat,
        lng,
        location_pt: `POINT(${lng},${lat})`,
        loc: this.locationNm(),
        stgid: this.wf()?.wflw_id,
      };
      const added = await this.records.add({
        sender: this.draftForm,
        parent: 'none',
        request: () => ['wf/add/new-location/', body],
        failed: 'The location could not be added.',
      });
      if (!added) return;
    }
    await this.modals.close();
  }

  private createArrivalCheck(arrivalChecks: ArrivalChecks, rte?: string) {
    if (!rte) return undefined;
    return arrivalChecks.forNewRecord<WorkflowStage>(() => ({
      rte,
      idOf: ({ stge_id }) => stge_id,
      nameOf: ({ wflw_nm = '' }) => wflw_nm,
      isSimilar: ({ wflw_nm }, { body }) => sameValue(wflw_nm, body.loc),
    }));
  }
}
