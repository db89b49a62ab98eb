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

interface RowContext<T> {
  $implicit: T;
}

/** Identifies a row: the name of its id field, or a function that returns an id. */
type TrackBy<T> = (keyof T & string) | ((row: T) => unknown);

/** Expected height of a row in pixels, or a function that returns it. */
type RowHeight<T> = number | ((row: T) => number);

interface ListItem<T> {
  row: T;
  key: unknown;
  index: number;
  /** the height given in `*appVirtualFor`, in pixels */
  expectedHeight: number;
  /** height in pixels, estimated until it is measured */
  height: number;
}

/** Rows are rendered up to this many pixels above and below the screen. */
const DEFAULT_RENDER_AHEAD_PX = 800;
/** If rows are slow to render, only this many pixels above and below the screen are filled at first. */
const INITIAL_RENDER_AHEAD_PX = 200;
/** While the user isn't scrolling, more rows are rendered, this many pixels at a time. */
const RENDER_STEP_PX = 400;
/** Milliseconds without scrolling before more rows are rendered in advance. */
const SCROLL_PAUSE_MS = 300;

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
    @for (it of renderedRows().items; track it.key) {
      @if (it.gapAbove) {
        <div class="gap" [style.height.px]="it.gapAbove"></div>
      }
      <div
        class="row"
        role="listitem"
        [attr.aria-posinset]="it.index + 1"
        [attr.aria-setsize]="rows().length"
        (focusin)="keepRendered(it.index)"
        (pointerup)="keepRendered(it.index)"
      >
        <ng-container [appTemplate]="template()" [appTemplateOf]="it.row" />
      </div>
    }
    @if (renderedRows().gapBelow) {
      <div class="gap" [style.height.px]="renderedRows().gapBelow"></div>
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
  private readonly hostElement = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly abortController = new AbortController();

  readonly rows = input.required<readonly T[]>();
  readonly track = input.required<TrackBy<T>>();
  readonly template = input.required<TemplateRef<RowContext<T>>>();
  readonly height = input<RowHeight<T>>(120);
  /** Pixels above and below the screen to render in advance. Use more for slow rows. */
  readonly aheadPx = input(DEFAULT_RENDER_AHEAD_PX);
  private readonly initialAheadPx = computed(() =>
    this.aheadPx() > DEFAULT_RENDER_AHEAD_PX ? INITIAL_RENDER_AHEAD_PX : DEFAULT_RENDER_AHEAD_PX,
  );

  private readonly heightRatios = new Map<unknown, number>();
  /** A new array with the same rows doesn't count as a change. */
  private readonly currentRows = computed(() => this.rows(), {
    equal: (a, b) => a.length === b.length && a.every((row, i) => row === b[i]),
  });
  private readonly items = computed(() => {
    const track = this.track();
    const height = this.height();
    return this.currentRows().map((row, index): ListItem<T> => {
      const key = (typeof track === 'function' ? track(row) : row[track]) ?? row;
      const expectedHeight = (typeof height === 'function' ? height(row) : height) || 1;
      return {
        row,
        key,
        index,
        expectedHeight,
        height: expectedHeight * (this.heightRatios.get(key) ?? 1),
      };
    });
  });

  /** Indexes of the rows to render; `to` is exclusive. */
  private readonly range = linkedSignal<ListItem<T>[], { from: number; to: number }>({
    source: this.items,
    // If a reload adds rows further up, the same rows stay on the screen.
    computation: (items, before) => {
      if (!before || !items.length) return { from: 0, to: 0 };
      const { from, to } = before.value;
      const middle = before.source[(from + to) >> 1];
      const now = middle && items.find(({ key }) => key === middle.key);
      if (!now && !from) return { from, to: this.countItemsToFillScreen(items) };
      const shift = from && now ? now.index - middle.index : 0;
      return { from: from + shift, to: to + shift };
    },
    equal: (a, b) => a.from === b.from && a.to === b.to,
  });
  private listTop = Infinity;
  private readonly keptKeys = signal<ReadonlySet<unknown>>(new Set());
  private lastChangeAt = 0;
  private idleTimer?: ReturnType<typeof setTimeout>;

  protected readonly renderedRows = computed(() => {
    const { from, to } = this.range();
    const keptKeys = this.keptKeys();
    const items: (ListItem<T> & { gapAbove: number })[] = [];
    let gap = 0;
    for (const item of this.items()) {
      if ((item.index >= from && item.index < to) || keptKeys.has(item.key)) {
        items.push({ ...item, gapAbove: gap });
        gap = 0;
      } else gap += item.height;
    }
    return { items, gapBelow: gap };
  });

  constructor() {
    const gapObserver = new IntersectionObserver((gapElements) => {
      if (gapElements.some(({ isIntersecting }) => isIntersecting)) this.updateRange(this.initialAheadPx());
    });
    const sizeObserver = new ResizeObserver(() => this.scheduleRendering());
    sizeObserver.observe(this.hostElement);
    inject(DestroyRef).onDestroy(() => {
      this.abortController.abort();
      clearTimeout(this.idleTimer);
      gapObserver.disconnect();
      sizeObserver.disconnect();
    });
    afterRenderEffect(() => {
      this.items();
      this.lastChangeAt = performance.now();
    });
    afterRenderEffect({
      read: () => {
        if (!this.renderedRows().items.length) this.updateRange(this.initialAheadPx());
        gapObserver.disconnect();
        for (const gap of this.gapElements()) gapObserver.observe(gap);
        this.scheduleRendering();
      },
    });
  }

  private countItemsToFillScreen(items: readonly ListItem<T>[]) {
    let { listTop: top } = this;
    const last = items.findIndex(({ height }) => (top += height) > innerHeight);
    return last < 0 ? items.length : last + 1;
  }

  /** Keeps a row and its neighbours rendered wherever the user scrolls, so that the Tab key still works there. */
  protected keepRendered(index: number) {
    const items = this.items().slice(Math.max(index - 1, 0), index + 2);
    this.keptKeys.update((keptKeys) => new Set([...keptKeys, ...items.map(({ key }) => key)]));
  }

  private scheduleRendering() {
    clearTimeout(this.idleTimer);
    const wait = this.lastChangeAt + SCROLL_PAUSE_MS - performance.now();
    this.idleTimer = setTimeout(
      () => whenIdle(() => this.updateRange(this.initialAheadPx(), RENDER_STEP_PX)),
      wait,
    );
  }

  private readonly onScroll = () => {
    this.lastChangeAt = performance.now();
    const isNear = (gap: HTMLElement) => {
      const { top, bottom } = gap.getBoundingClientRect();
      return top < innerHeight + DEFAULT_RENDER_AHEAD_PX && bottom > -DEFAULT_RENDER_AHEAD_PX;
    };
    if (this.gapElements().some(isNear)) this.updateRange(DEFAULT_RENDER_AHEAD_PX);
    this.scheduleRendering();
  };

  private gapElements() {
    return [...this.hostElement.querySelectorAll<HTMLElement>(':scope > .gap')];
  }

  private updateRange(distancePx: number, extraPx = 0) {
    const box = this.hostElement.getBoundingClientRect();
    if (!box.width || this.abortController.signal.aborted) return;
    // Scroll events inside `ion-content` don't leave its shadow root.
    const options = { capture: true, passive: true, signal: this.abortController.signal };
    for (const root of [document, this.hostElement.closest('ion-content')?.shadowRoot])
      root?.addEventListener('scroll', this.onScroll, options);

    this.listTop = box.top;
    const items = this.items();
    const tops = new Map<ListItem<T>, number>();
    for (const row of this.hostElement.querySelectorAll(':scope > .row')) {
      const item = items[Number(row.ariaPosInSet) - 1];
      const { top } = row.getBoundingClientRect();
      // Measures up to the next row, to include the margin.
      item.height = (row.nextElementSibling?.getBoundingClientRect().top ?? box.bottom) - top;
      this.heightRatios.set(item.key, item.height / item.expectedHeight);
      tops.set(item, top);
    }
    const within = (distancePx: number) => {
      let { top } = box;
      let from = 0;
      let to = 0;
      for (const item of items) {
        top = tops.get(item) ?? top;
        if (top + item.height < -distancePx) from = item.index + 1;
        if (top < innerHeight + distancePx) to = item.index + 1;
        top += item.height;
      }
      return { from, to: to || Math.min(items.length, 1) };
    };
    const near = within(distancePx);
    const far = within(this.aheadPx());
    const rendered = this.range();
    if (rendered.from <= near.to && rendered.to >= near.from) {
      near.from = Math.min(near.from, Math.max(rendered.from, far.from));
      near.to = Math.max(near.to, Math.min(rendered.to, far.to));
    }
    if (near.to < far.to) near.to = Math.min(far.to, near.to + Math.ceil(extraPx / items[near.to].height));
    else if (near.from > far.from)
      near.from = Math.max(far.from, near.from - Math.ceil(extraPx / items[near.from - 1].height));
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
  readonly appVirtualForTrack = input.required<TrackBy<T>>();
  readonly appVirtualForHeight = input<RowHeight<T>>(120);
  readonly appVirtualForAhead = input(DEFAULT_RENDER_AHEAD_PX);

  constructor() {
    const template = inject<TemplateRef<RowContext<T>>>(TemplateRef);
    inject(ViewContainerRef).createComponent(VirtualListComponent<T>, {
      bindings: [
        inputBinding('rows', this.appVirtualForOf),
        inputBinding('track', this.appVirtualForTrack),
        inputBinding('height', this.appVirtualForHeight),
        inputBinding('aheadPx', this.appVirtualForAhead),
        inputBinding('template', () => template),
      ],
    });
  }

  static ngTemplateContextGuard<T>(_: VirtualForDirective<T>, _context: unknown): _context is RowContext<T> {
    return true;
  }
}
