import { Component } from '@angular/core';
import { BLOCKS } from '@app/ui/blocks';

/** An empty page. The space at the end of the heading keeps it in English: there is no translation for that text. */
@Component({
  selector: 'app-pelvane-grvnces',
  imports: [BLOCKS],
  template: `<app-page heading="Grievances " back="/app/tabs/tickets" />`,
})
export class PelvaneGrvncesComponent {}
