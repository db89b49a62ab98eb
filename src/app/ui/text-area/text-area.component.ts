import { Component, input, model, output } from '@angular/core';
import { FormValueControl } from '@angular/forms/signals';

/** Several lines to fill in, for `[formField]` or `[(value)]`. Grows with its text. */
@Component({
  selector: 'app-text-area',
  template: `
    <label>
      {{ label() }}
      <textarea
        #box
        [value]="value()"
        [placeholder]="placeholder()"
        [attr.aria-label]="label() ? null : placeholder()"
        (input)="value.set(box.value)"
        (blur)="touch.emit()"
      ></textarea>
    </label>
  `,
  styles: `
    :host {
      display: block;
    }
    label {
      font-weight: 700;
    }
    textarea {
      display: block;
      box-sizing: border-box;
      width: 100%;
      min-height: 7.5rem;
      max-height: 40vh;
      margin-top: 8px;
      padding: 12px 14px;
      border: 1px solid var(--app-line);
      border-radius: var(--app-radius);
      outline: 0;
      resize: none;
      field-sizing: content;
      font: inherit;
      font-weight: 400;
      color: var(--app-ink);
      background: var(--app-paper);
    }
    textarea:focus {
      border-color: var(--ion-color-primary);
      box-shadow: 0 0 0 1px var(--ion-color-primary);
    }
    textarea::placeholder {
      color: var(--app-ink-soft);
      opacity: 1;
    }
  `,
})
export class TextAreaComponent implements FormValueControl<string> {
  readonly value = model('');
  /** Stands above the field; without one the placeholder names it. */
  readonly label = input('');
  readonly placeholder = input('');
  readonly touch = output();
}
