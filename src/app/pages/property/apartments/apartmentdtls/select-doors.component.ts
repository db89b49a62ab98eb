import { Component, OnInit, computed, inject, input, signal } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Records } from '@app/providers/records/records';
import { sameId } from '@app/providers/compare';
import { Values } from '@app/providers/records/changes';
import { DraftForm } from '@app/providers/forms/draft-form';
import { SharedRecord } from '@app/providers/records/shared-record';
import { Loadable } from '@app/providers/loadable';
import { GateItem, apartmentDoorsRoute, clusterDoorsRoute } from '@app/town/doors/doors';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { searchRows } from '@app/ui/search-rows';
import { Modals } from '@app/ui/page/modals';
import { ApartmentItem } from '../apartments.records';
import { DoorComponent } from './door.component';

/** Modal for assigning doors to an apartment building. */
@Component({
  selector: 'app-select-doors',
  imports: [UI_COMPONENTS, DoorComponent],
  template: `
    <app-page heading="Select Doors" [draftForm]="draftForm">
      <ion-toolbar>
        <app-text-field type="search" label="Search Door" [(value)]="search" />
      </ion-toolbar>
      <app-load-state [loadable]="doors" [visibleRows]="visibleDoors()">
        <ion-checkbox
          *appVirtualFor="let door of visibleDoors(); track 'gte_id'; height: 101"
          justify="space-between"
          [checked]="allSelectedIds().includes(door.gte_id)"
          (ionChange)="selectDoor(door, $event.detail.checked)"
        >
          <app-door [door]="door" />
        </ion-checkbox>
      </app-load-state>
      <ion-footer>
        <ion-button expand="block" [disabled]="!selectedIds().length" (click)="addToApartment()"
          >Add to Apartment</ion-button
        >
      </ion-footer>
    </app-page>
  `,
  styles: `
    ion-checkbox {
      width: 100%;
      padding: 12px 16px;
      border-bottom: 1px solid var(--app-line);
      background: var(--app-paper);
    }
    ion-checkbox::part(label) {
      flex: 1;
      white-space: normal;
    }
  `,
})
export class SelectDoorsComponent implements OnInit {
  private readonly api = inject(Api);
  private readonly modals = inject(Modals);
  private readonly records = inject(Records);

  readonly apartment = input.required<ApartmentItem>();

  protected readonly search = signal('');
  protected readonly doors = new Loadable<GateItem[]>([]);
  protected readonly visibleDoors = computed(() =>
    searchRows(this.doors.value(), this.search(), (door) => [door.gte_cd, door.gte_dr_nu, door.cntct_nm]),
  );
  protected readonly allSelectedIds = signal<readonly number[]>([]);
  /** Ids of the selected doors that are still in the list. */
  protected readonly selectedIds = computed(() =>
    this.doors.value().flatMap(({ gte_id }) => (this.allSelectedIds().includes(gte_id) ? [gte_id] : [])),
  );
  private readonly newLinks = computed((): Values => {
    const { aprtmnt_id } = this.apartment();
    return Object.fromEntries(this.selectedIds().map((id) => [id, aprtmnt_id]));
  });
  /** Each door's building, which a colleague may change at the same time. */
  private readonly sharedBuildings: SharedRecord<Values> = {
    // The screen doesn't show that a door is in another building. So the app asks before it moves the door.
    seenVersion: () => ({}),
    reread: async (reader) => {
      const { aprtmnt_id, tu_id } = this.apartment();
      const [inCluster, inBuilding] = await Promise.all([
        reader.list<GateItem>(clusterDoorsRoute(tu_id), { fallback: this.doors.value() }),
        reader.list<GateItem>(apartmentDoorsRoute(aprtmnt_id), { fallback: [] }),
      ]);
      if (!inCluster || !inBuilding) return undefined;
      return Object.fromEntries([
        ...inCluster.map((it) => [it.gte_id, Number(it.aprtmnt_id) || '']),
        ...inBuilding.map(({ gte_id }) => [gte_id, aprtmnt_id]),
      ]);
    },
    values: (buildings) => buildings,
    describe: (ids, buildings) => {
      const doors = this.doors.value().filter(({ gte_id }) => ids.includes(`${gte_id}`));
      return doors
        .map((it) => `Door No. ${it.gte_dr_nu} ${this.describeLink(buildings[it.gte_id])}`)
        .join(', ');
    },
  };
  protected readonly draftForm = new DraftForm(
    () => `doors of apartment ${this.apartment().aprtmnt_id}`,
    { chosen: this.allSelectedIds },
    {
      sharedRecord: () => this.sharedBuildings,
      describe: () => this.sharedBuildings.describe(Object.keys(this.newLinks()), this.newLinks()),
    },
  );

  ngOnInit() {
    return this.api.load(this.doors, clusterDoorsRoute(this.apartment().tu_id));
  }

  protected selectDoor({ gte_id }: GateItem, isSelected: boolean) {
    this.allSelectedIds.update((ids) => [
      ...ids.filter((id) => id !== gte_id),
      ...(isSelected ? [gte_id] : []),
    ]);
  }

  private describeLink(aprtmnt_id: unknown) {
    if (!aprtmnt_id) return 'in no apartment';
    return sameId(aprtmnt_id, this.apartment().aprtmnt_id) ? 'in this apartment' : 'in another apartment';
  }

  protected async addToApartment() {
    const { aprtmnt_id } = this.apartment();
    const added = await this.records.change({
      sender: this.draftForm,
      record: this.sharedBuildings,
      newValues: this.newLinks(),
      request: (_, buildings) => [
        '/zelt/mapDoorsToApartments',
        { aprtmnt_id, doors: this.selectedIds().filter((id) => sameId(buildings[id], aprtmnt_id)) },
      ],
      onKeepTheirs: () => this.modals.close(),
      done: 'Doors Mapped Successfully',
      failed: 'The doors could not be added.',
      messageMs: 5000,
    });
    if (added) await this.modals.close();
  }
}
