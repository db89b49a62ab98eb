import {
  Component,
  ElementRef,
  booleanAttribute,
  computed,
  inject,
  input,
  model,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { FormValueControl, ValidationError } from '@angular/forms/signals';
import { IonIcon } from '@app/ui/icon';
import { addIcons } from '@app/providers/icons';
import closeCircle from '@icons/close-circle.svg';
import search from '@icons/search.svg';
import { Messages } from '@app/providers/messages';
import { FieldErrorComponent } from '../field-error/field-error.component';
import { typedNumber } from './typed-number';

addIcons({ closeCircle, search });

/** The digits of a phone number, and with its country's code. What takes so many asks for one. */
const [PHONE, ABROAD] = [10, 12];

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
  /** Typing stops there. A phone number may be longer for a while: its country's code goes once it is whole. */
  readonly maxLength = input<number>();
  readonly required = input(false, { transform: booleanAttribute });
  readonly errors = input<readonly ValidationError.WithOptionalFieldTree[]>([]);
  readonly touched = input(false);
  readonly touch = output();

  private readonly messages = inject(Messages);
  private readonly isLeft = signal(false);
  protected readonly wrong = computed(() => {
    const digits = this.digits() && this.maxLength() === PHONE ? `${this.value() ?? ''}` : '';
    // Until it is left, the rest of the number may still follow.
    const isTooLong = digits.length > PHONE && (this.isLeft() || !digits.startsWith('91'));
    return isTooLong ? [{ kind: 'long', message: `Enter a phone number of ${PHONE} digits.` }] : undefined;
  });
  /** Ends the wait for the tap that has left the field. */
  private tap?: AbortController;
  private readonly box = viewChild.required<ElementRef<HTMLInputElement>>('box');

  focus() {
    this.box().nativeElement.focus();
  }

  protected typed(box: HTMLInputElement) {
    this.isLeft.set(false);
    if (this.digits()) box.value = this.digitsIn(box.value);
    this.value.set(box.value);
  }

  /** Without room for them all it stays as it was. */
  private digitsIn(text: string) {
    const isPhone = this.maxLength() === PHONE;
    const room = isPhone ? ABROAD : (this.maxLength() ?? Infinity);
    const digits = text.replace(/\D/g, '');
    if (digits.length > room) return this.value();
    return isPhone ? digits.replace(/^(0|91)(?=\d{10}$)/, '') : digits;
  }

  /** Shows a number as it was understood. The tap that has left the field doesn't send it yet. */
  protected left() {
    this.isLeft.set(true);
    if (this.decimal() || this.whole()) {
      // A stored one may be a number.
      const typed = `${this.value() ?? ''}`;
      const { text, grouped } = typedNumber(typed);
      if (grouped) this.keepFromSending(text);
      if (text !== typed) this.value.set(text);
    }
    this.touch.emit();
  }

  private keepFromSending(number: string) {
    this.tap?.abort();
    const tap = (this.tap = new AbortController());
    const options = { capture: true, signal: tap.signal };
    document.addEventListener(
      'click',
      (event) => {
        const button = (event.target as Element).closest('ion-button, button');
        if (!button || button.closest('ion-header')) return;
        event.preventDefault();
        event.stopImmediatePropagation();
        this.messages.toast(`Read as ${number}. Tap again if that is right.`, 4000);
      },
      options,
    );
    // Whatever the user does next is done with the number in sight.
    for (const next of ['pointerdown', 'keydown'])
      document.addEventListener(next, () => tap.abort(), options);
  }
}
