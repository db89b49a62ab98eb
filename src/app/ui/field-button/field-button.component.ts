import { Component, input, output } from '@angular/core';
import { ValidationError } from '@angular/forms/signals';
import { IonIcon } from '@ionic/angular/ion-icon';

/** A field whose value is chosen elsewhere: looks like one to fill in, and opens the choice. */
@Component({
  selector: 'app-field-button',
  imports: [IonIcon],
  template: `
    @if (label()) {
      <span class="label" aria-hidden="true">
        {{ label() }}
        @if (required()) {
          <em>*</em>
        }
      </span>
    }
    <button
      type="button"
      aria-haspopup="dialog"
      [attr.aria-label]="label() + (required() ? ', required: ' : ': ') + (text() || placeholder())"
      [disabled]="disabled()"
      (click)="pressed.emit()"
    >
      <span class="text" [class.empty]="!text()">{{ text() || placeholder() }}</span>
      <ion-icon [name]="icon()" aria-hidden="true" />
    </button>
    @if (touched() && errors()[0]?.message; as error) {
      <p class="app-error" role="alert">{{ error }}</p>
    }
  `,
  styleUrl: './field-button.component.css',
})
export class FieldButtonComponent {
  readonly label = input('');
  readonly text = input<string | null>();
  readonly placeholder = input('');
  readonly icon = input.required<string>();
  readonly required = input(false);
  readonly disabled = input(false);
  readonly errors = input<readonly ValidationError.WithOptionalFieldTree[]>([]);
  readonly touched = input(false);
  readonly pressed = output();
}
