import {
  Component,
  TemplateRef,
  computed,
  contentChild,
  inject,
  input,
  linkedSignal,
  output,
} from '@angular/core';
import { addIcons } from '@app/providers/icons';
import refresh from '@icons/refresh.svg';
import { Ask } from '@app/providers/api-service/ask';
import { Session } from '@app/providers/api-service/session';
import { SvmInUse } from '@app/providers/api-service/svm-in-use';
import { KeptEntries, ownedBy } from '@app/providers/forms/kept-entries';
import { Loaded } from '@app/providers/loaded';
import { placeNow } from '@app/providers/messages';
import { BLOCKS } from '@app/ui/blocks';
import { RecordStep, RecordView } from './record';

addIcons({ refresh });

/** One record: it shows what is known under tabs, then it can be changed. */
@Component({
  selector: 'app-record',
  imports: [BLOCKS],
  templateUrl: './record.component.html',
  styles: `
    :host {
      display: contents;
    }
    header {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: space-between;
      gap: 8px;
      padding: 12px 16px;
    }
    header h2 {
      margin: 0;
      font-size: 1.25rem;
      overflow-wrap: anywhere;
    }
    header p {
      margin: 0;
      color: var(--app-ink-soft);
    }
    app-area-map {
      display: block;
      height: 35vh;
    }
  `,
})
export class RecordComponent<Row extends object, Data = Row> {
  private readonly ask = inject(Ask);
  private readonly session = inject(Session);
  private readonly kept = inject(KeptEntries);
  private readonly svm = inject(SvmInUse);

  readonly view = input.required<RecordView<Row, Data>>();
  readonly id = input.required<string>();
  /** The tab to begin with. */
  readonly first = input<string>();
  readonly entered = output();

  protected readonly record = new Loaded<Row | null>(null);
  protected readonly names = computed(() =>
    Object.fromEntries(Object.entries(this.view().tabs).map(([key, { name }]) => [key, name])),
  );
  protected readonly shown = linkedSignal(() => {
    const first = this.first() ?? '';
    return first in this.view().tabs ? first : Object.keys(this.view().tabs)[0];
  });
  protected readonly tab = computed(() => this.view().tabs[this.shown()]);
  protected readonly map = computed(() => this.tab().map?.(this.record.value()!));
  protected readonly photos = computed(() =>
    this.tab()
      .photos?.(this.record.value()!)
      .filter((it) => it.url),
  );
  protected readonly steps = computed(() => this.view().steps?.(this.record.value()!) ?? []);
  protected readonly own = contentChild<TemplateRef<{ $implicit: Row }>>(TemplateRef);

  protected async enter() {
    this.entered.emit();
    const isFirst = this.record.value() === null;
    const at = placeNow();
    await this.load();
    // The user may have left meanwhile.
    if (isFirst && (await this.isBegun()) && at === placeNow()) await this.go(this.view().edit);
  }

  /** Whether a change was begun and isn't sent. */
  private async isBegun() {
    const row = this.record.value();
    const form = row && this.view().edit.form?.(row);
    const its = `${ownedBy(this.session.user()?.usr_id, this.svm.id())}${form}/`;
    return !!form && (await this.kept.names()).some((it) => it.startsWith(its));
  }

  protected load() {
    const { from, find, unexplained } = this.view();
    const as = (data: Data | null) => find(data, this.id()) ?? null;
    return this.ask.load<Row | null, Data>(this.record, from(this.id()), { as, unexplained });
  }

  protected async go(step: RecordStep<Row>) {
    await this.renew(await step.go(this.record.value()!));
  }

  /** Shows what was entered until the server's own record comes. */
  private async renew(changes?: Partial<Row> | void) {
    if (!changes) return;
    this.record.value.update((its) => its && { ...its, ...changes });
    await this.load();
  }
}
