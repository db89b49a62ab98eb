import {
  Component,
  Injector,
  afterNextRender,
  computed,
  inject,
  input,
  model,
  signal,
  viewChildren,
} from '@angular/core';
import { Loadable } from '@app/providers/loadable';
import { FieldComponent } from './field.component';
import { OptionsByKey, Field, Values, visibleFields } from './fields';

/**
 * The fields of a form: `<app-fields #fields [fields]="LAMP" [(values)]="typed" />`. `LAMP` is an array of `Field`, and
 * `typed` starts as `{}` or as the record to change. Before sending, call `fields.complete()`.
 */
@Component({
  selector: 'app-fields',
  host: { class: 'app-form' },
  imports: [FieldComponent],
  template: `
    @for (field of visibleFields(); track field.key) {
      @if (field.key === contentAboveFieldKey()) {
        <ng-content />
      }
      @if (field.heading) {
        <h2 class="app-heading">{{ field.heading }}</h2>
      }
      @if (field.textAbove?.(values()); as text) {
        <p>{{ text }}</p>
      }
      <app-field
        [field]="field"
        [options]="optionsByKey()[field.key] ?? []"
        [loadable]="loadableOf()(field.key)"
        [showsErrors]="showsErrors()"
        [value]="values()[field.key] ?? ''"
        [storedValue]="storedValues()[field.key]"
        (valueChange)="setValue(field.key, $event)"
      />
      @if (field.key === contentBelowFieldKey()) {
        <ng-content select="[below]" />
      }
    }
  `,
})
export class FieldsComponent {
  readonly fields = input.required<readonly Field[]>();
  readonly values = model<Values>({});
  readonly optionsByKey = input<OptionsByKey>({});
  /** Returns the loading state of a field's options. */
  readonly loadableOf = input<(key: string) => Loadable<unknown> | undefined>(() => undefined);
  /** The values on the server. They are accepted even if they are invalid. */
  readonly storedValues = input<Values>({});
  /** Projected content is inserted above the field with this key. */
  readonly contentAboveFieldKey = input<string>();
  /** Projected content with the attribute `below` is inserted below the field with this key. */
  readonly contentBelowFieldKey = input<string>();

  private readonly injector = inject(Injector);
  protected readonly visibleFields = computed(() => visibleFields(this.fields(), this.values()));
  protected readonly showsErrors = signal(false);
  private readonly fieldComponents = viewChildren(FieldComponent);

  protected setValue(key: string, value: unknown) {
    this.values.update((values) => ({ ...values, [key]: value }));
  }

  /**
   * Returns the record to send, without the values of hidden fields. If a value is missing or invalid, shows the errors
   * and returns undefined.
   */
  complete(): Values | undefined {
    const invalid = this.fieldComponents().filter(({ fieldTree }) => fieldTree().invalid());
    this.showsErrors.set(invalid.length > 0);
    for (const { fieldTree } of invalid) fieldTree().markAsTouched();
    const focusFirst = () => {
      invalid[0].fieldTree().focusBoundControl();
      document.activeElement?.scrollIntoView({ block: 'nearest' });
    };
    if (invalid.length) afterNextRender({ read: focusFirst }, { injector: this.injector });
    if (invalid.length) return undefined;
    const hidden = this.fields().filter((field) => !this.visibleFields().includes(field));
    return Object.fromEntries(
      Object.entries(this.values()).filter(([key]) => !hidden.some((field) => field.key === key)),
    );
  }
}
