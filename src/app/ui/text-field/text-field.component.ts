import { Component, ElementRef, booleanAttribute, input, model, output, viewChild } from '@angular/core';
import { FormValueControl, ValidationError } from '@angular/forms/signals';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from '@app/providers/icons';
import closeCircle from '@icons/close-circle.svg';
import search from '@icons/search.svg';
import { FieldErrorComponent } from '../field-error/field-error.component';

addIcons({ closeCircle, search });

/** One line to fill in, for `[formField]` or `[(value)]`. Says what is wrong with it once it was left. */
@Component({
  selector: 'app-text-field',
  imports: [FieldErrorComponent, IonIcon],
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
  readonly type = input<'text' | 'password' | 'email' | 'tel' | 'search'>('text');
  /** Takes digits only: a phone number, a code. */
  readonly digits = input(false, { transform: booleanAttribute });
  /** The phone's number keys, for a whole number or for one that may have a point. Nothing typed is dropped. */
  readonly whole = input(false, { transform: booleanAttribute });
  readonly decimal = input(false, { transform: booleanAttribute });
  readonly autocomplete = input('off');
  /** Typing stops there. */
  readonly maxLength = input<number>();
  readonly required = input(false, { transform: booleanAttribute });
  readonly errors = input<readonly ValidationError.WithOptionalFieldTree[]>([]);
  readonly touched = input(false);
  readonly touch = output();

  private readonly box = viewChild.required<ElementRef<HTMLInputElement>>('box');

  focus() {
    this.box().nativeElement.focus();
  }

  protected typed(box: HTMLInputElement) {
    if (this.digits()) box.value = box.value.replace(/\D/g, '');
    if (this.decimal() && box.value.includes(',')) {
      const { selectionStart: caret } = box;
      box.value = box.value.replaceAll(',', '.');
      box.setSelectionRange(caret, caret);
    }
    this.value.set(box.value);
  }
}
