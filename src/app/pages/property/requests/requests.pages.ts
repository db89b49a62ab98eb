import { Component } from '@angular/core';
import { PropertyRequestsComponent } from './property-requests.component';
import { UNASSESSED, UNDERASSESSED } from './request-kinds';

@Component({
  selector: 'page-un-assessed',
  imports: [PropertyRequestsComponent],
  template: '<app-property-requests [kind]="kind" />',
})
export class unAssessedPage {
  protected readonly kind = UNASSESSED;
}

@Component({
  selector: 'page-under-assessed',
  imports: [PropertyRequestsComponent],
  template: '<app-property-requests [kind]="kind" />',
})
export class underAssessedPage {
  protected readonly kind = UNDERASSESSED;
}
