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
import { Loaded } from '@app/providers/loaded';
import { FieldComponent } from './field.component';
import { Choices, Field, Values, fieldsOf } from './fields';

/**
 * Asks for a record: `<app-fields #fields [fields]="LAMP" [(values)]="typed" />`, sent by
 * `add(fields.complete())`. `typed` starts as `{}` or as the record to change.
 */
@Component({
  selector: 'app-fields',
  host: { class: 'app-form' },
  imports: [FieldComponent],
  template: `
    @for (field of shown(); track field.key) {
      @if (field.key === slotAbove()) {
        <ng-content />
      }
      @if (field.heading) {
        <h2 class="app-heading">{{ field.heading }}</h2>
      }
      @if (field.above?.(values()); as text) {
        <p>{{ text }}</p>
      }
      <app-field
        [field]="field"
        [options]="choices()[field.key] ?? []"
        [list]="listOf()(field.key)"
        [asked]="asked()"
        [value]="values()[field.key] ?? ''"
        [stored]="stored()[field.key]"
        (valueChange)="set(field.key, $event)"
      />
      @if (field.key === slotBelow()) {
        <ng-content select="[below]" />
      }
    }
  `,
})
export class FieldsComponent {
  readonly fields = input.required<readonly Field[]>();
  readonly values = model<Values>({});
  readonly choices = input<Choices>({});
  /** What the options of a field are loaded with. */
  readonly listOf = input<(key: string) => Loaded<unknown> | undefined>(() => undefined);
  /** The record to change, as it was stored. */
  readonly stored = input<Values>({});
  /** The key of the field that what is put in between them stands above. */
  readonly slotAbove = input<string>();
  /** The same for what is put in as `below` it. */
  readonly slotBelow = input<string>();

  private readonly injector = inject(Injector);
  protected readonly shown = computed(() => fieldsOf(this.fields(), this.values()));
  protected readonly asked = signal(false);
  private readonly asking = viewChildren(FieldComponent);

  protected set(key: string, value: unknown) {
    this.values.update((values) => ({ ...values, [key]: value }));
  }

  /**
   * The record without what was typed in fields that no longer belong to it. While something is missing
   * there is none: then each field says so, and the first of them is gone to.
   */
  complete(): Values | undefined {
    const missing = this.asking().filter(({ entry }) => entry().invalid());
    this.asked.set(missing.length > 0);
    for (const { entry } of missing) entry().markAsTouched();
    // A cover may still go, and the text below the field comes a moment later, and may need room.
    const read = () => {
      missing[0].entry().focusBoundControl();
      document.activeElement?.scrollIntoView({ block: 'nearest' });
    };
    if (missing.length) afterNextRender({ read }, { injector: this.injector });
    if (missing.length) return undefined;
    const others = this.fields().filter((field) => !this.shown().includes(field));
    return Object.fromEntries(
      Object.entries(this.values()).filter(([key]) => !others.some((field) => field.key === key)),
    );
  }
}
