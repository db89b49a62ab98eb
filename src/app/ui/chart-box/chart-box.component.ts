import {
  Component,
  DestroyRef,
  ElementRef,
  computed,
  effect,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import type { Chart, ChartConfiguration } from 'chart.js';
import { whenIdle } from '../when-idle';

/** Symbols in a doughnut's slices, for users who can't tell the colours apart. */
const SLICE_SYMBOLS: Partial<Record<string, string>> = {
  success: '●',
  warning: '■',
  danger: '▲',
  secondary: '◆',
};

type ChartColour = 'primary' | 'secondary' | 'tertiary' | 'success' | 'warning' | 'danger' | 'medium';

/** One line, one set of bars, or one ring of a doughnut. The first series is the outermost ring. */
export interface ChartSeries {
  label: string;
  /** `null` leaves a gap */
  values: (number | null)[];
  colour: ChartColour | ChartColour[];
  /** names of the slices. Default: the chart's `labels` */
  sliceNames?: string[];
  /** thickness of a ring, relative to the other rings */
  weight?: number;
}

/** A chart with a legend. Projected content appears in the hole of a doughnut chart. */
@Component({
  selector: 'app-chart-box',
  template: `
    <div class="area" [style.height.px]="height()">
      <canvas #canvas role="img" [attr.aria-label]="description()"></canvas>
      <ng-content />
    </div>
    @if (showsLegend()) {
      <ul aria-hidden="true">
        @for (entry of legendEntries(); track $index) {
          <li
            [style.--colour]="'var(--ion-color-' + entry.colour + ')'"
            [attr.data-sign]="kind() === 'doughnut' ? sliceSymbols[entry.colour] : null"
          >
            {{ entry.name }}
          </li>
        }
      </ul>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    .area {
      position: relative;
      display: grid;
      place-items: center;
    }
    canvas {
      position: absolute;
    }
    ul {
      display: flex;
      flex-wrap: wrap;
      justify-content: center;
      gap: 4px 12px;
      margin: 12px 0 0;
      padding: 0;
      list-style: none;
      font-size: 0.9375rem;
      font-weight: 700;
    }
    li {
      display: flex;
      align-items: center;
      gap: 6px;
    }
    li::before {
      content: '';
      width: 12px;
      height: 12px;
      background: var(--colour);
    }
    li[data-sign]::before {
      content: attr(data-sign);
      width: auto;
      height: auto;
      color: var(--colour);
      background: none;
    }
  `,
})
export class ChartBoxComponent {
  protected readonly sliceSymbols = SLICE_SYMBOLS;

  readonly kind = input.required<'doughnut' | 'line' | 'bar'>();
  readonly series = input.required<ChartSeries[]>();
  readonly labels = input<string[]>([]);
  readonly unit = input('');
  readonly height = input(200);
  readonly showsLegend = input(true);

  private readonly canvas = viewChild.required<ElementRef<HTMLCanvasElement>>('canvas');
  private readonly library = signal<typeof import('./chart-library') | null>(null);
  /** The chart is only drawn once it is on the screen: before that, its size and colours are unknown. */
  private readonly isOnScreen = signal(false);
  private chart?: Chart;

  protected readonly legendEntries = computed(() =>
    this.kind() === 'doughnut'
      ? this.series()
          .toReversed()
          .flatMap((ring) => this.slicesOf(ring))
      : this.series().map(({ label, colour }) => ({ name: label, colour: [colour].flat()[0] })),
  );

  protected readonly description = computed(() =>
    this.series()
      .map(
        (series) =>
          `${series.label}: ${this.slicesOf(series)
            .map(({ name, value }) => `${name} ${value == null ? '-' : `${value}${this.unit()}`}`)
            .join(', ')}`,
      )
      .join('; '),
  );

  constructor() {
    whenIdle(() =>
      import('./chart-library').then(
        (library) => this.library.set(library),
        // If the code can't be loaded, the screen appears without the chart.
        () => undefined,
      ),
    );
    const sizeObserver = new ResizeObserver(([{ contentRect }]) => {
      if (contentRect.width) this.isOnScreen.set(true);
    });
    sizeObserver.observe(inject<ElementRef<HTMLElement>>(ElementRef).nativeElement);
    effect(() => {
      const library = this.library();
      if (library && this.isOnScreen()) this.drawChart(library);
    });
    inject(DestroyRef).onDestroy(() => {
      sizeObserver.disconnect();
      this.chart?.destroy();
    });
  }

  private drawChart({ Chart }: typeof import('./chart-library')) {
    const { type, data, options } = this.createConfiguration();
    if (!this.chart) {
      this.chart = new Chart(this.canvas().nativeElement, { type, data, options });
      return;
    }
    this.chart.data = data;
    this.chart.options = options!;
    this.chart.update();
  }

  private slicesOf({ sliceNames = this.labels(), values, colour }: ChartSeries) {
    const colours = [colour].flat();
    return values.map((value, i) => ({ name: sliceNames[i], value, colour: colours[i] ?? colours[0] }));
  }

  private createConfiguration(): ChartConfiguration {
    const style = getComputedStyle(this.canvas().nativeElement);
    const colourValue = (name: ChartColour) => style.getPropertyValue(`--ion-color-${name}`);
    const kind = this.kind();
    const isDoughnut = kind === 'doughnut';
    const font = { family: style.fontFamily, size: 15 };
    const longest = Math.max(
      ...this.series().flatMap(({ values }) => values.map((it) => `${it ?? ''}`.length)),
    );
    const availableWidth = this.canvas().nativeElement.parentElement!.clientWidth - 50;
    const isCrowded = kind === 'line' && (longest * 9 + 4) * this.labels().length > availableWidth;
    // The second line has its numbers below it. They must not cover the dates.
    const roomBelow = kind !== 'line' || this.series().length < 2 ? 3 : isCrowded ? 9 * longest + 6 : 18;
    return {
      type: kind,
      data: {
        labels: this.labels(),
        datasets: this.series().map((series) => ({
          label: series.label,
          data: series.values,
          backgroundColor: Array.isArray(series.colour)
            ? series.colour.map(colourValue)
            : colourValue(series.colour),
          borderColor: isDoughnut ? '#fff' : colourValue([series.colour].flat()[0]),
          borderWidth: kind === 'line' ? 2 : 1,
          weight: series.weight,
          grouped: false,
        })),
      },
      options: {
        animation: false,
        maintainAspectRatio: false,
        indexAxis: kind === 'bar' ? 'y' : 'x',
        ...(kind === 'line' && {
          layout: { padding: { right: 14, top: isCrowded ? 9 * longest + 14 : 18 } },
        }),
        ...(kind === 'bar' && { layout: { padding: { right: 9 * longest + 8 } } }),
        ...(isDoughnut && { cutout: '50%' }),
        scales: isDoughnut
          ? {}
          : {
              [kind === 'bar' ? 'x' : 'y']: {
                beginAtZero: true,
                ...(kind === 'line' && { grace: '15%' }),
                ticks: { font, callback: (tick: number | string) => `${tick}${this.unit()}` },
              },
              [kind === 'bar' ? 'y' : 'x']: {
                offset: true,
                ticks: { font, maxRotation: 90, padding: roomBelow },
              },
            },
        plugins: {
          datalabels: {
            // An empty slice or bar has no room for its number.
            // 'auto' hides a number that would overlap another one: together they would look like a third one.
            display: ({ dataset, dataIndex }) =>
              kind === 'line' || (Number(dataset.data[dataIndex]) > 0 && (isDoughnut ? 'auto' : true)),
            color: isDoughnut ? '#fff' : ({ dataset }) => dataset.borderColor as string,
            font: { ...font, weight: 'bold' },
            // A number that is wider than its ring would be white on white.
            ...(isDoughnut && {
              backgroundColor: ({ dataset, dataIndex }) => (dataset.backgroundColor as string[])[dataIndex],
              borderRadius: 4,
              padding: { top: 0, bottom: 0, left: 2, right: 2 },
            }),
            ...(isDoughnut &&
              this.showsLegend() && {
                formatter: (value, { datasetIndex, dataIndex }) =>
                  [SLICE_SYMBOLS[this.slicesOf(this.series()[datasetIndex])[dataIndex].colour], value].join(
                    ' ',
                  ),
              }),
            ...(isCrowded && { rotation: -90, offset: 4 * longest - 4 }),
            ...(kind === 'line' && { align: ({ datasetIndex }) => (datasetIndex % 2 ? 'bottom' : 'top') }),
            ...(kind === 'bar' && { anchor: 'end', align: 'end' }),
          },
          tooltip: {
            callbacks: {
              ...(isDoughnut && {
                title: () => '',
                label: ({ datasetIndex, dataIndex, raw }) => {
                  const { sliceNames = this.labels() } = this.series()[datasetIndex];
                  return `${sliceNames[dataIndex]}: ${raw}`;
                },
              }),
            },
          },
        },
      },
    };
  }
}
