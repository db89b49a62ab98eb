import { Component } from '@angular/core';
import { BLOCKS } from '@app/ui/blocks';

/** An empty page. Because of the space, its heading stays in English: only "Grievances" without it is translated. */
@Component({
  selector: 'app-pelvane-grvnces',
  imports: [BLOCKS],
  template: `<app-page heading="Grievances " back="/app/tabs/tickets" />`,
})
export class PelvaneGrvncesComponent {}
