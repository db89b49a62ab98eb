import {
  Component,
  ElementRef,
  booleanAttribute,
  input,
  linkedSignal,
  model,
  output,
  viewChild,
} from '@angular/core';
import { FormValueControl, ValidationError } from '@angular/forms/signals';
import { IonIcon } from '@app/ui/icon';
import { addIcons } from '@app/providers/icons';
import closeCircle from '@icons/close-circle.svg';
import search from '@icons/search.svg';
import { FieldErrorComponent } from '../field-error/field-error.component';
import { MaxLengthDirective } from './max-length.directive';
import { InputKind, normaliseInput } from './normalise-input';

addIcons({ closeCircle, search });

/** The on-screen keyboard (`inputmode`) for each kind of input. */
const INPUT_MODES = { digits: 'numeric', count: 'numeric', number: 'decimal', phone: 'tel' };

/** A text field with one line, for `[formField]` or `[(value)]`. */
@Component({
  selector: 'app-text-field',
  imports: [FieldErrorComponent, IonIcon, MaxLengthDirective],
  templateUrl: './text-field.component.html',
  styleUrl: './text-field.component.css',
})
export class TextFieldComponent implements FormValueControl<string> {
  readonly value = model('');
  readonly label = input.required<string>();
  /** The text in an empty field. Default: the label, if it isn't above the field. */
  readonly placeholder = input<string>();
  /** Whether the label is above the field. Default: inside. */
  readonly labelAbove = input(false, { transform: booleanAttribute });
  readonly icon = input<string>();
  readonly type = input<'text' | 'password' | 'email' | 'search'>('text');
  /**
   * How the typed text is read, for example as a `phone` number. Default: as it is. Only `digits` keeps out
   * other characters, so validate the text.
   */
  readonly inputKind = input<InputKind>();
  readonly autocomplete = input('off');
  /** Maximum number of characters. Ignored for numbers and phone numbers. */
  readonly maxLength = input<number>();
  /** Whether a pasted text is cut at `maxLength`. Default: it stays whole. */
  readonly truncatesPastedText = input(false, { transform: booleanAttribute });
  readonly required = input(false, { transform: booleanAttribute });
  readonly errors = input<readonly ValidationError.WithOptionalFieldTree[]>([]);
  readonly touched = input(false);
  readonly touch = output();

  protected readonly inputModes = INPUT_MODES;
  /** The text as typed, such as "1,20,000". Once the user leaves the field, it shows the `value`: "120000". */
  protected readonly text = linkedSignal(() => this.value());
  /** True once the user leaves a filled-in field: then its errors are shown. */
  protected readonly hasLostFocus = linkedSignal({ source: this.value, computation: () => false });
  private readonly inputElement = viewChild.required<ElementRef<HTMLInputElement>>('box');

  focus() {
    this.inputElement().nativeElement.focus();
  }

  protected onInput(inputElement: HTMLInputElement) {
    let value = normaliseInput(inputElement.value, this.inputKind());
    if (this.inputKind() === 'digits') {
      if (value.length > (this.maxLength() ?? Infinity)) value = this.value();
      inputElement.value = value;
    }
    this.value.set(value);
    this.text.set(inputElement.value);
  }

  protected onBlur() {
    this.text.set(this.value());
    this.hasLostFocus.set(!!this.value());
    this.touch.emit();
  }
}
