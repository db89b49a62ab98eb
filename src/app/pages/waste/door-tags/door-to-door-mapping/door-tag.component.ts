import { Component, computed, inject, input, signal } from '@angular/core';
import { Records } from '@app/providers/records/records';
import { sameId } from '@app/providers/compare';
import { DraftForm } from '@app/providers/forms/draft-form';
import { SharedRecord } from '@app/providers/records/shared-record';
import { GateItem } from '@app/town/doors/doors';
import { describeValues } from '@app/town/record-form/shared-form';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Field, Values } from '@app/ui/fields/fields';
import { LabelRow } from '@app/ui/label-rows/label-rows.component';
import { Modals } from '@app/ui/page/modals';

const TAG_FIELDS: Field[] = [
  { key: 'zelt_tag_nu', label: 'ZELT Tag Number', required: 'Enter the tag number' },
];

/** A modal that assigns a ZELT tag to a door. */
@Component({
  selector: 'app-door-tag',
  imports: [UI_COMPONENTS],
  template: `
    <app-page heading="D2D Mapping" [draftForm]="draftForm">
      <app-label-rows [rows]="rows()" />
      <app-fields #fields [fields]="tagFields" [(values)]="formValues" />
      <ion-button class="app-next" expand="block" (click)="upload(fields.complete())">Submit</ion-button>
    </app-page>
  `,
})
export class DoorTagComponent {
  private readonly modals = inject(Modals);
  private readonly records = inject(Records);

  readonly door = input.required<GateItem>();
  /** Route of the list that contains the door. */
  readonly listRoute = input.required<string>();

  protected readonly tagFields = TAG_FIELDS;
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
  private readonly sharedDoor: SharedRecord<GateItem> = {
    seenVersion: this.door,
    reread: (reader) =>
      reader.row<GateItem>(this.listRoute(), ({ gte_id }) => sameId(gte_id, this.door().gte_id)),
    // The list says `zelt_tge_nu`, the request `zelt_tag_nu`.
    values: ({ zelt_tge_nu }) => ({ zelt_tag_nu: zelt_tge_nu }),
    describe: (keys, values) => describeValues({ fields: TAG_FIELDS }, {}, keys, values),
  };
  protected readonly formValues = signal<Values>({});
  protected readonly draftForm = new DraftForm(
    () => `tag of door ${this.door().gte_id}`,
    { typed: this.formValues },
    { sharedRecord: () => this.sharedDoor },
  );

  protected async upload(newValues: Values | undefined) {
    if (!newValues) return;
    const isSaved = await this.records.change({
      sender: this.draftForm,
      record: this.sharedDoor,
      newValues,
      request: (door, agreed) => ['/sachivalayams/zeltDoorMapping', { ...door, ...agreed }],
      onKeepTheirs: () => this.modals.close(),
      // If the tag doesn't exist, the server replies with an empty list.
      requiredReplyData: (data) => !Array.isArray(data) || data.length > 0,
      missingDataText: 'Tag Not Found',
      done: 'Door Mapped Successfully',
      failed: 'The tag could not be saved.',
      messageMs: 5000,
    });
    if (isSaved) await this.modals.close(newValues['zelt_tag_nu']);
  }
}
