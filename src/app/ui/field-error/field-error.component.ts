import { Component, computed, effect, input } from '@angular/core';
import { ValidationError } from '@angular/forms/signals';

let nextId = 1;

/** Shows a field's first error once the user has left the field. */
@Component({
  selector: 'app-field-error',
  template: `
    @if (text(); as error) {
      <p class="app-error" role="alert" [id]="id">{{ error }}</p>
    }
  `,
  styles: `
    p {
      margin: 4px 0 0;
    }
  `,
})
export class FieldErrorComponent {
  readonly field = input.required<HTMLElement>();
  readonly errors = input.required<readonly ValidationError.WithOptionalFieldTree[]>();
  readonly touched = input.required<boolean>();

  protected readonly id = `error-${nextId++}`;
  protected readonly text = computed(() => this.touched() && this.errors()[0]?.message);

  constructor() {
    effect(() => {
      const [field, isWrong] = [this.field(), !!this.text()];
      field.toggleAttribute('aria-describedby', isWrong);
      if (isWrong) field.setAttribute('aria-describedby', this.id);
      // `aria-invalid` isn't allowed on buttons.
      if (field.matches('input, textarea')) field.ariaInvalid = String(isWrong);
    });
  }
}
