import { Component, computed, inject, input, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Ask } from '@app/providers/api-service/ask';
import { Messages } from '@app/providers/messages';
import { route } from '@app/providers/api-service/route';
import { Colleagues } from '@app/providers/forms/colleagues';
import { Entry } from '@app/providers/forms/entry';
import { Loaded } from '@app/providers/loaded';
import { EscalationLevel, escalationTo } from '@app/town/escalation-levels';
import { ChoiceComponent } from '@app/ui/fields/choice.component';
import { LabelRow, LabelRowsComponent } from '@app/ui/label-rows/label-rows.component';
import { LoadStateComponent } from '@app/ui/load-state/load-state.component';
import { Modals } from '@app/ui/page/modals';
import { PageComponent } from '@app/ui/page/page.component';
import { CLOSED, ESCALATED, PlaceState, stateNow } from '@app/pages/daily-work/place-states';
import { PlaceOf } from '../places.records';

/** Hands a place's task to someone of a higher level. Gives the state that the place is in then. */
@Component({
  selector: 'app-escalate-task',
  imports: [ChoiceComponent, IonButton, IonFooter, LabelRowsComponent, LoadStateComponent, PageComponent],
  template: `
    <app-page heading="Escalate Task" close="Cancel" [entry]="entry">
      <ion-button end (click)="confirm()"><strong>Confirm</strong></ion-button>
      <app-label-rows [rows]="about()" />
      <app-load-state [loaded]="users()" empty="Nobody to escalate to">
        <app-choice
          few
          label="Escalate to"
          [options]="users().value()"
          [value]="to()?.id ?? ''"
          (valueChange)="level.set($event)"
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
  private readonly ask = inject(Ask);
  private readonly colleagues = inject(Colleagues);
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);

  readonly of = input.required<PlaceOf>();
  /** Its state, as far as the user knows. */
  readonly state = input<PlaceState>();
  /** What is known of the place. */
  readonly about = input<readonly LabelRow[]>([]);
  readonly users = input.required<Loaded<EscalationLevel[]>>();

  /** What the user has chosen; until then it is the first one. */
  protected readonly level = signal<number | string>('');
  /** The place's state as this was sent. The server doesn't tell to whom it is escalated. */
  private before?: PlaceState;
  protected readonly entry = new Entry(
    () => `escalate task ${this.of().place.wflw_id}`,
    { level: this.level },
    {
      look: () => ({
        find: async () => {
          const now = await stateNow(this.ask, this.of());
          if (now !== 'Escalated') return now === undefined ? undefined : false;
          return this.before && this.before !== now ? { data: undefined } : undefined;
        },
      }),
    },
  );
  protected readonly to = computed(() => {
    const users = this.users().value();
    return this.level() ? escalationTo(users, this.level()) : users.find(({ id }) => id === 1);
  });

  /** Only "submit" escalates. */
  protected async confirm() {
    if (await this.modals.close(undefined, 'cancel'))
      this.messages.toast('The task was not escalated.', 3000, { outcome: 'failure' });
  }

  protected async submit() {
    const to = this.to();
    if (!to) return this.messages.toast('Please select whom to escalate to', 3000, { dismiss: true });
    const rte = route`wf/Escalations/task/${this.of().place.wflw_id}/${to.id}/${to.usr_id}`;
    const now = await this.colleagues.now(() => stateNow(this.ask, this.of()), this.entry);
    if (!now || !(await this.isStill(now, to.name))) return;
    if (!this.entry.doubt()) this.before = now;
    const sent = await this.ask.send(rte, undefined, {
      from: this.entry,
      done: `Escalated to ${to.name}`,
      dismiss: true,
      failed: 'The task could not be escalated.',
    });
    if (sent) await this.modals.close('Escalated');
  }

  /** Whether the place still waits for this: a colleague may have closed or escalated it meanwhile. */
  private async isStill(now: PlaceState, name: string): Promise<boolean> {
    if (now === 'Inactive') {
      this.messages.toast(CLOSED, 4000, { outcome: 'failure' });
      this.entry.close();
      await this.modals.close(now);
      return false;
    }
    if (now === 'Active' || now === this.state() || this.entry.doubt()) return true;
    const question = `Do you want to escalate it to ${name} all the same?`;
    return !!(await this.messages.confirm(ESCALATED, question, 'Escalate'));
  }
}
