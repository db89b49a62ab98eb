import {
  Component,
  DestroyRef,
  Directive,
  ElementRef,
  TemplateRef,
  ViewContainerRef,
  afterEveryRender,
  afterNextRender,
  computed,
  inject,
  input,
  inputBinding,
  signal,
} from '@angular/core';
import { TemplateDirective } from '../template.directive';

interface Row<T> {
  $implicit: T;
}

/** About how high a row is, in px. */
type Height<T> = number | ((row: T) => number);

/** How far above and below the screen rows are built, in px. */
const MARGIN = 500;

/** Rows of which only those near the screen are built; the others' place is kept. */
@Component({
  selector: 'app-paged-list',
  imports: [TemplateDirective],
  template: `
    <div [style.height.px]="place(0, built().from)"></div>
    @for (it of near(); track it.index) {
      <div class="row">
        <ng-container [appTemplate]="template()" [appTemplateOf]="it.row" />
      </div>
    }
    <div [style.height.px]="place(built().to, rows().length)"></div>
  `,
  styles: `
    :host {
      display: block;
    }
  `,
})
export class PagedListComponent<T> {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly rows = input.required<readonly T[]>();
  readonly template = input.required<TemplateRef<Row<T>>>();
  readonly height = input<Height<T>>(120);

  /** The first row that is built, and the first one below that isn't. */
  protected readonly built = signal(
    { from: 0, to: 0 },
    { equal: (a, b) => a.from === b.from && a.to === b.to },
  );
  protected readonly near = computed(() => {
    const { from, to } = this.built();
    return this.rows()
      .slice(from, to)
      .map((row, i) => ({ row, index: from + i }));
  });
  /** How high each of these rows was when it was built. */
  private readonly heights = computed(() => {
    this.rows();
    return new Map<number, number>();
  });
  private frame = 0;

  constructor() {
    const gone = new AbortController();
    const sized = new ResizeObserver(() => this.look());
    inject(DestroyRef).onDestroy(() => {
      gone.abort();
      sized.disconnect();
      cancelAnimationFrame(this.frame);
    });
    afterNextRender(async () => {
      sized.observe(this.host);
      const scroller = (await this.host.closest('ion-content')?.getScrollElement()) ?? document;
      const options = { capture: true, passive: true, signal: gone.signal };
      scroller.addEventListener('scroll', () => this.look(), options);
    });
    afterEveryRender({ read: () => (this.built().to ? this.lookAgain() : this.look()) });
  }

  /** Rows that turn out lower than expected make room for more, which do the same: a step a frame. */
  private lookAgain() {
    this.frame ||= requestAnimationFrame(() => {
      this.frame = 0;
      this.look();
    });
  }

  /** The height of the rows from one up to another. */
  protected place(from: number, to: number) {
    const height = this.height();
    const expected = typeof height === 'number' ? () => height : height;
    let place = 0;
    for (let i = from; i < to; i++) place += this.heights().get(i) ?? expected(this.rows()[i]);
    return place;
  }

  /** Chooses the rows to build by where the list is now. */
  private look() {
    const box = this.host.getBoundingClientRect();
    if (!box.width) return;
    let { top } = box;
    const count = this.rows().length;
    const rows = this.host.querySelectorAll<HTMLElement>(':scope > .row');
    rows.forEach((row, i) => this.heights().set(this.built().from + i, row.offsetHeight));
    let from = 0;
    for (let height; from < count && top + (height = this.place(from, from + 1)) < -MARGIN; from++)
      top += height;
    let to = from;
    for (; to < count && top < innerHeight + MARGIN; to++) top += this.place(to, to + 1);
    this.built.set({ from, to });
  }
}

/**
 * `@for` for lists of any length: `<app-ticket *appPaged="let ticket of tickets()" [ticket]="ticket" />`.
 * Lists may stand in one another's sections. `height` is about how high a row is, or a function of the row.
 */
@Directive({ selector: '[appPaged]' })
export class PagedDirective<T> {
  readonly appPagedOf = input.required<readonly T[]>();
  readonly appPagedHeight = input<Height<T>>(120);

  constructor() {
    const template = inject<TemplateRef<Row<T>>>(TemplateRef);
    inject(ViewContainerRef).createComponent(PagedListComponent<T>, {
      bindings: [
        inputBinding('rows', this.appPagedOf),
        inputBinding('height', this.appPagedHeight),
        inputBinding('template', () => template),
      ],
    });
  }

  static ngTemplateContextGuard<T>(_: PagedDirective<T>, _context: unknown): _context is Row<T> {
    return true;
  }
}
