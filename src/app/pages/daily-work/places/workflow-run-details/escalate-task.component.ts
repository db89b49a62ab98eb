import { Component, computed, inject, input, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Ask } from '@app/providers/api-service/ask';
import { Messages } from '@app/providers/api-service/messages';
import { route } from '@app/providers/api-service/route';
import { Entry } from '@app/providers/entry';
import { Loaded } from '@app/providers/loaded';
import { EscalationLevel, escalationTo } from '@app/town/escalation-pick/escalation-levels';
import { ChoiceComponent } from '@app/ui/fields/choice.component';
import { LabelRow, LabelRowsComponent } from '@app/ui/label-rows/label-rows.component';
import { LoadStateComponent } from '@app/ui/load-state/load-state.component';
import { Modals } from '@app/ui/page/modals';
import { PageComponent } from '@app/ui/page/page.component';

/** Hands a place's task to someone of a higher level. */
@Component({
  selector: 'app-escalate-task',
  imports: [ChoiceComponent, IonButton, IonFooter, LabelRowsComponent, LoadStateComponent, PageComponent],
  template: `
    <app-page heading="Escalate Task" close="Cancel" [entry]="entry">
      <ion-button end (click)="confirm()"><strong>Confirm</strong></ion-button>
      <app-label-rows [rows]="about()" />
      <app-load-state [of]="users()" empty="Nobody to escalate to">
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
  private readonly messages = inject(Messages);
  private readonly modals = inject(Modals);

  readonly wflw_id = input.required<number>();
  /** What is known of the place. */
  readonly about = input<readonly LabelRow[]>([]);
  readonly users = input.required<Loaded<EscalationLevel[]>>();

  protected readonly level = signal<number | string>(1);
  protected readonly entry = new Entry(() => `escalate task ${this.wflw_id()}`, { level: this.level });
  private readonly to = computed(() => escalationTo(this.users().value(), this.level()));

  /** Only "submit" escalates. */
  protected async confirm() {
    if (await this.modals.close(undefined, 'cancel'))
      this.messages.toast('The task was not escalated.', 3000, { outcome: 'failure' });
  }

  protected async submit() {
    const to = this.to();
    if (!to) return this.messages.toast('Please select whom to escalate to', 3000);
    const rte = route`wf/Escalations/task/${this.wflw_id()}/${to.id}/${to.usr_id}`;
    const sent = await this.ask.send(rte, undefined, {
      method: 'GET',
      from: this.entry,
      done: `Escalated to ${to.name}`,
      failed: 'The task could not be escalated.',
    });
    if (sent) await this.modals.close();
  }
}
