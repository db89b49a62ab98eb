import {
  Component,
  Directive,
  booleanAttribute,
  computed,
  inject,
  input,
  model,
  output,
  viewChild,
} from '@angular/core';
import { FormValueControl, ValidationError } from '@angular/forms/signals';
import { addIcons } from '@app/providers/icons';
import chevronDown from '@icons/chevron-down.svg';
import { Loadable } from '@app/providers/loadable';
import { FieldButtonComponent } from '../field-button/field-button.component';
import { Modals } from '../page/modals';

addIcons({ chevronDown });

@Directive()
abstract class SelectDirective<T> {
  private readonly modals = inject(Modals);

  readonly label = input('');
  readonly placeholder = input('Select');
  readonly options = input.required<readonly T[]>();
  readonly loadable = input<Loadable<unknown>>();
  /** The keys of an option's id and name, such as `rd_id` and `rd_nm`. */
  readonly idKey = input.required<keyof T>();
  readonly nameKey = input.required<keyof T>();

  readonly required = input(false, { transform: booleanAttribute });
  readonly errors = input<readonly ValidationError.WithOptionalFieldTree[]>([]);
  readonly touched = input(false);
  readonly touch = output();

  private readonly button = viewChild.required(FieldButtonComponent);

  focus() {
    this.button().focus();
  }

  protected nameOf = (option: T) => String(option[this.nameKey()] ?? '') || '–';
  private readonly listOptions = computed(() =>
    this.options().map((option) => ({ id: this.idOf(option), name: this.nameOf(option) })),
  );
  private readonly idOf = (option: T) => String(option[this.idKey()]);

  /** Opens the list of options. Returns the selected ones, or undefined if the user cancels. */
  protected async askToSelect(selected: readonly T[], allowsSeveral: boolean): Promise<T[] | undefined> {
    const list = import('./choices.component').then((m) => m.ChoicesComponent);
    const ids: string[] | undefined = await this.modals.open(list, {
      heading: this.label() || this.placeholder(),
      options: this.listOptions,
      loadable: this.loadable(),
      selectedIds: selected.map(this.idOf),
      allowsSeveral,
    });
    this.touch.emit();
    return ids && this.options().filter((option) => ids.includes(this.idOf(option)));
  }
}

const TEMPLATE = `
  <app-field-button
    icon="chevron-down"
    [label]="label()"
    [text]="text()"
    [placeholder]="placeholder()"
    [required]="required()"
    [errors]="errors()"
    [touched]="touched()"
    (tapped)="openOptions()"
  />
`;

/** A field to select one of many options. The value is the option itself, not its id. */
@Component({ selector: 'app-search-select', imports: [FieldButtonComponent], template: TEMPLATE })
export class SearchSelectComponent<T> extends SelectDirective<T> implements FormValueControl<T | null> {
  readonly value = model<T | null>(null);

  protected readonly text = computed(() => (this.value() ? this.nameOf(this.value()!) : ''));

  protected async openOptions() {
    const value = this.value();
    const selected = await this.askToSelect(value ? [value] : [], false);
    if (selected) this.value.set(selected[0] ?? null);
  }
}

/** A field to select several options. The value is an array of them. */
@Component({ selector: 'app-search-select-many', imports: [FieldButtonComponent], template: TEMPLATE })
export class SearchSelectManyComponent<T>
  extends SelectDirective<T>
  implements FormValueControl<readonly T[]>
{
  readonly value = model<readonly T[]>([]);

  protected readonly text = computed(() => this.value().map(this.nameOf).join(', '));

  protected async openOptions() {
    const selected = await this.askToSelect(this.value(), true);
    if (selected) this.value.set(selected);
  }
}
