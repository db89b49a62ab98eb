import { Component, OnInit, computed, inject, input, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { Ask } from '@app/providers/api-service/ask';
import { sameId } from '@app/providers/same';
import { Colleagues } from '@app/providers/forms/colleagues';
import { Entry } from '@app/providers/forms/entry';
import { Loaded } from '@app/providers/loaded';
import { GateItem, doorsOfApartment, doorsOfCluster } from '@app/town/doors/doors';
import { LoadStateComponent } from '@app/ui/load-state/load-state.component';
import { matching } from '@app/ui/matching';
import { Modals } from '@app/ui/page/modals';
import { PageComponent } from '@app/ui/page/page.component';
import { PagedDirective } from '@app/ui/paged-list/paged-list.component';
import { ApartmentItem } from '../apartments.records';
import { DoorComponent } from './door.component';
import { TextFieldComponent } from '@app/ui/text-field/text-field.component';

/** Picks the doors of an apartment building among those of its cluster. */
@Component({
  selector: 'app-select-doors',
  imports: [
    DoorComponent,
    IonButton,
    IonCheckbox,
    IonFooter,
    TextFieldComponent,
    IonToolbar,
    LoadStateComponent,
    PageComponent,
    PagedDirective,
  ],
  template: `
    <app-page heading="Select Doors" [entry]="entry">
      <ion-toolbar>
        <app-text-field type="search" label="Search Door" [(value)]="search" />
      </ion-toolbar>
      <app-load-state [loaded]="doors" [shown]="shown()">
        <ion-checkbox
          *appPaged="let door of shown(); track 'gte_id'; height: 101"
          justify="space-between"
          [checked]="chosen().includes(door.gte_id)"
          (ionChange)="choose(door, $event.detail.checked)"
        >
          <app-door [door]="door" />
        </ion-checkbox>
      </app-load-state>
      <ion-footer>
        <ion-button expand="block" [disabled]="!picked().length" (click)="addToApartment()"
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
  private readonly ask = inject(Ask);
  private readonly colleagues = inject(Colleagues);
  private readonly modals = inject(Modals);

  readonly apartment = input.required<ApartmentItem>();

  protected readonly search = signal('');
  protected readonly doors = new Loaded<GateItem[]>([]);
  protected readonly shown = computed(() =>
    matching(this.doors.value(), this.search(), (door) => [door.gte_cd, door.gte_dr_nu, door.cntct_nm]),
  );
  /** Their ids. */
  protected readonly chosen = signal<readonly number[]>([]);
  /** The chosen doors in the list's order, without any that isn't there any more. */
  protected readonly picked = computed(() =>
    this.doors.value().flatMap(({ gte_id }) => (this.chosen().includes(gte_id) ? [gte_id] : [])),
  );
  protected readonly entry = new Entry(
    () => `doors of apartment ${this.apartment().aprtmnt_id}`,
    { chosen: this.chosen },
    {
      look: (looks) =>
        looks.forChange<GateItem[]>(doorsOfApartment(this.apartment().aprtmnt_id), (doors, { body }) =>
          body.doors.every((id: number) => doors?.some(({ gte_id }) => sameId(gte_id, id))),
        ),
    },
  );

  ngOnInit() {
    return this.ask.load(this.doors, doorsOfCluster(this.apartment().tu_id));
  }

  protected choose({ gte_id }: GateItem, chosen: boolean) {
    this.chosen.update((ids) => [...ids.filter((id) => id !== gte_id), ...(chosen ? [gte_id] : [])]);
  }

  /** Which of them a colleague has given to another building since they were listed, in words. */
  private async taken(ids: readonly number[]) {
    const now = await this.ask.list<GateItem>(doorsOfCluster(this.apartment().tu_id), { quiet: true });
    const own = this.apartment().aprtmnt_id;
    const isAsListed = ({ gte_id, aprtmnt_id }: GateItem) =>
      this.doors.value().some((it) => it.gte_id === gte_id && it.aprtmnt_id === aprtmnt_id);
    const taken = now
      ?.filter((it) => ids.includes(it.gte_id) && it.aprtmnt_id && it.aprtmnt_id !== own && !isAsListed(it))
      .map(({ gte_dr_nu }) => gte_dr_nu)
      .join(', ');
    return taken && `Another apartment has Door No. ${taken} by now.`;
  }

  protected async addToApartment() {
    const body = { aprtmnt_id: this.apartment().aprtmnt_id, doors: this.picked() };
    if (!(await this.colleagues.mayReplace(() => this.taken(body.doors), this.entry))) return;
    const added = await this.ask.send('/zelt/mapDoorsToApartments', body, {
      from: this.entry,
      done: 'Doors Mapped Successfully',
      failed: 'The doors could not be added.',
      ms: 5000,
    });
    if (added) await this.modals.close();
  }
}
