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
import { LongestDirective } from './longest.directive';
import { Takes, meant } from './typed';

addIcons({ closeCircle, search });

/** The on-screen keyboard for each kind of input, as a value of `inputmode`. */
const KEYS = { digits: 'numeric', count: 'numeric', number: 'decimal', phone: 'tel' };

/** A text field with one line, for `[formField]` or `[(value)]`. Shows an error once the user has left it. */
@Component({
  selector: 'app-text-field',
  imports: [FieldErrorComponent, IonIcon, LongestDirective],
  templateUrl: './text-field.component.html',
  styleUrl: './text-field.component.css',
})
export class TextFieldComponent implements FormValueControl<string> {
  readonly value = model('');
  readonly label = input.required<string>();
  /** The text in an empty field. Default: the label, or nothing if the label is `above` the field. */
  readonly placeholder = input<string>();
  /** Whether the label is above the field. Default: inside, where it disappears as soon as there is a text. */
  readonly above = input(false, { transform: booleanAttribute });
  readonly icon = input<string>();
  readonly type = input<'text' | 'password' | 'email' | 'search'>('text');
  /**
   * What can be typed, such as a `phone` number. Default: any text. With `digits`, all other characters are removed.
   */
  readonly takes = input<Takes>();
  readonly autocomplete = input('off');
  /** Maximum number of characters that can be typed. Has no effect if the field `takes` a number or phone number. */
  readonly maxLength = input<number>();
  /** Whether a pasted text that exceeds `maxLength` is cut. Default: it is inserted whole. */
  readonly cuts = input(false, { transform: booleanAttribute });
  readonly required = input(false, { transform: booleanAttribute });
  readonly errors = input<readonly ValidationError.WithOptionalFieldTree[]>([]);
  readonly touched = input(false);
  readonly touch = output();

  protected readonly keys = KEYS;
  /**
   * The text in the field: "1,20,000" while the user types it, and `value` ("120000") once they have left the field.
   */
  protected readonly text = linkedSignal(() => this.value());
  /** Whether the user has typed a text and then left the field. If so, errors are shown. */
  protected readonly isLeft = linkedSignal({ source: this.value, computation: () => false });
  private readonly box = viewChild.required<ElementRef<HTMLInputElement>>('box');

  focus() {
    this.box().nativeElement.focus();
  }

  protected typed(box: HTMLInputElement) {
    let value = meant(box.value, this.takes());
    if (this.takes() === 'digits') {
      // Ignores digits beyond the maximum: the field keeps its previous value.
      if (value.length > (this.maxLength() ?? Infinity)) value = this.value();
      box.value = value;
    }
    this.value.set(value);
    this.text.set(box.value);
  }

  protected left() {
    this.text.set(this.value());
    this.isLeft.set(!!this.value());
    this.touch.emit();
  }
}
