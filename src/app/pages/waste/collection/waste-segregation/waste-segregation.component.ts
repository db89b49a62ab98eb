import { Component, computed, inject, input, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { addCircle } from 'ionicons/icons';
import { Ask } from '@app/providers/api-service/ask';
import { isAt } from '@app/providers/api-service/roles';
import { Session } from '@app/providers/api-service/session';
import { SvmInUse } from '@app/providers/api-service/svm-in-use';
import { Loaded } from '@app/providers/loaded';
import { AreaColumn, AreaTableComponent } from '@app/ui/area-table/area-table.component';
import { Modals } from '@app/ui/page/modals';
import { PageComponent } from '@app/ui/page/page.component';
import { WasteSegregationEntry, WasteSegregationRow } from '../collection.records';
import { AddSegregationComponent } from './add-segregation.component';
import { Segregation } from './segregation';

addIcons({ addCircle });

/** Households whose waste was collected and segregated: by town, by secretariat, or day by day. */
@Component({
  selector: 'app-waste-segregation',
  imports: [AreaTableComponent, IonButton, IonIcon, PageComponent],
  template: `
    <app-page [heading]="heading()" back="/app/tabs/tickets" [up]="up()">
      @if (mayAdd()) {
        <ion-button
          end
          aria-label="Add"
          [disabled]="!rows.value().length && rows.state() !== 'ready'"
          (click)="add()"
        >
          <ion-icon slot="icon-only" name="add-circle" aria-hidden="true" />
        </ion-button>
      }
      <app-area-table
        number="S.No"
        out="Reset"
        [within]="line()"
        [columns]="columns()"
        [of]="rows"
        [rows]="rows.value()"
        [last]="kind() !== 'ulbs'"
        (opened)="show($event.ulb_id, $event.clctn_dt)"
        (back)="show()"
      />
    </app-page>
  `,
})
export class WasteSegregationComponent {
  private readonly ask = inject(Ask);
  private readonly modals = inject(Modals);
  private readonly session = inject(Session);
  private readonly svm = inject(SvmInUse);

  readonly of = input.required<Segregation>();

  private readonly ownUlb = this.session.record()?.clnts?.[0]?.ulb_id ?? 0;
  /** The town in view, by its name if it was opened here; without an id all towns are. */
  private readonly ulb = signal<{ id: number | ''; name?: string }>({ id: this.ownUlb });
  protected readonly kind = computed(() => this.of().rows(this.ulb().id, this.session.workplace()?.svm_id));

  protected readonly heading = computed(
    () => (this.of().townAs === 'heading' && this.ulb().name) || this.of().heading,
  );
  protected readonly line = computed(() => {
    const { name } = this.ulb();
    return name && this.of().townAs === 'line' ? `ULB : ${name}` : '';
  });
  /** From a town without a line of its own to all towns, for those who look after more than one. */
  protected readonly up = computed(() => {
    const hasMore = !this.ownUlb || isAt('state', this.session.role());
    return this.ulb().id && !this.line() && hasMore ? () => this.show() : undefined;
  });

  protected readonly rows = new Loaded<WasteSegregationRow[]>([]);
  protected readonly columns = computed((): AreaColumn<WasteSegregationRow>[] => {
    const [total, collected, segregated] = this.of().figures;
    return [
      [this.of().names[this.kind()], this.kind() === 'svms' ? 'svm_nm' : 'clctn_dt'],
      [total, 'tot_hshlds_ct'],
      [collected, 'clctd_hshlds_ct'],
      [segregated, 'sgrtd_hshlds_ct'],
    ];
  });

  protected readonly mayAdd = computed(() =>
    this.of().enteredBy.includes(Number(this.session.role()?.hrchy_id)),
  );
  private sent?: WasteSegregationEntry;

  ionViewWillEnter() {
    return this.load();
  }

  protected show(id: number | '' = '', name?: string) {
    this.ulb.set({ id, name });
    return this.load();
  }

  protected async add() {
    const before = this.of().again && this.sent;
    this.sent =
      (await this.modals.open<AddSegregationComponent, WasteSegregationEntry>(AddSegregationComponent, {
        of: this.of(),
        total: Number(this.rows.value()[0]?.tot_hshlds_ct) || 0,
        before,
      })) ?? this.sent;
    await this.load();
  }

  private load() {
    const [rte, post] = this.of().list(this.ulb().id, this.svm.id());
    return this.ask.load(this.rows, rte, { post });
  }
}
