import { Component, inject, input, signal } from '@angular/core';
import type { LostReplies } from '@app/providers/records/lost-replies';
import { Records } from '@app/providers/records/records';
import { Messages } from '@app/providers/messages';
import { Entry } from '@app/providers/forms/entry';
import { sameValue } from '@app/providers/same';
import { Whereabouts } from '@app/providers/position/whereabouts';
import { BLOCKS } from '@app/ui/blocks';
import { Modals } from '@app/ui/page/modals';
import { WorkflowStage, WorkflowTask } from '@app/pages/daily-work/work.records';

/** A modal that adds the user's location to a task as a new place. */
@Component({
  selector: 'app-workflow-location',
  imports: [BLOCKS],
  template: `
    <app-page heading="Add New Location" [entry]="entry">
      <div class="app-form">
        <app-text-field
          above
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
  readonly list = input<string>();

  protected readonly locationNm = signal<string | undefined>(undefined);
  private readonly here = new Whereabouts('sending');
  protected readonly entry = new Entry(
    () => `new place of task ${this.wf()?.wflw_id}`,
    { locationNm: this.locationNm, here: this.here },
    { whose: 'user', finder: (lost) => this.finder(lost, this.list()) },
  );

  protected async addLoc() {
    if (!this.locationNm()?.trim()) return this.messages.toast('Enter the name of the location.', 3000);
    const at = await this.here.required('Please allow GPS to access your location', {
      ms: 3000,
      unfound: 'Not added: your location could not be found. Try again.',
    });
    if (at) {
      const { lat, lng } = at;
      const body = {
        lat,
        lng,
        location_pt: `POINT(${lng},${lat})`,
        loc: this.locationNm(),
        stgid: this.wf()?.wflw_id,
      };
      const added = await this.records.add({
        from: this.entry,
        under: 'nothing',
        request: () => ['wf/add/new-location/', body],
        failed: 'The location could not be added.',
      });
      if (!added) return;
    }
    await this.modals.close();
  }

  private finder(lost: LostReplies, rte?: string) {
    if (!rte) return undefined;
    return lost.forNew<WorkflowStage>(() => ({
      rte,
      idOf: ({ stge_id }) => stge_id,
      nameOf: ({ wflw_nm = '' }) => wflw_nm,
      isLike: ({ wflw_nm }, { body }) => sameValue(wflw_nm, body.loc),
    }));
  }
}
