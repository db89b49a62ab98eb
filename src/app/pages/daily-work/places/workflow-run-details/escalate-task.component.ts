import { Component, computed, inject, input, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Ask } from '@app/providers/api-service/ask';
import { Messages } from '@app/providers/messages';
import { route } from '@app/providers/api-service/route';
import { Cover } from '@app/providers/cover';
import { Entry } from '@app/providers/forms/entry';
import { Loaded } from '@app/providers/loaded';
import { EscalationLevel, escalationTo } from '@app/town/escalation-levels';
import { ChoiceComponent } from '@app/ui/fields/choice.component';
import { LabelRow, LabelRowsComponent } from '@app/ui/label-rows/label-rows.component';
import { LoadStateComponent } from '@app/ui/load-state/load-state.component';
import { Modals } from '@app/ui/page/modals';
import { PageComponent } from '@app/ui/page/page.component';
import { isAmong, placesIn } from '@app/pages/daily-work/place-states';
import { GeoCodedLocation, LocationGroup, PlaceOf } from '../places.records';

/** Hands a place's task to someone of a higher level. */
@Component({
  selector: 'app-escalate-task',
  imports: [ChoiceComponent, IonButton, IonFooter, LabelRowsComponent, LoadStateComponent, PageComponent],
  template: `
    <app-page heading="Escalate Task" close="Cancel" [entry]="entry">
      <ion-button end (click)="confirm()"><strong>Confirm</strong></ion-button>
      <app-label-rows [rows]="about()" />
      <app-load-state [loaded]="users()" empty="Nobody to escalate to">
        <app-choice few required label="Escalate to" [options]="users().value()" [(value)]="level" />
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
  private readonly ask = inject(Ask);
  private readonly cover = inject(Cover);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);

  readonly place = input.required<GeoCodedLocation>();
  /** The id of its kind. */
  readonly kind = input<PlaceOf['kind']>();
  /** What is known of the place. */
  readonly about = input<readonly LabelRow[]>([]);
  readonly users = input.required<Loaded<EscalationLevel[]>>();

  protected readonly level = signal<number | string>(1);
  /** Whether it was escalated already as this was sent. The server doesn't tell to whom. */
  private before?: boolean;
  protected readonly entry = new Entry(
    () => `escalate task ${this.place().wflw_id}`,
    { level: this.level },
    {
      look: () => ({
        find: async () => {
          const isEscalated = await this.isEscalated();
          return isEscalated ? (this.before === false ? { data: undefined } : undefined) : isEscalated;
        },
      }),
    },
  );
  private readonly to = computed(() => escalationTo(this.users().value(), this.level()));

  /** Only "submit" escalates. */
  protected async confirm() {
    if (await this.modals.close(undefined, 'cancel'))
      this.messages.toast('The task was not escalated.', 3000, { outcome: 'failure' });
  }

  protected async submit() {
    const to = this.to();
    if (!to) return this.messages.toast('Please select whom to escalate to', 3000);
    const rte = route`wf/Escalations/task/${this.place().wflw_id}/${to.id}/${to.usr_id}`;
    if (!this.entry.doubt()) this.before = await this.cover.before(() => this.isEscalated(), this.entry);
    const sent = await this.ask.send(rte, undefined, {
      from: this.entry,
      done: `Escalated to ${to.name}`,
      failed: 'The task could not be escalated.',
    });
    if (sent) await this.modals.close();
  }

  /** Undefined when that can't be read. */
  private async isEscalated(): Promise<boolean | undefined> {
    const kind = this.kind();
    if (!kind) return undefined;
    const groups = await this.ask.list<LocationGroup>(placesIn('Escalated', kind), { refused: '' });
    return groups && isAmong(groups, this.place());
  }
}
