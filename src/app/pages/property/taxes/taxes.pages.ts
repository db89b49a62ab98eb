import { Component, input } from '@angular/core';
import { TaxDashboardComponent } from './tax-dashboard.component';

@Component({
  selector: 'app-municipal-taxes',
  imports: [TaxDashboardComponent],
  template: '<app-tax-dashboard level="svm" [id]="id()" />',
})
export class MunicipalTaxesComponent {
  readonly id = input<string>();
}

@Component({
  selector: 'app-ulb-mncpl-taxes',
  imports: [TaxDashboardComponent],
  template: '<app-tax-dashboard level="ulb" [id]="id()" />',
})
export class UlbMncplTaxesComponent {
  readonly id = input<string>();
}

@Component({
  selector: 'app-state-mncpl-taxes',
  imports: [TaxDashboardComponent],
  template: '<app-tax-dashboard level="state" />',
})
export class StateMncplTaxesComponent {}
