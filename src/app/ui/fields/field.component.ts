import { Component, WritableSignal, computed, input, model } from '@angular/core';
import { FormField, form, maxLength, pattern, required, validate } from '@angular/forms/signals';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { TranslatePipe } from '@ngx-translate/core';
import { Loadable } from '@app/providers/loadable';
import { DayPickerComponent } from '../day-picker/day-picker.component';
import { TextAreaComponent } from '../text-area/text-area.component';
import { TextFieldComponent } from '../text-field/text-field.component';
import { ChoiceComponent } from './choice.component';
import { Field, Option, isTicked, errorOf, fixedOptionsOf } from './fields';

const INPUT_TYPES = ['email', 'password'] as const;
/** In these kinds of field, "1,20,000" becomes "120000". */
const NORMALISED_KINDS = ['number', 'count', 'phone'] as const;

@Component({
  selector: 'app-field',
  imports: [
    ChoiceComponent,
    DayPickerComponent,
    FormField,
    IonCheckbox,
    TextAreaComponent,
    TextFieldComponent,
    TranslatePipe,
  ],
  template: `
    @let its = field();
    @let label = its.label | translate;
    @switch (its.kind) {
      @case ('lines') {
        <app-text-area
          [lines]="its.lines ?? 2"
          [label]="label"
          [placeholder]="its.placeholder ?? ''"
          [formField]="fieldTree"
        />
      }
      @case ('date') {
        <app-day-picker
          [label]="label"
          [format]="its.format ?? 'day'"
          [min]="its.earliest"
          [max]="its.latest"
          [defaultDay]="its.defaultDay"
          [confirmsAtOnce]="its.confirmsAtOnce"
          [required]="!!its.required"
          [errors]="fieldTree().errors()"
          [touched]="fieldTree().touched()"
          [value]="text()"
          (valueChange)="value.set($event)"
          (touch)="fieldTree().markAsTouched()"
        />
      }
      @case ('box') {
        <ion-checkbox
          labelPlacement="end"
          justify="start"
          [checked]="isTicked(value())"
          (ionChange)="value.set($event.detail.checked)"
          >{{ label }}</ion-checkbox
        >
      }
      @case ('choice')
      @case ('yes/no') {
        <app-choice
          [label]="label"
          [placeholder]="its.placeholder ?? 'Select'"
          [asRadioButtons]="its.asRadioButtons || (fixedOptionsOf(its)?.length ?? 7) < 7"
          [options]="fixedOptionsOf(its) ?? options()"
          [loadable]="fixedOptionsOf(its) ? undefined : loadable()"
          [formField]="fieldTree"
        />
      }
      @default {
        <app-text-field
          labelAbove
          [label]="label"
          [placeholder]="its.placeholder"
          [type]="type()"
          [inputKind]="inputKind()"
          [formField]="fieldTree"
        />
      }
    }
    @if (hint(); as text) {
      <p class="app-error">{{ text }}</p>
    }
  `,
  styles: `
    ion-checkbox {
      width: 100%;
    }
  `,
})
export class FieldComponent {
  readonly field = input.required<Field>();
  readonly options = input<readonly Option[]>([]);
  readonly loadable = input<Loadable<unknown>>();
  readonly value = model<unknown>('');
  /** The value on the server. The user can leave it unchanged, even if it is invalid. */
  readonly storedValue = input<unknown>();
  /** Whether the user has tried to send the form. From then on, missing values are reported. */
  readonly showsErrors = input(false);

  protected readonly type = computed(() => INPUT_TYPES.find((type) => type === this.field().kind) ?? 'text');
  protected readonly inputKind = computed(() => NORMALISED_KINDS.find((kind) => kind === this.field().kind));
  protected readonly text = computed(() => String(this.value() ?? ''));
  protected readonly isTicked = isTicked;
  protected readonly fixedOptionsOf = fixedOptionsOf;
  protected readonly hint = computed(() => {
    const hasLostFocus = this.fieldTree().touched();
    const hasError = hasLostFocus && !!this.fieldTree().errors()[0]?.message;
    return hasError ? undefined : this.field().hint?.(this.text(), hasLostFocus);
  });
  /** The options, once they are loaded. Until then, any choice is accepted. */
  private readonly loadedOptions = computed(() => {
    const own = fixedOptionsOf(this.field());
    const options = own ?? this.options();
    const loadable = own ? undefined : this.loadable();
    return (loadable ? loadable.state() === 'ready' : options.length) ? options : undefined;
  });
  private readonly requiredMessage = () => (this.showsErrors() ? this.field().required! : '');
  readonly fieldTree = form(this.value as WritableSignal<string>, (path) => {
    required(path, { when: () => !!this.field().required, message: this.requiredMessage });
    // A text that consists of spaces counts as missing.
    pattern(path, () => (this.field().required ? /\S/ : undefined), { message: this.requiredMessage });
    const isUnchanged = () => this.value() === this.storedValue();
    maxLength(path, () => (isUnchanged() ? undefined : this.field().maxLength), {
      message: () => `${this.field().label} cannot exceed ${this.field().maxLength} characters.`,
    });
    validate(path, ({ value }) => {
      const message = isUnchanged()
        ? undefined
        : errorOf({ ...this.field(), options: this.loadedOptions() }, value());
      return message ? { kind: 'invalid', message } : undefined;
    });
  });
}
