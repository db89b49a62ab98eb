import { Component } from '@angular/core';
import { BLOCKS } from '@app/ui/blocks';

/** The heading of the grievances, without any. The blank behind it keeps it in English: it is no key then. */
@Component({
  selector: 'app-pelvane-grvnces',
  imports: [BLOCKS],
  template: `<app-page heading="Grievances " back="/app/tabs/tickets" />`,
})
export class PelvaneGrvncesComponent {}
