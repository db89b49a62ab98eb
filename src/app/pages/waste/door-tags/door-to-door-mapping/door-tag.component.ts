import { Component, computed, inject, input, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { Ask } from '@app/providers/api-service/ask';
import { Looks } from '@app/providers/api-service/looks';
import { sameId, sameValue } from '@app/providers/same';
import { Colleagues } from '@app/providers/forms/colleagues';
import { Entry } from '@app/providers/forms/entry';
import { GateItem } from '@app/town/doors/doors';
import { Field, Values } from '@app/ui/fields/fields';
import { FieldsComponent } from '@app/ui/fields/fields.component';
import { LabelRow, LabelRowsComponent } from '@app/ui/label-rows/label-rows.component';
import { Modals } from '@app/ui/page/modals';
import { PageComponent } from '@app/ui/page/page.component';

const TAG: Field[] = [{ key: 'zelt_tag_nu', label: 'ZELT Tag Number', required: 'Enter the tag number' }];

/** The list names the tag otherwise. */
const withTag = (door: GateItem) => ({ ...door, zelt_tag_nu: door.zelt_tge_nu });

/** Gives a door its tag. */
@Component({
  selector: 'app-door-tag',
  imports: [FieldsComponent, IonButton, LabelRowsComponent, PageComponent],
  template: `
    <app-page heading="D2D Mapping" [entry]="entry">
      <app-label-rows [rows]="rows()" />
      <app-fields #fields [fields]="tag" [(values)]="typed" />
      <ion-button class="app-next" expand="block" (click)="upload(fields.complete())">Submit</ion-button>
    </app-page>
  `,
})
export class DoorTagComponent {
  private readonly ask = inject(Ask);
  private readonly colleagues = inject(Colleagues);
  private readonly looks = inject(Looks);
  private readonly modals = inject(Modals);

  readonly door = input.required<GateItem>();
  /** Where it is listed. */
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
  protected readonly typed = signal<Values>({});
  protected readonly entry = new Entry(
    () => `tag of door ${this.door().gte_id}`,
    { typed: this.typed },
    { look: () => this.look(), record: () => withTag(this.door()) },
  );

  private readonly isIt = ({ gte_id }: GateItem) => sameId(gte_id, this.door().gte_id);

  private look() {
    return this.looks.forChange<GateItem[]>(this.list(), (doors, { body }) =>
      sameValue(doors?.find(this.isIt)?.zelt_tge_nu, body.zelt_tag_nu),
    );
  }

  /** The door as it is now, with its new tag: a colleague may have given it another one meanwhile. */
  private tagged(tag: Values) {
    return this.colleagues.overNow({
      entered: tag,
      read: async () => {
        const doors = await this.ask.list<GateItem>(this.list(), { quiet: true });
        const door = doors?.find(this.isIt);
        return doors && (door ? withTag(door) : null);
      },
      said: (_, { zelt_tag_nu }) => `${TAG[0].label}: ${zelt_tag_nu}`,
      from: this.entry,
      leave: () => this.modals.close(),
    });
  }

  protected async upload(tag: Values | undefined) {
    const door = tag && (await this.tagged(tag));
    if (!door) return;
    const mapped = await this.ask.send<object[]>('/sachivalayams/zeltDoorMapping', door, {
      from: this.entry,
      needs: 'length',
      missing: 'Tag Not Found',
      done: 'Door Mapped Successfully',
      failed: 'The tag could not be saved.',
      ms: 5000,
    });
    if (mapped) await this.modals.close();
  }
}
