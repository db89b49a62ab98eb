import { Component, computed, inject, input, signal } from '@angular/core';
import { Records } from '@app/providers/records/records';
import { sameId } from '@app/providers/same';
import { DraftForm } from '@app/providers/forms/draft-form';
import { SharedRecord } from '@app/providers/records/shared-record';
import { GateItem } from '@app/town/doors/doors';
import { describeValues } from '@app/town/record-form/shared-form';
import { BLOCKS } from '@app/ui/blocks';
import { Field, Values } from '@app/ui/fields/fields';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { Modals } from '@app/ui/page/modals';

const TAG: Field[] = [{ key: 'zelt_tag_nu', label: 'ZELT Tag Number', required: 'Enter the tag number' }];

/** A modal that assigns a ZELT tag to a door. */
@Component({
  selector: 'app-door-tag',
  imports: [BLOCKS],
  template: `
    <app-page heading="D2D Mapping" [draftForm]="draftForm">
      <app-label-rows [rows]="rows()" />
      <app-fields #fields [fields]="tag" [(values)]="typed" />
      <ion-button class="app-next" expand="block" (click)="upload(fields.complete())">Submit</ion-button>
    </app-page>
  `,
})
export class DoorTagComponent {
  private readonly modals = inject(Modals);
  private readonly records = inject(Records);

  readonly door = input.required<GateItem>();
  /** Route of the list that contains the door. */
  readonly list = input.required<string>();

  protected readonly tag = TAG;
  protected readonly rows = computed((): LabelRow[] => {
    const { svm_nm, tu_nm, gte_cd, cntct_nm, cntct_mble_nu } = this.door();
    return [
      ['Sachivalayam', svm_nm],
      ['Cluster', tu_nm],
      ['Door.Id', gte_cd],
      ['Name', cntct_nm],
      ['Contact', cntct_mble_nu],
    ];
  });
  private readonly shared: SharedRecord<GateItem> = {
    seenVersion: this.door,
    read: (reader) => reader.row<GateItem>(this.list(), ({ gte_id }) => sameId(gte_id, this.door().gte_id)),
    // The list says `zelt_tge_nu`, the request `zelt_tag_nu`.
    values: ({ zelt_tge_nu }) => ({ zelt_tag_nu: zelt_tge_nu }),
    describe: (keys, values) => describeValues({ fields: TAG }, {}, keys, values),
  };
  protected readonly typed = signal<Values>({});
  protected readonly draftForm = new DraftForm(
    () => `tag of door ${this.door().gte_id}`,
    { typed: this.typed },
    { shared: () => this.shared },
  );

  protected async upload(tag: Values | undefined) {
    if (!tag) return;
    const mapped = await this.records.change({
      sender: this.draftForm,
      record: this.shared,
      newValues: tag,
      request: (door, agreed) => ['/sachivalayams/zeltDoorMapping', { ...door, ...agreed }],
      onKeepTheirs: () => this.modals.close(),
      // If the tag doesn't exist, the server replies with an empty list.
      expectedReply: (data) => !Array.isArray(data) || data.length > 0,
      noReplyData: 'Tag Not Found',
      done: 'Door Mapped Successfully',
      failed: 'The tag could not be saved.',
      ms: 5000,
    });
    if (mapped) await this.modals.close(tag['zelt_tag_nu']);
  }
}
