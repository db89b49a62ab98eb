import { Component } from '@angular/core';
import { BLOCKS } from '@app/ui/blocks';

/** An empty page with the heading "Grievances ". The space keeps it in English: the translations lack that key. */
@Component({
  selector: 'app-pelvane-grvnces',
  imports: [BLOCKS],
  template: `<app-page heading="Grievances " back="/app/tabs/tickets" />`,
})
export class PelvaneGrvncesComponent {}
