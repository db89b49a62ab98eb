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

/** The phone's keys for what is typed. */
const KEYS = { digits: 'numeric', count: 'numeric', number: 'decimal', phone: 'tel' };

/** One line to fill in, for `[formField]` or `[(value)]`. Says what is wrong with it once it was left. */
@Component({
  selector: 'app-text-field',
  imports: [FieldErrorComponent, IonIcon, LongestDirective],
  templateUrl: './text-field.component.html',
  styleUrl: './text-field.component.css',
})
export class TextFieldComponent implements FormValueControl<string> {
  readonly value = model('');
  readonly label = input.required<string>();
  /** What stands in the empty line, if not the label. */
  readonly placeholder = input<string>();
  /** Shows the label above, for texts that are there already; else it stands in the empty line. */
  readonly above = input(false, { transform: booleanAttribute });
  readonly icon = input<string>();
  readonly type = input<'text' | 'password' | 'email' | 'search'>('text');
  /** What is typed, if not any text. Only `digits` drop what doesn't belong to them. */
  readonly takes = input<Takes>();
  readonly autocomplete = input('off');
  /** Typing stops there. */
  readonly maxLength = input<number>();
  /** Whether a pasted text is cut there, unseen. */
  readonly cuts = input(false, { transform: booleanAttribute });
  readonly required = input(false, { transform: booleanAttribute });
  readonly errors = input<readonly ValidationError.WithOptionalFieldTree[]>([]);
  readonly touched = input(false);
  readonly touch = output();

  protected readonly keys = KEYS;
  /** What stands in the line: as it was typed until it is left, then as it was understood. */
  protected readonly text = linkedSignal(() => this.value());
  /** A form that knows nothing of leaving hears of no `touch`. */
  protected readonly isLeft = linkedSignal({ source: this.value, computation: () => false });
  private readonly box = viewChild.required<ElementRef<HTMLInputElement>>('box');

  focus() {
    this.box().nativeElement.focus();
  }

  protected typed(box: HTMLInputElement) {
    let value = meant(box.value, this.takes());
    if (this.takes() === 'digits') {
      // Without room for them all it stays as it was.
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
