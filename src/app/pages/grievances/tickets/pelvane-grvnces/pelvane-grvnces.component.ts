import { Component } from '@angular/core';
import { UI_COMPONENTS } from '@app/ui/ui-components';

/** An empty page. The space after "Grievances" keeps the heading from being translated. */
@Component({
  selector: 'app-pelvane-grvnces',
  imports: [UI_COMPONENTS],
  template: `<app-page heading="Grievances " back="/app/tabs/tickets" />`,
})
export default class PelvaneGrvncesComponent {}
