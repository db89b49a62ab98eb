import { WritableSignal, computed, effect, inject, untracked } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Loadable } from '@app/providers/loadable';
import { OptionsByKey, Option, Values, isBlank, withCurrentOptions } from '@app/ui/fields/fields';
import { OptionList } from './record-form';

/** Loads the options of a form's fields from the server. Create it in an injection context. */
export class FieldOptions {
  private readonly api = inject(Api);
  private readonly loadables: Readonly<Record<string, Loadable<readonly Option[]>>> = {};
  readonly optionsByKey = computed((): OptionsByKey => {
    const loadedOptions = Object.entries(this.loadables).map(
      ([field, { value }]) => [field, value()] as const,
    );
    return withCurrentOptions(
      this.optionLists instanceof Loadable ? this.optionLists.value() : Object.fromEntries(loadedOptions),
      this.currentOptions,
    );
  });
  readonly loadableOf = (field: string) =>
    this.optionLists instanceof Loadable ? this.optionLists : this.loadables[field];

  /** `fill` sets values that don't count as the user's input. */
  constructor(
    private readonly optionLists: readonly OptionList[] | Loadable<OptionsByKey>,
    private readonly record: WritableSignal<Values>,
    private readonly fill: (values: Values) => void,
    private readonly currentOptions: Readonly<Record<string, Option>> = {},
  ) {
    if (!(optionLists instanceof Loadable))
      this.loadables = Object.fromEntries(optionLists.map((list) => [list.field, this.loadOptions(list)]));
  }

  private loadOptions(list: OptionList) {
    const { field, rte, selectsSingleOption } = list;
    const options = new Loadable<readonly Option[]>([]);
    const currentRoute = computed(() => (typeof rte === 'string' ? rte : rte(this.record())));
    let previousRoute: string | undefined;
    const loadFrom = (route: string | undefined) => {
      // Another field has changed, such as the town. So the old choice isn't valid any more.
      if (previousRoute && route !== previousRoute)
        this.record.update((record) => ({ ...record, [field]: '' }));
      previousRoute = route;
      if (route) this.load(options, route, list);
      else options.clear();
    };
    effect(() => {
      const route = currentRoute();
      untracked(() => loadFrom(route));
    });
    if (selectsSingleOption) effect(() => this.selectSingleOption(field, options.value()));
    return options;
  }

  private load(
    options: Loadable<readonly Option[]>,
    route: string,
    { optionsKey, id, name, options: knownRows, ms }: OptionList,
  ) {
    const nameOf = typeof name === 'string' ? (row: Values) => row[name] as string : name;
    const toOptions = (rows: readonly Values[] | null | undefined) =>
      (rows ?? []).map((row) => ({ id: row[id] as string, name: nameOf(row) }));
    if (knownRows) return options.setData(toOptions(knownRows));
    return this.api.load<readonly Option[], Values & Values[]>(options, route, {
      convert: (data) => toOptions(optionsKey ? (data?.[optionsKey] as Values[] | undefined) : data),
      quiet: !ms,
      messageMs: ms,
    });
  }

  private selectSingleOption(field: string, options: readonly Option[]) {
    if (options.length === 1 && isBlank(untracked(this.record)[field]))
      untracked(() => this.fill({ [field]: options[0].id }));
  }
}
