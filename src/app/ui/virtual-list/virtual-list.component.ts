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

/** Identifies a row: the name of its id field, or a function that returns an id. */
type Track<T> = (keyof T & string) | ((row: T) => unknown);

/** Expected height of a row in pixels, or a function that returns it. */
type Height<T> = number | ((row: T) => number);

interface Item<T> {
  row: T;
  key: unknown;
  index: number;
  /** the height given in `*appVirtualFor`, in pixels */
  expected: number;
  /** height in pixels, estimated until it is measured */
  height: number;
}

/** Rows are rendered up to this many pixels above and below the screen. */
const AHEAD_PX = 800;
/** If rows are slow to render, only this many pixels above and below the screen are filled at first. */
const FIRST_PX = 200;
/** While the user isn't scrolling, more rows are rendered, this many pixels at a time. */
const STEP_PX = 400;
/** Milliseconds without scrolling before more rows are rendered in advance. */
const IDLE_MS = 300;

/**
 * A virtual list: it renders only the rows near the screen, and empty gaps in place of the others. Use it through
 * `*appVirtualFor`.
 *
 * Rows that the user has tapped or focused stay rendered, so that nothing typed in them is lost.
 */
@Component({
  selector: 'app-virtual-list',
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
    /* The browser keeps one element in place when heights above it change. That must be a row, not a gap. */
    .gap {
      overflow-anchor: none;
    }
  `,
  host: { role: 'list' },
})
export class VirtualListComponent<T> {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly gone = new AbortController();

  readonly rows = input.required<readonly T[]>();
  readonly track = input.required<Track<T>>();
  readonly template = input.required<TemplateRef<Row<T>>>();
  readonly height = input<Height<T>>(120);
  /** Pixels above and below the screen to render in advance. Use more for slow rows. */
  readonly ahead = input(AHEAD_PX);
  private readonly atOncePx = computed(() => (this.ahead() > AHEAD_PX ? FIRST_PX : AHEAD_PX));

  private readonly heightRatios = new Map<unknown, number>();
  /** A new array with the same rows doesn't count as a change. */
  private readonly currentRows = computed(() => this.rows(), {
    equal: (a, b) => a.length === b.length && a.every((row, i) => row === b[i]),
  });
  private readonly items = computed(() => {
    const track = this.track();
    const height = this.height();
    return this.currentRows().map((row, index): Item<T> => {
      const key = (typeof track === 'function' ? track(row) : row[track]) ?? row;
      const expected = (typeof height === 'function' ? height(row) : height) || 1;
      return { row, key, index, expected, height: expected * (this.heightRatios.get(key) ?? 1) };
    });
  });

  /** Indexes of the rows to render; `to` is exclusive. */
  private readonly range = linkedSignal<Item<T>[], { from: number; to: number }>({
    source: this.items,
    // If a reload adds rows further up, the same rows stay on the screen.
    computation: (items, before) => {
      if (!before || !items.length) return { from: 0, to: 0 };
      const { from, to } = before.value;
      const middle = before.source[(from + to) >> 1];
      const now = middle && items.find(({ key }) => key === middle.key);
      if (!now && !from) return { from, to: this.countToFillScreen(items) };
      const shift = from && now ? now.index - middle.index : 0;
      return { from: from + shift, to: to + shift };
    },
    equal: (a, b) => a.from === b.from && a.to === b.to,
  });
  private listTop = Infinity;
  private readonly keptKeys = signal<ReadonlySet<unknown>>(new Set());
  private lastChange = 0;
  private idleTimer?: ReturnType<typeof setTimeout>;

  protected readonly drawn = computed(() => {
    const { from, to } = this.range();
    const keptKeys = this.keptKeys();
    const items: (Item<T> & { gap: number })[] = [];
    let gap = 0;
    for (const item of this.items()) {
      if ((item.index >= from && item.index < to) || keptKeys.has(item.key)) {
        items.push({ ...item, gap });
        gap = 0;
      } else gap += item.height;
    }
    return { items, gap };
  });

  constructor() {
    const gapObserver = new IntersectionObserver((gaps) => {
      if (gaps.some(({ isIntersecting }) => isIntersecting)) this.updateRange(this.atOncePx());
    });
    const sizeObserver = new ResizeObserver(() => this.renderAhead());
    sizeObserver.observe(this.host);
    inject(DestroyRef).onDestroy(() => {
      this.gone.abort();
      clearTimeout(this.idleTimer);
      gapObserver.disconnect();
      sizeObserver.disconnect();
    });
    afterRenderEffect(() => {
      this.items();
      this.lastChange = performance.now();
    });
    afterRenderEffect({
      read: () => {
        if (!this.drawn().items.length) this.updateRange(this.atOncePx());
        gapObserver.disconnect();
        for (const gap of this.gaps()) gapObserver.observe(gap);
        this.renderAhead();
      },
    });
  }

  private countToFillScreen(items: readonly Item<T>[]) {
    let { listTop: top } = this;
    const last = items.findIndex(({ height }) => (top += height) > innerHeight);
    return last < 0 ? items.length : last + 1;
  }

  /** Keeps a row and its neighbours rendered wherever the user scrolls, so that the Tab key still works there. */
  protected keep(index: number) {
    const items = this.items().slice(Math.max(index - 1, 0), index + 2);
    this.keptKeys.update((keptKeys) => new Set([...keptKeys, ...items.map(({ key }) => key)]));
  }

  private renderAhead() {
    clearTimeout(this.idleTimer);
    const wait = this.lastChange + IDLE_MS - performance.now();
    this.idleTimer = setTimeout(() => whenIdle(() => this.updateRange(this.atOncePx(), STEP_PX)), wait);
  }

  private readonly onScroll = () => {
    this.lastChange = performance.now();
    const isNear = (gap: HTMLElement) => {
      const { top, bottom } = gap.getBoundingClientRect();
      return top < innerHeight + AHEAD_PX && bottom > -AHEAD_PX;
    };
    if (this.gaps().some(isNear)) this.updateRange(AHEAD_PX);
    this.renderAhead();
  };

  private gaps() {
    return [...this.host.querySelectorAll<HTMLElement>(':scope > .gap')];
  }

  private updateRange(distance: number, more = 0) {
    const box = this.host.getBoundingClientRect();
    if (!box.width || this.gone.signal.aborted) return;
    // Scroll events inside `ion-content` don't leave its shadow root.
    const options = { capture: true, passive: true, signal: this.gone.signal };
    for (const root of [document, this.host.closest('ion-content')?.shadowRoot])
      root?.addEventListener('scroll', this.onScroll, options);

    this.listTop = box.top;
    const items = this.items();
    const tops = new Map<Item<T>, number>();
    for (const row of this.host.querySelectorAll(':scope > .row')) {
      const item = items[Number(row.ariaPosInSet) - 1];
      const { top } = row.getBoundingClientRect();
      // Measures up to the next row, to include the margin.
      item.height = (row.nextElementSibling?.getBoundingClientRect().top ?? box.bottom) - top;
      this.heightRatios.set(item.key, item.height / item.expected);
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
    const rendered = this.range();
    if (rendered.from <= near.to && rendered.to >= near.from) {
      near.from = Math.min(near.from, Math.max(rendered.from, far.from));
      near.to = Math.max(near.to, Math.min(rendered.to, far.to));
    }
    if (near.to < far.to) near.to = Math.min(far.to, near.to + Math.ceil(more / items[near.to].height));
    else if (near.from > far.from)
      near.from = Math.max(far.from, near.from - Math.ceil(more / items[near.from - 1].height));
    this.range.set(near);
  }
}

/**
 * Like `@for`, but renders only the rows near the screen:
 *
 *     <app-ticket *appVirtualFor="let ticket of tickets(); track 'tckt_id'; height: 180" [ticket]="ticket" />
 *
 * `height` is the expected height of a row in pixels. What the user enters in a row isn't lost. Lists can be nested.
 */
@Directive({ selector: '[appVirtualFor]' })
export class VirtualForDirective<T> {
  readonly appVirtualForOf = input.required<readonly T[]>();
  readonly appVirtualForTrack = input.required<Track<T>>();
  readonly appVirtualForHeight = input<Height<T>>(120);
  readonly appVirtualForAhead = input(AHEAD_PX);

  constructor() {
    const template = inject<TemplateRef<Row<T>>>(TemplateRef);
    inject(ViewContainerRef).createComponent(VirtualListComponent<T>, {
      bindings: [
        inputBinding('rows', this.appVirtualForOf),
        inputBinding('track', this.appVirtualForTrack),
        inputBinding('height', this.appVirtualForHeight),
        inputBinding('ahead', this.appVirtualForAhead),
        inputBinding('template', () => template),
      ],
    });
  }

  static ngTemplateContextGuard<T>(_: VirtualForDirective<T>, _context: unknown): _context is Row<T> {
    return true;
  }
}
