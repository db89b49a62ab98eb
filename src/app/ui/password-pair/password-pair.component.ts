import { Component, booleanAttribute, computed, input, linkedSignal, model, untracked } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import keyOutline from '@icons/key-outline.svg';
import { TranslatePipe } from '@ngx-translate/core';
import { TextFieldComponent } from '../text-field/text-field.component';

addIcons({ keyOutline });

/** Maximum number of characters. The login cuts off the rest, so a longer password wouldn't work. */
export const MAX_PASSWORD_LENGTH = 20;
const TOO_LONG_MESSAGE = `A password can have ${MAX_PASSWORD_LENGTH} characters at most.`;

@Component({
  selector: 'app-password-pair',
  imports: [TextFieldComponent, TranslatePipe],
  template: `
    <app-text-field
      required
      type="password"
      autocomplete="new-password"
      icon="key-outline"
      [labelAbove]="labelAbove()"
      [label]="'New Password' | translate"
      [maxLength]="maxLength"
      [errors]="errors()"
      [(value)]="password"
    />
    <app-text-field
      required
      type="password"
      autocomplete="new-password"
      icon="key-outline"
      [labelAbove]="labelAbove()"
      [label]="'Confirm Password' | translate"
      [maxLength]="maxLength"
      [(value)]="repeatedPassword"
    />
    @if (showsMismatch()) {
      <p class="app-error" role="alert">{{ mismatchText() }}</p>
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: 12px;
    }
    p {
      margin: 0;
    }
  `,
})
export class PasswordPairComponent {
  readonly password = model('');
  readonly repeatedPassword = model('');
  readonly mismatchText = input('Passwords did not match');
  readonly labelAbove = input(false, { transform: booleanAttribute });
  /** Whether to compare the passwords also when the user changes the first one. */
  readonly comparesOnEachChange = input(false, { transform: booleanAttribute });

  protected readonly maxLength = MAX_PASSWORD_LENGTH;
  readonly lengthError = computed(() =>
    this.password().length > this.maxLength ? TOO_LONG_MESSAGE : undefined,
  );
  protected readonly errors = computed(() =>
    this.lengthError() ? [{ kind: 'maxLength', message: TOO_LONG_MESSAGE }] : [],
  );

  protected readonly showsMismatch = linkedSignal(() => {
    const repeatedPassword = this.repeatedPassword();
    if (this.comparesOnEachChange()) return !!repeatedPassword && repeatedPassword !== this.password();
    return repeatedPassword !== untracked(this.password);
  });

  /** Whether both passwords are the same. If not, shows an error. */
  checkMatch(): boolean {
    this.showsMismatch.set(this.password() !== this.repeatedPassword());
    return !this.showsMismatch();
  }
}
