import { Component, input } from '@angular/core';
import { ValidationError } from '@angular/forms/signals';

/** What is wrong with a field, once it was left. */
@Component({
  selector: 'app-field-error',
  template: `
    @if (touched() && errors()[0]?.message; as error) {
      <p class="app-error" role="alert">{{ error }}</p>
    }
  `,
  styles: `
    p {
      margin: 4px 0 0;
    }
  `,
})
export class FieldErrorComponent {
  readonly errors = input.required<readonly ValidationError.WithOptionalFieldTree[]>();
  readonly touched = input.required<boolean>();
}
