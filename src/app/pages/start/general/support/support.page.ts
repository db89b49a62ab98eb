import { Component, inject } from '@angular/core';
import { Messages } from '@app/providers/messages';
import { BLOCKS } from '@app/ui/blocks';
import { Field } from '@app/ui/fields/fields';
import { LocalFormComponent } from '../local-form/local-form.component';

/** A sample form for a message to the support team. It sends nothing. */
@Component({
  selector: 'app-support-page',
  imports: [BLOCKS, LocalFormComponent],
  template: `
    <app-page heading="Support" menu (entered)="showNotice()">
      <app-local-form submitLabel="Submit" [fields]="fields" (submitted)="showNotice()" />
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
