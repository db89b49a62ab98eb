import { Component, ElementRef, booleanAttribute, input, model, output, viewChild } from '@angular/core';
import { FormValueControl, ValidationError } from '@angular/forms/signals';
import { FieldErrorComponent } from '../field-error/field-error.component';
import { MaxLengthDirective } from '../text-field/max-length.directive';

/** A text field with several lines. Its height grows with the text. */
@Component({
  selector: 'app-text-area',
  imports: [FieldErrorComponent, MaxLengthDirective],
  template: `
    <label>
      <span class="app-label" [class.required]="required()">{{ label() }}</span>
      <textarea
        #box
        autocomplete="off"
        [style.--lines]="lines()"
        [value]="value()"
        [placeholder]="placeholder()"
        [appMaxLength]="maxLength()"
        [attr.aria-required]="required()"
        [attr.aria-label]="label() ? null : placeholder()"
        (input)="value.set(box.value)"
        (blur)="touch.emit()"
      ></textarea>
    </label>
    <app-field-error [field]="box" [errors]="errors()" [touched]="touched()" />
  `,
  styles: `
    :host {
      display: block;
    }
    textarea {
      display: block;
      box-sizing: border-box;
      width: 100%;
      min-height: calc(var(--lines) * 1.5em + 26px);
      max-height: 40vh;
      padding: 12px 14px;
      border: 1px solid var(--app-edge);
      border-radius: var(--app-radius);
      outline: 0;
      resize: none;
      field-sizing: content;
      font: inherit;
      color: var(--app-ink);
      background: var(--app-paper);
    }
    textarea:focus {
      border-color: var(--ion-color-primary);
      box-shadow: 0 0 0 1px var(--ion-color-primary);
    }
    textarea[aria-invalid='true'] {
      border-color: var(--ion-color-danger);
      box-shadow: 0 0 0 1px var(--ion-color-danger);
    }
    textarea::placeholder {
      color: var(--app-ink-soft);
      opacity: 1;
    }
  `,
})
export class TextAreaComponent implements FormValueControl<string> {
  readonly value = model('');
  /** The label above the field. If empty, screen readers read the placeholder. */
  readonly label = input('');
  readonly placeholder = input('');
  readonly lines = input(4);
  readonly maxLength = input<number>();
  readonly required = input(false, { transform: booleanAttribute });
  readonly errors = input<readonly ValidationError.WithOptionalFieldTree[]>([]);
  readonly touched = input(false);
  readonly touch = output();

  private readonly textareaElement = viewChild.required<ElementRef<HTMLTextAreaElement>>('box');

  focus() {
    this.textareaElement().nativeElement.focus();
  }
}
