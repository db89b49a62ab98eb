import { Component, WritableSignal, computed, input, model } from '@angular/core';
import { FormField, form, maxLength, pattern, required, validate } from '@angular/forms/signals';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { TranslatePipe } from '@ngx-translate/core';
import { Loaded } from '@app/providers/loaded';
import { DayPickerComponent } from '../day-picker/day-picker.component';
import { TextAreaComponent } from '../text-area/text-area.component';
import { TextFieldComponent } from '../text-field/text-field.component';
import { ChoiceComponent } from './choice.component';
import { Field, Option, isTicked, faultOf, optionsOf } from './fields';

const TYPES = ['email', 'password'] as const;
const READ = ['number', 'count', 'phone'] as const;

/** One field to fill in. What is missing is said from the first sending on. */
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
          [formField]="entry"
        />
      }
      @case ('date') {
        <app-day-picker
          [label]="label"
          [format]="its.format ?? 'day'"
          [min]="its.earliest"
          [max]="its.latest"
          [usual]="its.usual"
          [atOnce]="its.atOnce"
          [required]="!!its.required"
          [errors]="entry().errors()"
          [touched]="entry().touched()"
          [value]="text()"
          (valueChange)="value.set($event)"
          (touch)="entry().markAsTouched()"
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
          [few]="its.few || (optionsOf(its)?.length ?? 7) < 7"
          [options]="optionsOf(its) ?? options()"
          [loaded]="optionsOf(its) ? undefined : list()"
          [formField]="entry"
        />
      }
      @default {
        <app-text-field
          above
          [label]="label"
          [placeholder]="its.placeholder"
          [type]="type()"
          [takes]="takes()"
          [formField]="entry"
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
  /** What those are loaded with. */
  readonly list = input<Loaded<unknown>>();
  readonly value = model<unknown>('');
  /** As the record has it: that may stay, whatever it is. */
  readonly stored = input<unknown>();
  readonly asked = input(false);

  protected readonly type = computed(() => TYPES.find((type) => type === this.field().kind) ?? 'text');
  protected readonly takes = computed(() => READ.find((kind) => kind === this.field().kind));
  protected readonly text = computed(() => String(this.value() ?? ''));
  protected readonly isTicked = isTicked;
  protected readonly optionsOf = optionsOf;
  protected readonly hint = computed(() => {
    const isLeft = this.entry().touched();
    const isFault = isLeft && !!this.entry().errors()[0]?.message;
    return isFault ? undefined : this.field().hint?.(this.text(), isLeft);
  });
  /** What can be chosen, once that has come. */
  private readonly offered = computed(() => {
    const own = optionsOf(this.field());
    const options = own ?? this.options();
    const list = own ? undefined : this.list();
    return (list ? list.state() === 'ready' : options.length) ? options : undefined;
  });
  private readonly missing = () => (this.asked() ? this.field().required! : '');
  readonly entry = form(this.value as WritableSignal<string>, (it) => {
    required(it, { when: () => !!this.field().required, message: this.missing });
    // Blanks alone are nothing.
    pattern(it, () => (this.field().required ? /\S/ : undefined), { message: this.missing });
    const isStored = () => this.value() === this.stored();
    maxLength(it, () => (isStored() ? undefined : this.field().longest), {
      message: () => `${this.field().label} cannot exceed ${this.field().longest} characters.`,
    });
    validate(it, ({ value }) => {
      const message = isStored() ? undefined : faultOf({ ...this.field(), options: this.offered() }, value());
      return message ? { kind: 'fault', message } : undefined;
    });
  });
}
