import { WritableSignal, computed, effect, inject, untracked } from '@angular/core';
import { Api } from '@app/providers/api-service/api';
import { Loadable } from '@app/providers/loadable';
import { Choices, Option, Values, isNothing, withCurrentOptions } from '@app/ui/fields/fields';
import { OptionList } from './record-form';

/** Loads the options of a form's fields from the server. Create it in an injection context. */
export class ListedOptions {
  private readonly api = inject(Api);
  private readonly byField: Readonly<Record<string, Loadable<readonly Option[]>>> = {};
  readonly choices = computed((): Choices => {
    const listed = Object.entries(this.byField).map(([field, { value }]) => [field, value()] as const);
    return withCurrentOptions(
      this.lists instanceof Loadable ? this.lists.value() : Object.fromEntries(listed),
      this.ownOptions,
    );
  });
  readonly listOf = (field: string) => (this.lists instanceof Loadable ? this.lists : this.byField[field]);

  /** `fill` sets values that don't count as the user's input. */
  constructor(
    private readonly lists: readonly OptionList[] | Loadable<Choices>,
    private readonly record: WritableSignal<Values>,
    private readonly fill: (values: Values) => void,
    private readonly ownOptions: Readonly<Record<string, Option>> = {},
  ) {
    if (!(lists instanceof Loadable))
      this.byField = Object.fromEntries(lists.map((list) => [list.field, this.optionsOf(list)]));
  }

  private optionsOf(list: OptionList) {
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
    if (selectsSingleOption) effect(() => this.chooseOnly(field, options.value()));
    return options;
  }

  private load(
    options: Loadable<readonly Option[]>,
    route: string,
    { optionsKey: within, id, name, options: known, ms }: OptionList,
  ) {
    const nameOf = typeof name === 'string' ? (row: Values) => row[name] as string : name;
    const optionsIn = (rows: readonly Values[] | null | undefined) =>
      (rows ?? []).map((row) => ({ id: row[id] as string, name: nameOf(row) }));
    if (known) return options.setData(optionsIn(known));
    return this.api.load<readonly Option[], Values & Values[]>(options, route, {
      convert: (data) => optionsIn(within ? (data?.[within] as Values[] | undefined) : data),
      quiet: !ms,
      ms,
    });
  }

  private chooseOnly(field: string, options: readonly Option[]) {
    if (options.length === 1 && isNothing(untracked(this.record)[field]))
      untracked(() => this.fill({ [field]: options[0].id }));
  }
}
