import { Component } from '@angular/core';
import { BLOCKS } from '@app/ui/blocks';

/** An empty page. Its heading stays in English: the translations have no "Grievances " with a space. */
@Component({
  selector: 'app-pelvane-grvnces',
  imports: [BLOCKS],
  template: `<app-page heading="Grievances " back="/app/tabs/tickets" />`,
})
export class PelvaneGrvncesComponent {}
