import {
  Component,
  DestroyRef,
  Directive,
  ElementRef,
  TemplateRef,
  ViewContainerRef,
  afterRenderEffect,
  computed,
  inject,
  input,
  inputBinding,
  linkedSignal,
  signal,
} from '@angular/core';
import { TemplateDirective } from '../template.directive';
import { whenIdle } from '../when-idle';

interface Row<T> {
  $implicit: T;
}

/** What tells a row's record from all others, also after a reload: the name of its id, or a function. */
type Track<T> = (keyof T & string) | ((row: T) => unknown);

/** About how high a row is, in px. */
type Height<T> = number | ((row: T) => number);

interface Item<T> {
  row: T;
  key: unknown;
  index: number;
  expected: number;
  height: number;
}

/** How far above and below the screen rows are built, in px. */
const AHEAD = 800;
/** ... of those that take long to build: so many at once, and so many more in each idle moment. */
const FIRST = 200;
const STEP = 400;
/** Ms after a scroll or a letter of a search until the list rests. */
const REST = 300;

/**
 * Rows of which only those near the screen are built, and those that the user has been in: what was typed,
 * ticked or opened there stays as it is. Gaps stand for all others.
 */
@Component({
  selector: 'app-paged-list',
  imports: [TemplateDirective],
  template: `
    @for (it of drawn().items; track it.key) {
      @if (it.gap) {
        <div class="gap" [style.height.px]="it.gap"></div>
      }
      <div
        class="row"
        role="listitem"
        [attr.aria-posinset]="it.index + 1"
        [attr.aria-setsize]="rows().length"
        (focusin)="keep(it.index)"
        (pointerup)="keep(it.index)"
      >
        <ng-container [appTemplate]="template()" [appTemplateOf]="it.row" />
      </div>
    }
    @if (drawn().gap) {
      <div class="gap" [style.height.px]="drawn().gap"></div>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    /* What is read stays where it is when rows above it turn out higher or lower than expected. */
    .gap {
      overflow-anchor: none;
    }
  `,
  host: { role: 'list' },
})
export class PagedListComponent<T> {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly gone = new AbortController();

  readonly rows = input.required<readonly T[]>();
  readonly track = input.required<Track<T>>();
  readonly template = input.required<TemplateRef<Row<T>>>();
  readonly height = input<Height<T>>(120);
  /** How far away rows are built while the list rests: far for those that take long to build. */
  readonly ahead = input(AHEAD);
  private readonly first = computed(() => (this.ahead() > AHEAD ? FIRST : AHEAD));

  /** How many times as high as expected rows were when they were last seen. */
  private readonly stretch = new Map<unknown, number>();
  /** A search that leaves the same rows changes nothing. */
  private readonly found = computed(() => this.rows(), {
    equal: (a, b) => a.length === b.length && a.every((row, i) => row === b[i]),
  });
  private readonly items = computed(() => {
    const track = this.track();
    const height = this.height();
    return this.found().map((row, index): Item<T> => {
      const key = (typeof track === 'function' ? track(row) : row[track]) ?? row;
      const expected = (typeof height === 'function' ? height(row) : height) || 1;
      return { row, key, index, expected, height: expected * (this.stretch.get(key) ?? 1) };
    });
  });

  /** The items near the screen: the first one, and the first one below that isn't. */
  private readonly near = linkedSignal<Item<T>[], { from: number; to: number }>({
    source: this.items,
    // The rows in sight stay there when a reload brings more or fewer above them.
    computation: (items, before) => {
      if (!before || !items.length) return { from: 0, to: 0 };
      const { from, to } = before.value;
      const middle = before.source[(from + to) >> 1];
      const now = middle && items.find(({ key }) => key === middle.key);
      // Another list is seen as soon as the rows in sight are built.
      if (!now && !from) return { from, to: this.inSight(items) };
      const moved = from && now ? now.index - middle.index : 0;
      return { from: from + moved, to: to + moved };
    },
    equal: (a, b) => a.from === b.from && a.to === b.to,
  });
  /** Where the list began when it was last looked at; until then one row shows whether others are seen. */
  private top = Infinity;
  private readonly kept = signal<ReadonlySet<unknown>>(new Set());
  /** When the user last scrolled it, or got another one by a search. */
  private moved = 0;
  private resting?: ReturnType<typeof setTimeout>;

  protected readonly drawn = computed(() => {
    const { from, to } = this.near();
    const kept = this.kept();
    const items: (Item<T> & { gap: number })[] = [];
    let gap = 0;
    for (const item of this.items()) {
      if ((item.index >= from && item.index < to) || kept.has(item.key)) {
        items.push({ ...item, gap });
        gap = 0;
      } else gap += item.height;
    }
    return { items, gap };
  });

  constructor() {
    // However a gap came to be seen: by a scroll, a lower row, a tab that is back.
    const seen = new IntersectionObserver((gaps) => {
      if (gaps.some(({ isIntersecting }) => isIntersecting)) this.look(this.first());
    });
    // A list that was left half built goes on once its tab is back.
    const shown = new ResizeObserver(() => this.goAhead());
    shown.observe(this.host);
    inject(DestroyRef).onDestroy(() => {
      this.gone.abort();
      clearTimeout(this.resting);
      seen.disconnect();
      shown.disconnect();
    });
    afterRenderEffect(() => {
      this.items();
      this.moved = performance.now();
    });
    afterRenderEffect({
      read: () => {
        if (!this.drawn().items.length) this.look(this.first());
        seen.disconnect();
        for (const gap of this.gaps()) seen.observe(gap);
        this.goAhead();
      },
    });
  }

  /** How many rows fill the screen from where the list begins. */
  private inSight(items: readonly Item<T>[]) {
    let { top } = this;
    const last = items.findIndex(({ height }) => (top += height) > innerHeight);
    return last < 0 ? items.length : last + 1;
  }

  /** Keeps a row as it is, and those beside it for the Tab key. */
  protected keep(index: number) {
    const items = this.items().slice(Math.max(index - 1, 0), index + 2);
    this.kept.update((kept) => new Set([...kept, ...items.map(({ key }) => key)]));
  }

  /** Builds further rows while the list rests. */
  private goAhead() {
    clearTimeout(this.resting);
    const wait = this.moved + REST - performance.now();
    this.resting = setTimeout(() => whenIdle(() => this.look(this.first(), STEP)), wait);
  }

  private readonly onScroll = () => {
    this.moved = performance.now();
    const isNear = (gap: HTMLElement) => {
      const { top, bottom } = gap.getBoundingClientRect();
      return top < innerHeight + AHEAD && bottom > -AHEAD;
    };
    if (this.gaps().some(isNear)) this.look(AHEAD);
    this.goAhead();
  };

  private gaps() {
    return [...this.host.querySelectorAll<HTMLElement>(':scope > .gap')];
  }

  /** Chooses the rows to build by where the list is now: up to a distance from the screen, and some `more`. */
  private look(distance: number, more = 0) {
    const box = this.host.getBoundingClientRect();
    if (!box.width || this.gone.signal.aborted) return;
    // Scrolls of the kit's content don't leave its shadow. The same listener is added only once.
    const options = { capture: true, passive: true, signal: this.gone.signal };
    for (const root of [document, this.host.closest('ion-content')?.shadowRoot])
      root?.addEventListener('scroll', this.onScroll, options);

    this.top = box.top;
    const items = this.items();
    const tops = new Map<Item<T>, number>();
    for (const row of this.host.querySelectorAll(':scope > .row')) {
      const item = items[Number(row.ariaPosInSet) - 1];
      const { top } = row.getBoundingClientRect();
      // with the margin between them
      item.height = (row.nextElementSibling?.getBoundingClientRect().top ?? box.bottom) - top;
      this.stretch.set(item.key, item.height / item.expected);
      tops.set(item, top);
    }
    const within = (distance: number) => {
      let { top } = box;
      let from = 0;
      let to = 0;
      for (const item of items) {
        top = tops.get(item) ?? top;
        if (top + item.height < -distance) from = item.index + 1;
        if (top < innerHeight + distance) to = item.index + 1;
        top += item.height;
      }
      return { from, to: to || Math.min(items.length, 1) };
    };
    const near = within(distance);
    const far = within(this.ahead());
    const built = this.near();
    // What is built already stays, unless the list has jumped away from it.
    if (built.from <= near.to && built.to >= near.from) {
      near.from = Math.min(near.from, Math.max(built.from, far.from));
      near.to = Math.max(near.to, Math.min(built.to, far.to));
    }
    if (near.to < far.to) near.to = Math.min(far.to, near.to + Math.ceil(more / items[near.to].height));
    else if (near.from > far.from)
      near.from = Math.max(far.from, near.from - Math.ceil(more / items[near.from - 1].height));
    this.near.set(near);
  }
}

/**
 * `@for` for lists of any length:
 * `<app-ticket *appPaged="let ticket of tickets(); track 'tckt_id'; height: 180" [ticket]="ticket" />`.
 * What was entered in a row stays with its record as long as that is in the list. Lists may stand in one
 * another's sections. Read aloud it is a list already, without an `ion-list` around it.
 */
@Directive({ selector: '[appPaged]' })
export class PagedDirective<T> {
  readonly appPagedOf = input.required<readonly T[]>();
  readonly appPagedTrack = input.required<Track<T>>();
  readonly appPagedHeight = input<Height<T>>(120);
  readonly appPagedAhead = input(AHEAD);

  constructor() {
    const template = inject<TemplateRef<Row<T>>>(TemplateRef);
    inject(ViewContainerRef).createComponent(PagedListComponent<T>, {
      bindings: [
        inputBinding('rows', this.appPagedOf),
        inputBinding('track', this.appPagedTrack),
        inputBinding('height', this.appPagedHeight),
        inputBinding('ahead', this.appPagedAhead),
        inputBinding('template', () => template),
      ],
    });
  }

  static ngTemplateContextGuard<T>(_: PagedDirective<T>, _context: unknown): _context is Row<T> {
    return true;
  }
}
