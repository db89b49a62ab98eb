import { Component, inject, input } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import add from '@icons/add.svg';
import chevronForward from '@icons/chevron-forward.svg';
import { Api } from '@app/providers/api-service/api';
import { Loadable } from '@app/providers/loadable';
import { RecordFormComponent } from '@app/town/record-form/record-form.component';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Modals } from '@app/ui/page/modals';
import { AddRequestComponent, RequestSelection } from './add-request.component';
import { RequestKind, markAsClosed, createCloseRequestForm } from './request-kinds';
import { PropertyRequest } from './requests.records';

addIcons({ add, chevronForward });

/** Lists requests about properties that are taxed too low, or not at all. */
@Component({
  selector: 'app-property-requests',
  imports: [UI_COMPONENTS],
  template: `
    <app-page back="/app/tabs/tickets" [heading]="kind().title" (entered)="load()">
      <ion-button end aria-label="Add" (click)="add()">
        <ion-icon slot="icon-only" name="add" aria-hidden="true" />
      </ion-button>
      <app-load-state [loadable]="requests" empty="No requests yet">
        <button
          *appVirtualFor="let it of requests.value(); track 'asmnt_chnge_ky'; height: 150"
          type="button"
          class="app-row"
          (click)="open(it)"
        >
          <span class="head">
            <strong>{{ kind().nameOf(it) }}</strong>
            <app-status-badge [name]="it.undr_asmnt_sts_nm" />
          </span>
          <span>Owner - {{ it.ownr_nm }} / {{ it.ownr_ph }}</span>
          <span>Sachivalayam - {{ it.svm_nm }}</span>
          <span>Address - {{ it.adrs_tx }}</span>
          <span>Created On - {{ it.rqst_crte_dt }}</span>
        </button>
      </app-load-state>
    </app-page>
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class PropertyRequestsComponent {
  private readonly api = inject(Api);
  private readonly modals = inject(Modals);

  readonly kind = input.required<RequestKind>();
  protected readonly requests = new Loadable<PropertyRequest[]>([]);
  /** The user's last choices, as defaults for the next request. */
  private lastSelection: RequestSelection = {};

  protected load() {
    return this.api.load(this.requests, this.kind().listRoute);
  }

  protected async add() {
    const inputs = { kind: this.kind(), lastSelection: this.lastSelection };
    this.lastSelection =
      (await this.modals.open<AddRequestComponent, RequestSelection>(AddRequestComponent, inputs)) ??
      this.lastSelection;
    return this.load();
  }

  protected async open(request: PropertyRequest) {
    const closed = await this.modals.open(RecordFormComponent, {
      form: createCloseRequestForm(this.kind(), request),
    });
    // Show the request as closed at once: the reload might be slow or fail.
    if (closed)
      this.requests.value.update((all) => all.map((it) => (it === request ? markAsClosed(it) : it)));
    return this.load();
  }
}
