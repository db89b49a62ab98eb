import { Component, ElementRef, input, output, viewChild } from '@angular/core';
import { ValidationError } from '@angular/forms/signals';
import { IonIcon } from '@app/ui/icon';
import { FieldErrorComponent } from '../field-error/field-error.component';

/** A button that looks like a form field and opens a modal or a sheet. */
@Component({
  selector: 'app-field-button',
  imports: [FieldErrorComponent, IonIcon],
  template: `
    @if (label()) {
      <span class="app-label" [class.required]="required()" aria-hidden="true">{{ label() }}</span>
    }
    <button
      #button
      type="button"
      aria-haspopup="dialog"
      [attr.aria-label]="
        (label() || placeholder()) + (required() ? ', required: ' : ': ') + (text() || placeholder())
      "
      (click)="tapped.emit()"
    >
      <span class="text" [class.empty]="!text()">{{ text() || placeholder() }}</span>
      <ion-icon [name]="icon()" aria-hidden="true" />
    </button>
    <app-field-error [field]="button" [errors]="errors()" [touched]="touched()" />
  `,
  styleUrl: './field-button.component.css',
})
export class FieldButtonComponent {
  readonly label = input('');
  readonly text = input<string | null>();
  readonly placeholder = input('');
  readonly icon = input.required<string>();
  readonly required = input(false);
  readonly errors = input<readonly ValidationError.WithOptionalFieldTree[]>([]);
  readonly touched = input(false);
  readonly tapped = output();

  private readonly button = viewChild.required<ElementRef<HTMLElement>>('button');

  focus() {
    this.button().nativeElement.focus();
  }
}
