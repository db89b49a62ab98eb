import { Component, ElementRef, afterNextRender, linkedSignal, model, viewChildren } from '@angular/core';
import { FormValueControl, minLength, required, schema } from '@angular/forms/signals';

export const completeCodeSchema = schema<string>((code) => {
  required(code);
  minLength(code, 4);
});

@Component({
  selector: 'app-otp-boxes',
  template: `
    @for (digit of digits(); track $index) {
      <input
        #box
        inputmode="numeric"
        [autocomplete]="$first ? 'one-time-code' : 'off'"
        [attr.aria-label]="'Digit ' + ($index + 1) + ' of 4'"
        [value]="digit"
        (focus)="box.select()"
        (input)="onInput(box, $index)"
        (keydown.backspace)="onBackspace($event, $index)"
      />
    }
  `,
  styles: `
    :host {
      display: flex;
      justify-content: center;
      gap: 12px;
    }
    input {
      width: 56px;
      height: 56px;
      border: 1px solid var(--app-edge);
      border-radius: var(--app-radius);
      font: inherit;
      font-size: 1.5rem;
      font-weight: 700;
      text-align: center;
      color: var(--app-ink);
      background: var(--app-paper);
    }
    input:focus {
      border-color: var(--ion-color-primary);
      outline: 1px solid var(--ion-color-primary);
    }
  `,
})
export class OtpBoxesComponent implements FormValueControl<string> {
  readonly value = model('');

  private readonly boxes = viewChildren<ElementRef<HTMLInputElement>>('box');
  protected readonly digits = linkedSignal<string, string[]>({
    source: this.value,
    computation: (code, previous) =>
      previous?.value.join('') === code ? previous.value : [0, 1, 2, 3].map((i) => code[i] ?? ''),
  });

  constructor() {
    afterNextRender(() => this.focus());
  }

  focus() {
    this.focusBox(0);
  }

  /** Backspace in an empty box selects the digit in the previous one. */
  protected onBackspace(event: Event, index: number) {
    if (this.digits()[index]) return;
    event.preventDefault();
    this.focusBox(index - 1);
  }

  private focusBox(index: number) {
    this.boxes()[index]?.nativeElement.focus();
  }

  /** A box may receive a digit, nothing, or the whole code if it was pasted. */
  protected onInput(box: HTMLInputElement, index: number) {
    const old = this.digits()[index];
    let text = box.value.replace(/\D/g, '').slice(-4);
    const first = text.length < 4 ? index : 0;
    if (text.length === 2) text = text.replace(old, '');

    const digits = [...this.digits()];
    digits.splice(first, text.length || 1, ...(text || ['']));
    digits.length = 4;
    this.digits.set(digits);
    this.value.set(digits.join(''));
    box.value = digits[index];

    if (text) this.focusBox(Math.min(first + text.length, 3));
    else if (old) this.focusBox(index - 1);
  }
}
