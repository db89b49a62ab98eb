import { Component } from '@angular/core';
import { BLOCKS } from '@app/ui/blocks';

/** An empty page. The space after "Grievances" keeps the heading from being translated. */
@Component({
  selector: 'app-pelvane-grvnces',
  imports: [BLOCKS],
  template: `<app-page heading="Grievances " back="/app/tabs/tickets" />`,
})
export default class PelvaneGrvncesComponent {}
