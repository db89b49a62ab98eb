import { WritableSignal, computed, effect, inject, untracked } from '@angular/core';
import { Ask } from '@app/providers/api-service/ask';
import { Loaded } from '@app/providers/loaded';
import { Choices, Option, Values, isNothing, withOwn } from '@app/ui/fields/fields';
import { OptionList } from './record-form';

/** The options of a form's fields that the server lists. To be made where `inject` works. */
export class ListedOptions {
  private readonly ask = inject(Ask);
  /** By the fields that they belong to. */
  private readonly all: Readonly<Record<string, Loaded<readonly Option[]>>> = {};
  readonly choices = computed((): Choices => {
    const listed = Object.entries(this.all).map(([field, { value }]) => [field, value()] as const);
    return withOwn(this.lists instanceof Loaded ? this.lists.value() : Object.fromEntries(listed), this.own);
  });
  /** What the options of a field are loaded with. */
  readonly listOf = (field: string) => (this.lists instanceof Loaded ? this.lists : this.all[field]);

  /** `fill` puts a value into the record that the user hasn't chosen. */
  constructor(
    private readonly lists: readonly OptionList[] | Loaded<Choices>,
    private readonly record: WritableSignal<Values>,
    private readonly fill: (values: Values) => void,
    private readonly own: Readonly<Record<string, Option>> = {},
  ) {
    if (!(lists instanceof Loaded))
      this.all = Object.fromEntries(lists.map((list) => [list.field, this.optionsOf(list)]));
  }

  private optionsOf(list: OptionList) {
    const { field, rte, choosesOnly } = list;
    const options = new Loaded<readonly Option[]>([]);
    const asked = computed(() => (typeof rte === 'string' ? rte : rte(this.record())));
    let before: string | undefined;
    const follow = (route: string | undefined) => {
      // What was chosen belongs to the list before this one.
      if (before && route !== before) this.record.update((record) => ({ ...record, [field]: '' }));
      before = route;
      if (route) this.load(options, route, list);
      else options.clear();
    };
    effect(() => {
      const route = asked();
      untracked(() => follow(route));
    });
    if (choosesOnly) effect(() => this.chooseOnly(field, options.value()));
    return options;
  }

  private load(
    options: Loaded<readonly Option[]>,
    route: string,
    { in: within, id, name, known, ms }: OptionList,
  ) {
    const nameOf = typeof name === 'string' ? (row: Values) => row[name] as string : name;
    const optionsIn = (rows: readonly Values[] | null | undefined) =>
      (rows ?? []).map((row) => ({ id: row[id] as string, name: nameOf(row) }));
    if (known) return options.take(optionsIn(known));
    return this.ask.load<readonly Option[], Values & Values[]>(options, route, {
      as: (data) => optionsIn(within ? (data?.[within] as Values[] | undefined) : data),
      quiet: !ms,
      ms,
    });
  }

  private chooseOnly(field: string, options: readonly Option[]) {
    if (options.length === 1 && isNothing(untracked(this.record)[field]))
      untracked(() => this.fill({ [field]: options[0].id }));
  }
}
