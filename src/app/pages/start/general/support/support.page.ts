import { Component, inject } from '@angular/core';
import { Messages } from '@app/providers/messages';
import { UI_COMPONENTS } from '@app/ui/ui-components';
import { Field } from '@app/ui/fields/fields';
import { LogoFormComponent } from '../logo-form/logo-form.component';

/** A sample form for a message to the support team. It sends nothing. */
@Component({
  selector: 'app-support-page',
  imports: [UI_COMPONENTS, LogoFormComponent],
  template: `
    <app-page heading="Support" menu (entered)="showNotice()">
      <app-logo-form submitLabel="Submit" [fields]="fields" (submitted)="showNotice()" />
    </app-page>
  `,
})
export default class SupportPage {
  private readonly messages = inject(Messages);

  protected readonly fields: Field[] = [
    {
      key: 'message',
      label: 'Enter your support message below',
      kind: 'lines',
      lines: 6,
      required: 'Support message is required',
    },
  ];

  protected showNotice() {
    this.messages.toast('This does not actually send a support request.', 3000, { outcome: 'news' });
  }
}
