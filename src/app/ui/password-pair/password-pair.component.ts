import { Component, booleanAttribute, computed, input, linkedSignal, model, untracked } from '@angular/core';
import { addIcons } from '@app/providers/icons';
import keyOutline from '@icons/key-outline.svg';
import { TranslatePipe } from '@ngx-translate/core';
import { TextFieldComponent } from '../text-field/text-field.component';

addIcons({ keyOutline });

/** Maximum number of characters. The login cuts off the rest, so a longer password wouldn't work. */
export const LONGEST_PASSWORD = 20;
const TOO_LONG = `A password can have ${LONGEST_PASSWORD} characters at most.`;

@Component({
  selector: 'app-password-pair',
  imports: [TextFieldComponent, TranslatePipe],
  template: `
    <app-text-field
      required
      type="password"
      autocomplete="new-password"
      icon="key-outline"
      [above]="above()"
      [label]="'New Password' | translate"
      [maxLength]="longest"
      [errors]="errors()"
      [(value)]="password"
    />
    <app-text-field
      required
      type="password"
      autocomplete="new-password"
      icon="key-outline"
      [above]="above()"
      [label]="'Confirm Password' | translate"
      [maxLength]="longest"
      [(value)]="again"
    />
    @if (differs()) {
      <p class="app-error" role="alert">{{ mismatch() }}</p>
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
  readonly again = model('');
  readonly mismatch = input('Passwords did not match');
  readonly above = input(false, { transform: booleanAttribute });
  /** Whether to compare the passwords also when the user changes the first one. */
  readonly live = input(false, { transform: booleanAttribute });

  protected readonly longest = LONGEST_PASSWORD;
  readonly fault = computed(() => (this.password().length > this.longest ? TOO_LONG : undefined));
  protected readonly errors = computed(() =>
    this.fault() ? [{ kind: 'maxLength', message: TOO_LONG }] : [],
  );

  protected readonly differs = linkedSignal(() => {
    const again = this.again();
    if (this.live()) return !!again && again !== this.password();
    return again !== untracked(this.password);
  });

  /** Whether both passwords are the same. If not, shows an error. */
  same(): boolean {
    this.differs.set(this.password() !== this.again());
    return !this.differs();
  }
}
